/*
 * Links the global keyboard map to its script name, read-only, and then registers the one class
 * table that scripts need to work with it.
 */
#include "bindings/screens/ScreenScripts.h"

#include "screens/KeyboardBinding.h"
#include "script/LinkedGlobals.h"
#include "script/ScriptClasses.h"

namespace Bindings {

extern const ScriptClass keyboardBindingScript;

static constexpr const ScriptClass* screenTables[] = {
    &keyboardBindingScript,
};

} // namespace Bindings

void AddScreenScripts()
{
    static const LinkedGlobal globals[] = {
        linkedReadOnly(g_kKeyboardBinding, "g_kKeyboardBinding"),
    };
    AddLinkedGlobals(globals);
    ScriptClasses::AddTables(Bindings::screenTables);
}
