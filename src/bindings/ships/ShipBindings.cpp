/*
 * Passes the script tables of the exploding-object and warp events to ScriptClasses::AddTables as
 * one array of pointers.
 */
#include "bindings/ships/ShipBindings.h"

#include "script/binding/ScriptClasses.h"

namespace Bindings {

extern const ScriptClass objectExplodingEventScript, warpEventScript;

static constexpr const ScriptClass* shipTables[] = {
    &objectExplodingEventScript,
    &warpEventScript,
};

} // namespace Bindings

void AddShipScripts() { ScriptClasses::AddTables(Bindings::shipTables); }
