#pragma once

#include "engine/math/NiPoint3.h"

#include <cstdint>

// Free-standing geometric tests.
struct RKGeomUtils {
    // Intersects the segment from `start` to `start + segment`, ends included, with a sphere, and returns the number of
    // points, 0 to 2. Two are given in order and coincide for a tangent; one is where it enters or leaves. Unused
    // outputs stay unchanged. A segment of length 0 hits nothing.
    static std::int32_t LineSphereIntersection(const NiPoint3& start, const NiPoint3& segment, const NiPoint3& center,
                                               float radius, NiPoint3& first, NiPoint3& second);

    // The angle between two unit vectors, 0 to pi, and the axis across both; zero for parallel ones.
    static float CalcAngularDifferenceSingle(const NiPoint3& a, const NiPoint3& b, NiPoint3& axis);
};
