/*
 * Registers a small script surface: g_kVarManager as a read-only linked global, and the two script
 * classes whose addresses stand in appTables.
 */
#include "bindings/app/AppScripts.h"

#include "app/VarManagerClass.h"
#include "script/LinkedGlobals.h"
#include "script/ScriptClasses.h"

namespace Bindings {

extern const ScriptClass varManagerScript, setFloatVarEventScript;

static constexpr const ScriptClass* appTables[] = {
    &varManagerScript,
    &setFloatVarEventScript,
};

} // namespace Bindings

void AddAppScripts()
{
    static const LinkedGlobal globals[] = {
        linkedReadOnly(g_kVarManager, "g_kVarManager"),
    };
    AddLinkedGlobals(globals);
    ScriptClasses::AddTables(Bindings::appTables);
}
