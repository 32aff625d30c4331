/*
 * Turns events from a ship and its torpedo tubes into new evaluations of one OptimizedTorpsReady.
 * The watch methods subscribe this object by handler name, and each handler ends in Evaluate.
 */
#include "ai/preprocessors/OTREventHandler.h"

#include "ai/preprocessors/OptimizedTorpsReady.h"
#include "ai/preprocessors/Subscription.h"
#include "framework/EventTypes.h"
#include "framework/objects/Record.h"
#include "ships/ShipClass.h"
#include "ships/weapons/TorpedoTube.h"

OTREventHandler::OTREventHandler(const OptimizedTorpsReady& owner) : condition(&owner) {}

void OTREventHandler::WatchShip(ShipClass& ship)
{
    const Subscription subscriptions[] = {
        {ET_SUBSYSTEM_DISABLED, &ship, HandlerName<&OTREventHandler::SystemDisabled>()},
        {ET_SUBSYSTEM_OPERATIONAL, &ship, HandlerName<&OTREventHandler::SystemEnabled>()},
    };
    Subscribe(*this, subscriptions);
}

void OTREventHandler::WatchTube(TorpedoTube& tube)
{
    const Subscription subscriptions[] = {
        {ET_TORPEDO_RELOAD, &tube, HandlerName<&OTREventHandler::TorpReloaded>()},
        {ET_TORPEDO_FIRED, &tube, HandlerName<&OTREventHandler::TorpFired>()},
    };
    Subscribe(*this, subscriptions);
}

void OTREventHandler::Evaluate() const
{
    // An object made from an ID alone has no condition until Fields fills it in, and an event is
    // then dropped.
    if (condition)
        condition->Evaluate();
}

void OTREventHandler::Fields(Record& record)
{
    RKEventHandlerObject::Fields(record);
    record.Ref(condition);
}

ClassHandlers OTREventHandler::Handlers()
{
    // The names are what saved games hold, so renaming a method must not change its text here. A
    // newly subscribed handler needs its own entry.
    return {
        Unbound<&OTREventHandler::SystemDisabled>("OTREventHandler::SystemDisabled"),
        Unbound<&OTREventHandler::SystemEnabled>("OTREventHandler::SystemEnabled"),
        Unbound<&OTREventHandler::TorpReloaded>("OTREventHandler::TorpReloaded"),
        Unbound<&OTREventHandler::TorpFired>("OTREventHandler::TorpFired"),
    };
}
