/*
 * Carries a player's net ID in an event; NewPlayerEvent creates and fills one, but handing it on
 * is left to the caller.
 */
#pragma once

#include "framework/events/RKEvent.h"

// Something happened to a player of the network.
class RKPlayerEvent : public RKEvent {
    RK_CLASS(RKPlayerEvent, RKEvent, CT_PLAYER_EVENT, Creatable{})
    using RKEvent::RKEvent;

    std::int32_t GetPlayerID() const { return playerID; } // the net ID
    void SetPlayerID(std::int32_t netID) { playerID = netID; }

    void Fields(Record& record) override;

private:
    std::int32_t playerID = 0;
};

inline RKPlayerEvent* NewPlayerEvent(std::int32_t type, RKEventHandlerObject* destination, std::int32_t netID)
{
    auto* const event = NewEvent<RKPlayerEvent>(type, nullptr, destination);
    event->SetPlayerID(netID);
    return event;
}
