#pragma once

#include "engine/math/NiPoint3.h"

#include <span>

// An oriented box: a centre, three unit axes and the half extent along each.
struct NiBox {
    NiPoint3 center;
    NiPoint3 axis[3] = {NiPoint3::UNIT_X, NiPoint3::UNIT_Y, NiPoint3::UNIT_Z};
    float extent[3] = {};

    // A tight box around the points, its axes those along which they spread; no points, no extent.
    static NiBox Around(std::span<const NiPoint3> points);
};
