#pragma once

#include "engine/math/NiColor.h"
#include "tools/models/DistanceGrid.h"

#include <vector>

struct Lamp {
    NiPoint3 place;
    NiColor color;
    float reach; // at this distance it is half as bright as close by
};

// The light baker for rooms: direct light with soft shadows, and one bounce. A lamp's own glass and holder must be left
// out of the distance field, or they shut its light in.
class RoomLight {
public:
    RoomLight(const Field& solid, const BoundingBox& bounds, std::vector<Lamp> lamps);

    // 0 to 1 a colour, for a surface of this normal (length 1).
    NiColor At(const NiPoint3& place, const NiPoint3& normal) const;

private:
    float Reaches(const NiPoint3& from, const NiPoint3& way, float far) const;
    NiColor Straight(const NiPoint3& place, const NiPoint3* normal) const;
    NiColor Bounced(const NiPoint3& place) const;

    static constexpr float AIR = 10; // from one point of the air to the next

    const BoundingBox bounds;
    const DistanceGrid grid;
    const std::vector<Lamp> lamps;
    int points[3];
    std::vector<NiColor> air; // the light that passes through points of the air
};
