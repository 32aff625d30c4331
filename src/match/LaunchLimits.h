#pragma once

#include "network/RateLimit.h"

#include <cstdint>
#include <map>

class ShipSubsystem;

// What a host allows a player's ship to launch: no more than its magazine, the reloading of its tubes and the charge of
// its cannons give. Messages that a bad line has held up come in heaps, so there is some slack.
class LaunchLimits {
public:
    // Counts a launch of that tube or cannon. False if it cannot have launched again. In seconds on the platform's
    // clock.
    bool Take(ShipSubsystem& weapon, double now);

private:
    std::map<std::int32_t, RateLimit> weapons; // by object ID
};
