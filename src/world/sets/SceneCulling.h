#pragma once

#include "world/sets/DepthSplit.h"

#include <cstdint>

class NiAVObject;
class NiCamera;
class NiNode;

// Frustum culling of a set: objects outside the view get the cull mark, so that drawing skips them. Children without
// extent are ignored.
class SceneCulling {
public:
    // Nothing is seen from `limit` on.
    SceneCulling(const NiCamera& camera_, std::uint32_t mark_, float limit_);

    void Add(const NiNode& root); // its children

    // The depths of what is left, until the next culling begins.
    std::vector<DepthInterval>& GetIntervals() { return intervals; }

    static constexpr float MARGIN = 1.05f; // of bounds, against rounding

private:
    void Add(NiAVObject& child);

    const NiCamera& camera;
    const std::uint32_t mark;
    const float limit;
    static inline std::vector<DepthInterval> intervals; // keeps its memory
};
