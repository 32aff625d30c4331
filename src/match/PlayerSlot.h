#pragma once

#include "framework/LocalMachine.h"
#include "framework/objects/RKObject.h"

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
    bool hasPassedCheck = false; // his scripts are the host's; until then the game takes no message from him
    bool isWaitingForWorld = false;
    bool usesModem = true; // until he says otherwise
};
