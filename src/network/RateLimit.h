#pragma once

#include <algorithm>

// A token bucket: lets through `perSecond` in the long run, and about `most` at once.
class RateLimit {
public:
    constexpr RateLimit(double perSecond_, double most_) : perSecond(perSecond_), most(most_), left(most_) {}
    RateLimit Times(double factor) const { return {perSecond * factor, most * factor}; }

    // Times are seconds on a clock that counts up.
    bool HasRoom(double now)
    {
        left = std::min(left + (now - lastTime) * perSecond, most);
        lastTime = now;
        return left > 0;
    }
    // It takes any room that is left, however little: then nothing else passes for the longer.
    bool Take(double now, double amount = 1)
    {
        const bool passes = HasRoom(now);
        if (passes)
            left -= amount;
        return passes;
    }

private:
    double perSecond, most, left, lastTime = 0;
};
