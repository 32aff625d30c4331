/*
 * Hands the script tables of the two ship events to ScriptClasses::AddTables in a single call.
 */
#include "bindings/ships/ShipScripts.h"

#include "script/ScriptClasses.h"

namespace Bindings {

extern const ScriptClass objectExplodingEventScript, warpEventScript;

static constexpr const ScriptClass* shipTables[] = {
    &objectExplodingEventScript,
    &warpEventScript,
};

} // namespace Bindings

void AddShipScripts() { ScriptClasses::AddTables(Bindings::shipTables); }
