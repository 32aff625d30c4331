/*
 * Derives the rate of state updates from modem use, player count and distance.
 */
#include "world/objects/NetPeer.h"

#include <algorithm>
#include <span>

UpdateRate UpdateRate::For(const Connection& connection)
{
    // Seconds, with a host on a modem and up to one, two, or more clients.
    constexpr float ofModemHost[] = {0.1f, 0.167f, 0.5f}, ofItsClients[] = {0.1f, 0.167f, 0.25f};
    constexpr std::int32_t crowd = 4;

    if (!connection.hostUsesModem)
        return {.interval = connection.clientUsesModem && connection.players > crowd ? 0.125f : 0.1f};
    // A host that plays takes one of the player slots.
    const std::int32_t clients = connection.players - (connection.isDedicated ? 0 : 1);
    const std::int32_t row = std::clamp(clients - 1, 0, 2);
    return {.interval = connection.isHost ? ofModemHost[row] : ofItsClients[row],
            .isNarrow = true,
            .isBusy = connection.isHost && clients > 1};
}

float UpdateRate::GetGap(float distance) const
{
    struct Band {
        float nearerThan, intervals;
    };
    static constexpr Band wide[] = {{170, 1}, {228, 2}, {343, 5}}, narrow[] = {{114, 1}, {170, 2}};
    constexpr float farGap = 1, busyFactor = 1.33333f;

    // A modem host with two clients has an interval of 0.167 s: an object at distance 150 falls in
    // the second band, and 0.167 * 2 * 1.33333 gives about 0.445 s. With three clients, 0.5 s
    // would give 1.33 s, which is cut to farGap.
    for (const Band& band : isNarrow ? std::span<const Band>(narrow) : wide)
        if (distance < band.nearerThan)
            return isBusy ? std::min(interval * band.intervals * busyFactor, farGap) : interval * band.intervals;
    return farGap;
}
