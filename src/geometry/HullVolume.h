#pragma once

#include "engine/math/NiPoint3.h"

// The solid volume of a hull.
class HullVolume {
public:
    virtual ~HullVolume() = default;
    virtual bool Contains(const NiPoint3& place) const = 0; // a world position
};
