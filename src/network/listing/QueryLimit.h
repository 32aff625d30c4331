#pragma once

#include "network/RateLimit.h"

#include <cstdint>
#include <map>

// How often a host answers server queries. A reply is much longer than the query, and the query's sender may be a lie,
// so a host that answered them all could be made to flood somebody else.
class QueryLimit {
public:
    bool MayAnswer(std::uint32_t address, double now) // seconds
    {
        constexpr std::size_t mostRemembered = 1000;
        if (!all.HasRoom(now))
            return false;
        if (addresses.size() >= mostRemembered)
            addresses.clear();
        return addresses.try_emplace(address, 3, 6).first->second.Take(now) && all.Take(now);
    }

private:
    RateLimit all{30, 60};
    std::map<std::uint32_t, RateLimit> addresses;
};
