/*
 * Registers the toolkit's script classes in one go: AddUIScripts first links five globals by name,
 * then hands over a constexpr list of pointers to ScriptClass objects. Only addresses are gathered
 * here, so nothing in this code depends on what the classes contain.
 */
#include "bindings/ui/UIBindings.h"

#include "script/binding/LinkedGlobals.h"
#include "script/binding/ScriptClasses.h"
#include "ui/FocusManager.h"
#include "ui/drawing/RKFontManager.h"
#include "ui/drawing/RKIconManager.h"
#include "ui/RKRootPane.h"
#include "ui/RKUITheme.h"

namespace Bindings {

// A const object at namespace scope has internal linkage unless declared extern, so the
// definitions need external linkage too for these names to resolve.
extern const ScriptClass rectScript, uiModuleScript, uiObjectScript, paneScript, rootPaneScript;
extern const ScriptClass buttonBaseScript, buttonScript, textButtonScript;
extern const ScriptClass windowScript, frameWindowScript, dialogWindowScript;
extern const ScriptClass themeScript, themeManagerScript, focusManagerScript;
extern const ScriptClass iconGroupScript, fontGroupScript, iconManagerScript, fontManagerScript, cameraPtrScript;
extern const ScriptClass iconScript, iconPolyScript, frameScript, paragraphScript, consoleScript, promptScript;

// A class is registered by this route only if it has both an extern declaration above and an entry
// here.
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
    &iconGroupScript,
    &fontGroupScript,
    &iconManagerScript,
    &fontManagerScript,
    &cameraPtrScript,
    &iconScript,
    &iconPolyScript,
    &frameScript,
    &paragraphScript,
    &consoleScript,
    &promptScript,
};

} // namespace Bindings

void AddUIScripts()
{
    // Static, so the array is built on the first call and stays valid after the function returns.
    static const LinkedGlobal globals[] = {
        linkedReadOnly(g_kFocusManager, "g_kFocusManager"),
        linkedReadOnly(g_kFontManager, "g_kFontManager"),
        linkedReadOnly(g_kIconManager, "g_kIconManager"),
        linkedReadOnly(g_kRootWindow, "g_kRootWindow"),
        linkedReadOnly(g_kUIThemeManager, "g_kUIThemeManager"),
    };
    AddLinkedGlobals(globals);
    ScriptClasses::AddTables(Bindings::uiTables);
}
