/*
 * Registers the script classes of the game's windows, the keyboard map and the interface module,
 * and links two global objects to script names. AddScreenScripts adds the globals first and the
 * class tables after them.
 */
#include "bindings/screens/ScreenBindings.h"

#include "screens/InterfaceModule.h"
#include "screens/KeyboardBinding.h"
#include "screens/MainWindow.h"
#include "script/binding/LinkedGlobals.h"
#include "script/binding/ScriptClasses.h"

namespace Bindings {

extern const ScriptClass keyboardBindingScript;
extern const ScriptClass topWindowScript, mainWindowScript, bridgeWindowScript, tacticalWindowScript, cinematicWindowScript;
extern const ScriptClass consoleWindowScript, optionsWindowScript, subtitleWindowScript, subtitleActionScript,
    interfaceModuleScript;

static constexpr const ScriptClass* screenTables[] = {
    &keyboardBindingScript,
    &topWindowScript,
    &mainWindowScript,
    &bridgeWindowScript,
    &tacticalWindowScript,
    &cinematicWindowScript,
    &consoleWindowScript,
    &optionsWindowScript,
    &subtitleWindowScript,
    &subtitleActionScript,
    &interfaceModuleScript,
};

} // namespace Bindings

void AddScreenScripts()
{
    // Being static, the array is built on the first call and outlives it, so its entries stay
    // valid after AddScreenScripts returns.
    static const LinkedGlobal globals[] = {
        linkedReadOnly(g_kInterfaceModule, "g_kInterfaceModule"),
        linkedReadOnly(g_kKeyboardBinding, "g_kKeyboardBinding"),
    };
    AddLinkedGlobals(globals);
    ScriptClasses::AddTables(Bindings::screenTables);
}
