#pragma once

#include "world/sets/DepthSplit.h"

#include <cstdint>

class NiAVObject;
class NiCamera;
class NiNode;

// Finds out what of a scene is in the picture: the rest gets the cull mark, so that drawing passes it over. Children
// without extent count for nothing.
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
