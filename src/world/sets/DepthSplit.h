#pragma once

#include <vector>

// Splits a scene into near and far depth ranges, for depth buffer precision. Depths are measured along the view
// direction, in world units.
struct DepthInterval {
    float nearest, farthest; // of one object
};

struct DepthSplit {
    float farthest = 0;   // of all objects
    float cut = 0;        // where near and far things part
    bool isSplit = false; // whether each needs its own pass, because one would have too little precision

    // Where a gap begins behind which everything lies beyond `splitDistance`. Brings the intervals into another order.
    static DepthSplit Find(std::vector<DepthInterval>& intervals, float splitDistance);
};
