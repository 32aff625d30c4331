#include "framework/LocalMachine.h"

#include "framework/objects/RKObject.h"

#include <algorithm>

LocalMachine localMachine;

void LocalMachine::IncrementClientID()
{
    constexpr std::int64_t first = RKObject::FIRST_PLAYER_ID, block = CLIENT_RANGE;
    // The IDs of a block further away do not fit, and the search would never end.
    constexpr std::int32_t maxBlocks = 4095;
    const std::int64_t start = first + std::clamp(playerNumber, -maxBlocks, maxBlocks) * block;
    do {
        const std::int64_t next = std::int64_t{unusedClientID} + 1;
        unusedClientID = static_cast<std::int32_t>(next < start + block ? next : start);
    } while (RKObject::GetObjectByID(unusedClientID));
}

std::int32_t LocalMachine::TakeClientID()
{
    const std::int32_t id = unusedClientID;
    IncrementClientID();
    return id > 0 && !RKObject::GetObjectByID(id) ? id : 0;
}
