/*
 * Updates the open networks and deletes them all on a purge.
 */
#include "network/NetworkModule.h"

#include "network/RKNetwork.h"

NetworkModule& NetworkModule::Get()
{
    static NetworkModule module;
    return module;
}

void NetworkModule::Update()
{
    // A copy, because an update may open or delete networks.
    const std::vector<ObjRef<RKNetwork>> networks(RKNetwork::GetAll().begin(), RKNetwork::GetAll().end());
    for (RKNetwork* network : networks)
        if (network)
            network->Update();
}

void NetworkModule::Purge()
{
    // The loop ends because a deleted network leaves the list.
    while (!RKNetwork::GetAll().empty())
        delete RKNetwork::GetAll().back();
}
