/*
 * Makes sets, world objects, lights, cameras, events and backdrops known to scripts. The tables
 * are defined elsewhere and declared extern here, and AddWorldScripts hands their addresses over
 * in one array after it has linked the global variables.
 */
#include "bindings/world/WorldScripts.h"

#include "script/LinkedGlobals.h"
#include "script/ScriptClasses.h"
#include "world/objects/RadarColors.h"
#include "world/sets/SetManager.h"

namespace Bindings {

extern const ScriptClass baseObjectScript, worldObjectScript, lightScript;
extern const ScriptClass objectGroupScript, objectGroupWithInfoScript;
extern const ScriptClass setScript, setManagerScript;
extern const ScriptClass worldCameraScript, cameraModeScript;
extern const ScriptClass proximityEventScript, waypointEventScript;
extern const ScriptClass backdropScript, backdropSphereScript, starSphereScript;

// A new class needs two edits, the extern declaration above and its address here; a table that is
// only declared compiles but is not registered.
static constexpr const ScriptClass* worldTables[] = {
    &baseObjectScript,
    &worldObjectScript,
    &lightScript,
    &objectGroupScript,
    &objectGroupWithInfoScript,
    &setScript,
    &setManagerScript,
    &worldCameraScript,
    &cameraModeScript,
    &proximityEventScript,
    &waypointEventScript,
    &backdropScript,
    &backdropSphereScript,
    &starSphereScript,
};

} // namespace Bindings

void AddWorldScripts()
{
    // Static storage keeps the entries alive after the call has returned.
    static const LinkedGlobal globals[] = {
        linkedReadOnly(g_kSetManager, "g_kSetManager"),
        linked(g_kRadarFriendlyColor, "g_kRadarFriendlyColor"),
        linked(g_kRadarEnemyColor, "g_kRadarEnemyColor"),
        linked(g_kRadarNeutralColor, "g_kRadarNeutralColor"),
        linked(g_kRadarUnknownColor, "g_kRadarUnknownColor"),
    };
    AddLinkedGlobals(globals);
    ScriptClasses::AddTables(Bindings::worldTables);
}
