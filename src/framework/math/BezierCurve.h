#pragma once

#include "framework/math/RKPoint3.h"

#include <cstdint>
#include <span>
#include <vector>

class RKFileStream;

// A polynomial curve that begins at its first control point and ends at its last one: the way of a camera, the line
// through waypoints. A value; without points it lies at zero.
class BezierCurve {
public:
    BezierCurve() = default;
    explicit BezierCurve(std::span<const NiPoint3> points);

    // At t from 0 to 1; beyond, the polynomial goes on.
    RKPoint3 Evaluate(float t) const;
    RKPoint3 Derivative(float t) const;

    std::span<const RKPoint3> GetControlPoints() const { return points; }

    bool SaveToStream(RKFileStream& stream) const;
    bool LoadFromStream(RKFileStream& stream);

private:
    std::vector<RKPoint3> points;
    std::vector<float> weights; // of point i among n: (n - 1) over i
};
