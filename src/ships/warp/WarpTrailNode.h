#pragma once

#include "engine/meshes/NiTriShape.h"

#include <span>
#include <vector>

// The streaks that stream past a ship in warp, along -y through a box of 60 x 220 x 60 units around the origin. Each is
// a quad that turns about its length to face the camera. They are all one shape, and so one draw call.
class WarpTrailNode : public NiTriShape {
public:
    static constexpr std::int32_t MOST_TRAILS = 10'000;

    struct Look {
        float halfWidth, length;
        NiImage* texture; // Null draws them white.
    };
    struct Trail {
        NiPoint3 position;
        float depth = 0; // Along the view direction of the last draw.
    };

    // With `spread` the trails fill the whole box, else they all start at its far end.
    WarpTrailNode(std::int32_t count, bool spread, const Look& look);

    void Advance(float seconds);
    std::span<const Trail> GetTrails() const { return trails; } // In drawing order.

    bool PreDisplay(NiCamera& camera) override;

private:
    void SortBackToFront(const NiPoint3& viewDirection);

    const float halfWidth, length;
    std::vector<Trail> trails;
};
