#pragma once

#include "framework/LocalMachine.h"
#include "framework/objects/RKObject.h"
#include "match/LaunchLimits.h"

// The host's record of one player. The slot's index is the player's number, which gives him a block of object IDs: what
// he creates has the same ID on every machine. IDs outside the blocks mean something else on each one.
struct PlayerSlot {
    static constexpr std::int32_t GetFirstID(std::int32_t number)
    {
        return RKObject::FIRST_PLAYER_ID + number * LocalMachine::CLIENT_RANGE;
    }
    static constexpr std::int32_t GetNumberFromID(std::int32_t objectID)
    {
        return static_cast<std::int32_t>((std::int64_t{objectID} - GetFirstID(0)) / LocalMachine::CLIENT_RANGE);
    }
    static constexpr bool IsSharedID(std::int32_t objectID) { return objectID >= RKObject::FIRST_PLAYER_ID; }

    bool IsInUse() const { return netID != 0; }

    std::int32_t netID = 0;
    std::int32_t shipID = 0;
    double admissionTime = 0;          // seconds on the platform's clock; then the check of his scripts begins
    std::int32_t announcedMission = 0; // the ID of the last one in which the others were told that he is there
    bool isWaitingForWorld = false;
    bool usesModem = true; // until he says otherwise

    // What he can make the host do for him, however often he asks.
    RateLimit worldLimit{0.1, 3};                         // how often he is sent the world
    std::map<std::uint8_t, RateLimit> messageLimits = {}; // by opcode; see GameMessages::Rule
    LaunchLimits launchLimits = {};
};
