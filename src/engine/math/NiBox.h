#pragma once

#include "engine/math/NiPoint3.h"

#include <span>

// An oriented bounding box: a centre, three unit axes and the half extent along each.
struct NiBox {
    NiPoint3 center;
    NiPoint3 axis[3] = {NiPoint3::UNIT_X, NiPoint3::UNIT_Y, NiPoint3::UNIT_Z};
    float extent[3] = {};

    // Fits a box to the points along their principal axes. Without points it has no extent.
    static NiBox Around(std::span<const NiPoint3> points);
};
