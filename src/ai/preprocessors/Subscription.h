#pragma once

#include "framework/events/RKEventManager.h"

#include <span>

// A broadcast handler of one of the helper objects through which built-in AI nodes and conditions receive events.
struct Subscription {
    std::int32_t eventType;
    RKEventHandlerObject* destination; // only its events are received; ANY_TARGET for all
    const char* handler;               // see HandlerName
};

inline void Subscribe(RKEventHandlerObject& receiver, std::span<const Subscription> subscriptions)
{
    for (const auto& [eventType, destination, handler] : subscriptions)
        g_kEventManager.AddBroadcastHandler(eventType, &receiver, handler, RKHandler::PROGRAM, destination);
}

inline void Unsubscribe(const RKEventHandlerObject& receiver, std::span<const Subscription> subscriptions)
{
    for (const auto& [eventType, destination, handler] : subscriptions)
        g_kEventManager.RemoveBroadcastHandler(eventType, &receiver, handler, destination);
}
