#pragma once

#include "framework/math/RKPoint3.h"

#include <cstdint>
#include <span>
#include <vector>

class RKFileStream;

// A Bezier curve of any degree, for camera paths and the line through waypoints. Without control points it lies at the
// origin.
class BezierCurve {
public:
    BezierCurve() = default;
    explicit BezierCurve(std::span<const NiPoint3> points);

    // At t from 0 to 1; beyond, the polynomial goes on.
    RKPoint3 Evaluate(float t) const;
    RKPoint3 Derivative(float t) const;

    std::span<const RKPoint3> GetControlPoints() const { return points; }
    std::span<RKPoint3> GetControlPoints() { return points; }

    bool SaveToStream(RKFileStream& stream) const;
    bool LoadFromStream(RKFileStream& stream);

private:
    std::vector<RKPoint3> points;
    std::vector<float> weights; // binomial coefficients
};
