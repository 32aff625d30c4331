/*
 * Registers the script classes of the two server list events by passing their table addresses to
 * ScriptClasses::AddTables.
 */
#include "bindings/network/NetworkScripts.h"

#include "script/ScriptClasses.h"

namespace Bindings {

extern const ScriptClass serverListEventScript, sortServerListEventScript;

static constexpr const ScriptClass* networkTables[] = {
    &serverListEventScript,
    &sortServerListEventScript,
};

} // namespace Bindings

void AddNetworkScripts() { ScriptClasses::AddTables(Bindings::networkTables); }
