/*
 * Drives the interface from Python through the App module and compares the answers as text. Run()
 * returns the value of the last expression or the message of an error. Names such as p and icons
 * live on between calls, so the cases of a table build on one another and must keep their order.
 * Loaders written by the second test note their calls, which shows when art is really loaded.
 */
#include "tests/script/ScriptProgram.h"

#include "engine/images/NiRawImageData.h"
#include "ui/drawing/RKFontManager.h"
#include "ui/drawing/RKIconManager.h"

using InterfaceScripts = ScriptProgram;

TEST_F(InterfaceScripts, ReturnWhatScriptsExpect)
{
    // Alignment depends on the size: 0.5006 of 800 pixels is 400.48, which becomes 400 and so 0.5,
    // while 0.000624 is 0.4992 pixels and becomes 0. The rect at 0.1001 goes from 80.08 to 80.
    g_kIconManager.SetScreenWidth(800);
    g_kIconManager.SetScreenHeight(600);
    Run("p = App.RKPane(0.5, 0.5); c = [App.RKPane() for i in range(4)]\n"
        "r = App.RKRect(0.2, 0, 0.5, 0.25)");
    // GetFlags() gives 40, which is 8 for visible, set by 7 as well, and 32 for skipping the
    // parent. Among the children c[0] stands first at 0, then at 2. Five steps of the focus from
    // there stop at the last, 3; one more goes round to 0 because the second argument allows it.
    const struct {
        const char *code, *answer;
    } cases[] = {
        {"p.IsVisible(), p.IsEnabled(), App.RKUIObject_IsNoFocus(p)", "(8, 0, 0)"}, // the flag itself
        {"p.ToggleVisible(); p.IsVisible()", "0"},
        {"p.SetVisibleFlag(7); p.ToggleSkipParent(); p.GetFlags()", "40"},
        {"p.SetSkipParentFlag(1, 1)", "RKUIObject_SetSkipParentFlag requires exactly 2 arguments; 3 given"},
        {"p.GetParent(), App.globals.g_kRootWindow.GetParent()", "(None, None)"},

        {"[p.AddChild(x) for x in c[1:]]; p.PrependChild(c[0]); p.FindPos(c[0])", "0"},
        {"p.InsertChild(2, c[0], 0.25, 0.5); p.FindPos(c[0]), c[0].GetLeft(), c[0].GetTop()", "(2, 0.25, 0.5)"},
        {"p.SetFocus(c[0]); p.MoveFocus(5); p.FindPos(p.GetFocus())", "3"}, // does not begin anew unless told
        {"p.MoveFocus(1, 1); p.FindPos(p.GetFocus())", "0"},
        {"App.RKButtonBase_Cast(p), App.RKFrameWindow_Cast(p), App.RKDialogWindow_Cast(p)", "(None, None, None)"},

        {"r.SetRight(0.1); r.IsEmpty(), round(r.GetWidth(), 6)", "(0, -0.1)"},
        {"App.RKUIModule_PixelAlignValue(0.5006), App.RKUIModule_PixelAlignValue(0.000624)", "(0.5, 0.0)"},
        {"App.RKUIModule_PixelAlignValue(0.5006, 0)", "0.5"},
        {"r.Set(0.1001, 0.1001, 0, 0); round(App.RKUIModule_PixelAlignRect(r).GetLeft() * 800, 3)", "80.0"},

        {"w = App.RKWindow(0.5, 0.25); w.GetSubPane().GetHeight()", "0.25"},
        {"w.GetTrueNumChildren(), w.GetNumChildren()", "(1, 0)"},
        {"App.RKDialogWindow_CreateFromTheme(0.5, 0.5, 'x', 1, None)", "None"}, // there is no theme yet
        {"b = App.RKTextButton(); b.SetText(None); App.RKButtonBase_GetActivationEvent(b)", "None"},
        {"t = App.RKUITheme('Brass'); m = App.globals.g_kUIThemeManager; m.AddTheme(t)\n"
         "t.SetDialogFrameScale(0.5); m.FindTheme('Brass').GetDialogFrameScale(), m.GetCurrentTheme()",
         "(0.0, None)"},
        {"App.delete_RKRootPane(App.globals.g_kRootWindow); App.globals.g_kRootWindow.GetWidth()", "1.0"},
    };
    // After a failure look at the first one, since later cases use what it has left behind.
    for (const auto& [code, answer] : cases)
        EXPECT_EQ(Run(code), answer) << code;
    // None of the three was given a parent that would end it, so the script does.
    Run("App.delete_RKPane(p)\nApp.delete_RKWindow(w)\nApp.delete_RKTextButton(b)");
}

