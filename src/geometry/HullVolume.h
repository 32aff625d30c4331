#pragma once

#include "engine/math/NiPoint3.h"

#include <optional>

// The solid volume of a hull as it is now. Collisions and subsystems ask it; `HullDamageGeometry` implements it.
class HullVolume {
public:
    virtual ~HullVolume() = default;
    virtual bool Contains(const NiPoint3& place) const = 0; // a world position
    // Whether the solid cell at that world position, or else the first one next to it, has been lost to damage. False
    // where the hull was never solid.
    virtual bool IsCutAway(const NiPoint3& place) const = 0;
    // The middle of a solid cell near that world position; nothing if no such cell is left.
    virtual std::optional<NiPoint3> FindSolidNear(const NiPoint3& place) const = 0;
};
