/*
 * Registers the world's share of the script interface in one call of AddWorldScripts. The class
 * tables are defined in other source files; only their addresses are gathered here, in one
 * constant array. The call links the global variables, then adds the class tables, then the free
 * collision functions.
 */
#include "bindings/world/WorldBindings.h"

#include "script/binding/LinkedGlobals.h"
#include "script/binding/ScriptClasses.h"
#include "world/objects/RadarColors.h"
#include "world/sets/SetManager.h"

namespace Bindings {

// A const object at namespace scope has internal linkage unless it is declared extern, so the
// definitions must be extern as well, or the addresses taken below do not link.
extern const ScriptClass baseObjectScript, worldObjectScript, physicsObjectScript, damageableObjectScript, lightScript;
extern const ScriptClass objectGroupScript, objectGroupWithInfoScript;
extern const ScriptClass setScript, setManagerScript;
extern const ScriptClass worldCameraScript, cameraModeScript;
extern const ScriptClass proximityManagerScript, objectIteratorScript, proximityCheckScript, collisionEventScript;
extern const ScriptClass proximityEventScript, waypointEventScript;
extern const ScriptClass backdropScript, backdropSphereScript, starSphereScript;

// The bound is part of the type and must equal that of the definition, so another function there
// needs a new number here.
extern const ScriptFunction collisionFunctions[1];

static constexpr const ScriptClass* worldTables[] = {
    &baseObjectScript,
    &worldObjectScript,
    &physicsObjectScript,
    &damageableObjectScript,
    &lightScript,
    &objectGroupScript,
    &objectGroupWithInfoScript,
    &setScript,
    &setManagerScript,
    &worldCameraScript,
    &cameraModeScript,
    &proximityManagerScript,
    &objectIteratorScript,
    &proximityCheckScript,
    &proximityEventScript,
    &collisionEventScript,
    &waypointEventScript,
    &backdropScript,
    &backdropSphereScript,
    &starSphereScript,
};

} // namespace Bindings

void AddWorldScripts()
{
    static const LinkedGlobal globals[] = {
        linkedReadOnly(g_kSetManager, "g_kSetManager"),
        linked(g_kRadarFriendlyColor, "g_kRadarFriendlyColor"),
        linked(g_kRadarEnemyColor, "g_kRadarEnemyColor"),
        linked(g_kRadarNeutralColor, "g_kRadarNeutralColor"),
        linked(g_kRadarUnknownColor, "g_kRadarUnknownColor"),
    };
    AddLinkedGlobals(globals);
    ScriptClasses::AddTables(Bindings::worldTables);
    ScriptClasses::AddFunctions(Bindings::collisionFunctions);
}
