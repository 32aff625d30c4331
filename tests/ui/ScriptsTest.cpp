#include "tests/script/ScriptProgram.h"

#include "ui/RKIconManager.h"

using InterfaceScripts = ScriptProgram;

TEST_F(InterfaceScripts, AnswerAsScriptsExpect)
{
    g_kIconManager.SetScreenWidth(800);
    g_kIconManager.SetScreenHeight(600);
    Run("p = App.RKPane(0.5, 0.5); c = [App.RKPane() for i in range(4)]\n"
        "r = App.RKRect(0.2, 0, 0.5, 0.25)");
    const struct {
        const char *code, *answer;
    } cases[] = {
        {"p.IsVisible(), p.IsEnabled(), App.RKUIObject_IsNoFocus(p)", "(8, 0, 0)"}, // the flag itself
        {"p.ToggleVisible(); p.IsVisible()", "0"},
        {"p.SetVisibleFlag(7); p.ToggleSkipParent(); p.GetFlags()", "40"},
        {"p.SetSkipParentFlag(1, 1)", "RKUIObject_SetSkipParentFlag requires exactly 2 arguments; 3 given"},
        {"p.GetParent(), App.globals.g_kRootWindow.GetParent()", "(None, None)"},

        {"[p.AddChild(x) for x in c[1:]]; p.PrependChild(c[0]); p.FindPos(c[0])", "0"},
        {"p.InsertChild(2, c[0], 0.25, 0.125); p.FindPos(c[0]), c[0].GetLeft(), c[0].GetTop()", "(2, 0.25, 0.125)"}, // position first
        {"p.SetFocus(c[0]); p.MoveFocus(5); p.FindPos(p.GetFocus())", "3"}, // does not begin anew unless told
        {"p.MoveFocus(1, 1); p.FindPos(p.GetFocus())", "0"},
        {"App.RKButtonBase_Cast(p), App.RKFrameWindow_Cast(p), App.RKDialogWindow_Cast(p)", "(None, None, None)"},

        {"r.SetRight(0.1); r.IsEmpty(), round(r.GetWidth(), 6)", "(0, -0.1)"},
        {"App.RKUIModule_PixelAlignValue(0.5006), App.RKUIModule_PixelAlignValue(0.000624)", "(0.5, 0.0)"},
        {"App.RKUIModule_PixelAlignValue(0.5006, 0)", "0.5"},
        {"r.Set(0.1001, 0.1001, 0, 0); round(App.RKUIModule_PixelAlignRect(r).GetLeft() * 800, 3)", "80.0"},

        {"w = App.RKWindow(0.5, 0.25); w.GetSubPane().GetHeight(), w.GetTrueNumChildren(), w.GetNumChildren()", "(0.25, 1, 0)"},
        {"App.RKDialogWindow_CreateFromTheme(0.5, 0.5, 'x', 1, None)", "None"}, // there is no theme yet
        {"b = App.RKTextButton(); b.SetText(None); App.RKButtonBase_GetActivationEvent(b)", "None"},
        {"t = App.RKUITheme('Brass'); m = App.globals.g_kUIThemeManager; m.AddTheme(t)\n"
         "t.SetDialogFrameScale(0.5); m.FindTheme('Brass').GetDialogFrameScale(), m.GetCurrentTheme()", "(0.0, None)"},
        {"App.delete_RKRootPane(App.globals.g_kRootWindow); App.globals.g_kRootWindow.GetWidth()", "1.0"},
    };
    for (const auto& [code, answer] : cases)
        EXPECT_EQ(Run(code), answer) << code;
    Run("App.delete_RKPane(p)\nApp.delete_RKWindow(w)\nApp.delete_RKTextButton(b)");
}
