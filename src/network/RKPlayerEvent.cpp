/*
 * Sends the net ID as a single byte in messages, where it must lie between -128 and 127; other
 * records keep all 32 bits.
 */
#include "network/RKPlayerEvent.h"

#include "framework/objects/Record.h"

void RKPlayerEvent::Fields(Record& record)
{
    RKEvent::Fields(record);
    if (!record.IsMessage()) {
        record.Values(playerID);
        return;
    }
    auto netID = static_cast<std::int8_t>(playerID);
    record.Values(netID);
    playerID = netID;
}
