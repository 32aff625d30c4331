/*
 * Chooses a message's recipients by the machine's role. It owns the message, so one that finds no
 * network is destroyed on return.
 */
#include "ships/PeerMessage.h"

#include "app/VeldanModule.h"
#include "network/RKNetwork.h"

void PeerMessage::Send(std::unique_ptr<RKMessage> message)
{
    RKNetwork* const network = g_kVeldanModule.GetNetwork();
    if (!network)
        return;
    if (g_kVeldanModule.IsHost())
        network->SendRKMessageToGroup("NoMe", std::move(message));
    else
        network->SendRKMessage(network->GetHostID(), std::move(message));
}