TEST_F(InterfaceScripts, FillIconGroupsAndFonts)
{
    g_kIconManager.SetScale(1);
    g_kIconManager.SetScreenWidth(800);
    g_kIconManager.SetScreenHeight(600);
    NiRawImageData(NiRawImageData::FORMAT_RGBA, 64, 64).WritePng("art.png");
    // A loader works in two ways: without a group it makes and adds one, with a group it fills
    // that one again. The call is noted first, so the first load places icon 1. Icon 9 lies in a
    // texture that does not exist and stays invalid.
    ASSERT_TRUE(ReplaceFile("Scripts/Loaders.py", R"(
import App
calls = []
def Load(kGroup=None):
    calls.append('again' if kGroup else 'new')
    kIcons = kGroup or App.g_kIconManager.CreateIconGroup('Icons')
    kIcons.SetIconLocation(len(calls), kIcons.LoadIconTexture('art.png'), 0, 0, 8, 16)
    kIcons.SetIconLocation(9, kIcons.LoadIconTexture('missing.png'), 0, 0, 8, 16)
    if not kGroup: App.g_kIconManager.AddIconGroup(kIcons)
def Fail(kGroup=None):
    calls.append('failing')
    raise ValueError('no art today')
def Font(iSize):
    def Load(kGroup=None):
        calls.append(str(iSize))
        kFont = kGroup or App.g_kFontManager.CreateFontGroup('Serif', iSize)
        kFont.SetIconLocation(65, kFont.LoadIconTexture('art.png'), 0, 0, iSize, iSize)
        kFont.SetSpaceWidth(iSize)
        if not kGroup: App.g_kFontManager.AddFontGroup(kFont)
    return Load
Serif10, Serif24, Serif16 = Font(10), Font(24), Font(16)
def Take():
    taken = ' '.join(calls)
    calls.clear()
    return taken
)"));
    // Python remembers what its folders contain, so a module written just now might not be found
    // without this.
    PyEmbed_ForgetFolders();
    // Registering names a module and a function but calls neither; 'new' is noted at the first
    // request.
    Run("import Loaders; icons, fonts = App.g_kIconManager, App.g_kFontManager\n"
        "icons.RegisterIconGroup('Icons', 'Loaders', 'Load'); icons.RegisterIconGroup('Bad', 'Loaders', 'Fail')\n"
        "for size in (10, 24, 16): fonts.RegisterFont('Serif', size, 'Loaders', 'Serif%d' % size)");
    // Serif 12 is not registered and is scaled from 24 by one half, so its A is 12 wide; 20 needs
    // no further load. After the purge the paragraph still holds the 24, so only 16 is loaded.
    // Even when that group is deleted by name, the paragraph keeps its font, and two letters of 24
    // give 48 pixels.
    const struct {
        const char *code, *answer;
    } cases[] = {
        {"g = icons.GetIconGroup('Icons'); g.IsNumValid(1), g.IsNumValid(9), Loaders.Take()", "(1, 0, 'new')"},
        {"icons.GetIconGroup('Icons') == g, Loaders.Take()", "(True, '')"},
        {"icons.GetIconGroup('Bad'), icons.GetIconGroup('Bad'), Loaders.Take()",
         "(None, None, 'failing')"},                                                             // told once
        {"icons.AddIconGroup(App.RKIconGroup('Nobody')); icons.GetIconGroup('Nobody')", "None"}, // not registered
        {"g.GoToFirstPos(); g.GetNext(), g.GetNext()", "(1, -1)"},

        {"f = fonts.GetFontGroup('Serif', 12); f.GetIconPixelWidth(65), f.GetPixelSpaceWidth(), Loaders.Take()",
         "(12.0, 12.0, '24')"}, // half of 24
        {"fonts.GetFontGroup('Serif', 12) == f, fonts.GetFontGroup('Serif', 20).GetPixelMaxHeight(), Loaders.Take()",
         "(True, 20.0, '')"},
        {"fonts.GetFontGroup('Serif', 10).GetFontSize(), fonts.GetDefaultFont().GetFontSize(), Loaders.Take()",
         "(10.0, 10.0, '10')"},
        {"fonts.GetFontGroup('Sans', 10), fonts.GetFontGroup('Serif', 0)", "(None, None)"},
        {"f.MapChar(65), f.MapChar(66)", "(65, 0)"},

        // A font lives as long as somebody writes in it; others are loaded again.
        {"p = App.RKParagraph('AA', 1, None, 'Serif', 24); icons.Purge(); fonts.Purge()\n"
         "fonts.GetFontGroup('Serif', 24), fonts.GetFontGroup('Serif', 16); Loaders.Take()",
         "16"},
        {"icons.DeleteIconGroup('Serif24.00'), icons.DeleteIconGroup('Serif24.00')", "(1, 0)"},
        {"p.GetFontGroup().GetFontSize(), round(p.GetWidth() * 800)", "(24.0, 48)"},
    };
    for (const auto& [code, answer] : cases)
        EXPECT_EQ(Run(code), answer) << code;

    // All art is loaded anew, scaled fonts with it.
    Run("s = fonts.GetFontGroup('Serif', 8); Loaders.Serif16 = Loaders.Font(32)\nLoaders.Take()");
    // Serif 8 is the 16 at half its size. The new loader gives the 16 glyphs of 32 pixels, so the
    // font that s already holds must follow with 32 / 2 = 16.
    g_kIconManager.ReloadIconGroups();
    EXPECT_EQ(Run("s.GetPixelMaxHeight(), fonts.GetFontGroup('Serif', 16).GetPixelMaxHeight()"), "(16.0, 32.0)");
    // The paragraph and the names let go of their groups before the managers are emptied.
    Run("App.delete_RKParagraph(p); del g, f, s");
    g_kIconManager.Clear();
    g_kFontManager.ForgetAll();
}
