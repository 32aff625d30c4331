/*
 * Gathers the script classes of the network and hands them to the script side in one call. The
 * class tables are only declared here, and networkTables keeps their addresses in a constant
 * array. AddNetworkScripts passes that array to ScriptClasses::AddTables, so a class whose address
 * is not in it is not added by this call.
 */
#include "bindings/network/NetworkBindings.h"

#include "script/binding/ScriptClasses.h"

namespace Bindings {

// Without extern, a const object at namespace scope would be private to this file.
extern const ScriptClass chatScript;
extern const ScriptClass messageScript, nameChangeMessageScript, ackMessageScript, doNothingMessageScript,
    connectMessageScript, bootPlayerMessageScript, disconnectMessageScript, messageEventScript, playerEventScript;
extern const ScriptClass networkScript, networkListScript, encryptScript, winsockNetworkScript, playerListScript,
    netPlayerScript, netGroupScript, groupListScript, groupPlayerScript;
extern const ScriptClass serverListEventScript, sortServerListEventScript;

static constexpr const ScriptClass* networkTables[] = {
    &chatScript,
    &messageScript,
    &nameChangeMessageScript,
    &ackMessageScript,
    &doNothingMessageScript,
    &connectMessageScript,
    &bootPlayerMessageScript,
    &disconnectMessageScript,
    &messageEventScript,
    &playerEventScript,
    &networkScript,
    &networkListScript,
    &encryptScript,
    &winsockNetworkScript,
    &playerListScript,
    &netPlayerScript,
    &netGroupScript,
    &groupListScript,
    &groupPlayerScript,
    &serverListEventScript,
    &sortServerListEventScript,
};

} // namespace Bindings

void AddNetworkScripts() { ScriptClasses::AddTables(Bindings::networkTables); }
