#pragma once

#include "engine/math/NiPoint3.h"

#include <cstdint>

// Geometry that belongs to no object.
struct RKGeomUtils {
    // Where the way from `start` to `start + segment`, both ends included, crosses a sphere: the number of places, 0
    // to 2. Two are given in order, and are the same where the way only touches; one is where it enters or leaves. What
    // there is no place for stays as it was. A way without length crosses nothing.
    static std::int32_t LineSphereIntersection(const NiPoint3& start, const NiPoint3& segment, const NiPoint3& center,
                                               float radius, NiPoint3& first, NiPoint3& second);

    // The angle between two unit vectors, 0 to pi, and the axis across both; zero for parallel ones.
    static float CalcAngularDifferenceSingle(const NiPoint3& a, const NiPoint3& b, NiPoint3& axis);
};
