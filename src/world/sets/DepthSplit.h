#pragma once

#include <vector>

// Which depths of a scene are drawn together. Depths are measured along the way the camera looks, in world units.
struct DepthInterval {
    float nearest, farthest; // of one object
};

struct DepthSplit {
    float farthest = 0;   // of all objects
    float cut = 0;        // where near and far things part
    bool isSplit = false; // whether they are worth a picture each: one for both would have too coarse depths

    // Where a gap begins behind which everything lies beyond `splitDistance`. Brings the intervals into another order.
    static DepthSplit Find(std::vector<DepthInterval>& intervals, float splitDistance);
};
