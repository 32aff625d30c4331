#pragma once

#include "engine/math/NiPoint3.h"

// The room that a hull fills.
class HullVolume {
public:
    virtual ~HullVolume() = default;
    virtual bool Contains(const NiPoint3& place) const = 0; // a place of the world
};
