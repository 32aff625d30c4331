/*
 * Links three interface globals by name and registers fourteen script classes through
 * AddUIScripts, from rectangles to the focus manager. The classes are reached only through extern
 * declarations and a constexpr array of their addresses.
 */
#include "bindings/ui/UIScripts.h"

#include "script/LinkedGlobals.h"
#include "script/ScriptClasses.h"
#include "ui/FocusManager.h"
#include "ui/RKRootPane.h"
#include "ui/RKUITheme.h"

namespace Bindings {

extern const ScriptClass rectScript, uiModuleScript, uiObjectScript, paneScript, rootPaneScript;
extern const ScriptClass buttonBaseScript, buttonScript, textButtonScript;
extern const ScriptClass windowScript, frameWindowScript, dialogWindowScript, themeScript, themeManagerScript, focusManagerScript;

static constexpr const ScriptClass* uiTables[] = {
    &rectScript,
    &uiModuleScript,
    &uiObjectScript,
    &paneScript,
    &rootPaneScript,
    &buttonBaseScript,
    &buttonScript,
    &textButtonScript,
    &windowScript,
    &frameWindowScript,
    &dialogWindowScript,
    &themeScript,
    &themeManagerScript,
    &focusManagerScript,
};

} // namespace Bindings

void AddUIScripts()
{
    // Being static, the entries outlive the call. Each name is a separate string, so renaming a
    // C++ variable does not by itself change the script's name for it.
    static const LinkedGlobal globals[] = {
        linkedReadOnly(g_kFocusManager, "g_kFocusManager"),
        linkedReadOnly(g_kRootWindow, "g_kRootWindow"),
        linkedReadOnly(g_kUIThemeManager, "g_kUIThemeManager"),
    };
    AddLinkedGlobals(globals);
    ScriptClasses::AddTables(Bindings::uiTables);
}
