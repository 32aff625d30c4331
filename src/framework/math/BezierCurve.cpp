/*
 * Evaluates a curve as the sum of its control points, each scaled by a binomial weight and by
 * powers of t and 1 - t. The constructor computes the weights once; loading takes them from the
 * stream instead, so both lists must keep the same length.
 */
#include "framework/math/BezierCurve.h"

#include "framework/streams/RKFileStream.h"

#include <cmath>

// `points` must be declared before `weights`, whose size is taken from it.
BezierCurve::BezierCurve(std::span<const NiPoint3> points_)
    : points(points_.begin(), points_.end()), weights(points.size())
{
    double weight = 1;
    for (std::size_t i = 0; i < points.size(); ++i) {
        weights[i] = static_cast<float>(weight);
        // Steps from one binomial coefficient to the next: four points give 1, 1 * 3 / 1 = 3, 3 *
        // 2 / 2 = 3 and 3 * 1 / 3 = 1.
        weight = weight * static_cast<double>(points.size() - 1 - i) / static_cast<double>(i + 1);
    }
}

RKPoint3 BezierCurve::Evaluate(float t) const
{
    NiPoint3 sum;
    const double s = 1.0 - t;
    double rest = static_cast<double>(points.size()) - 1;
    // pow(0, 0) is 1, so t = 0 gives exactly the first point and t = 1 the last.
    for (std::size_t i = 0; i < points.size(); ++i, --rest)
        sum += points[i] * static_cast<float>(weights[i] * std::pow(t, i) * std::pow(s, rest));
    return sum;
}

RKPoint3 BezierCurve::Derivative(float t) const
{
    NiPoint3 sum;
    const double s = 1.0 - t;
    double done = 0, rest = static_cast<double>(points.size()) - 1;
    for (std::size_t i = 0; i < points.size(); ++i, ++done, --rest) {
        // The product rule splits each term into a rising and a falling part. The guards avoid 0 *
        // pow(0, -1), which is NaN at the ends. Two points give P1 - P0, a single one 0.
        const double rise = done > 0 ? done * std::pow(t, done - 1) * std::pow(s, rest) : 0;
        const double fall = rest > 0 ? rest * std::pow(t, done) * std::pow(s, rest - 1) : 0;
        sum += points[i] * static_cast<float>(weights[i] * (rise - fall));
    }
    return sum;
}

bool BezierCurve::SaveToStream(RKFileStream& stream) const
{
    stream.WriteLong(static_cast<std::int32_t>(points.size()));
    for (std::size_t i = 0; i < points.size(); ++i) {
        stream.WriteFloat(weights[i]);
        stream.WriteFloat(points[i].x);
        stream.WriteFloat(points[i].y);
        stream.WriteFloat(points[i].z);
    }
    return stream.GetError() == 0;
}

bool BezierCurve::LoadFromStream(RKFileStream& stream)
{
    // An entry is four floats: the weight, then x, y and z, as SaveToStream writes them. The old
    // curve is overwritten even when false is returned.
    const auto count = static_cast<std::size_t>(stream.ReadCount(4 * sizeof(float)));
    points.resize(count);
    weights.resize(count);
    for (std::size_t i = 0; i < count; ++i) {
        weights[i] = stream.ReadFloat();
        points[i].x = stream.ReadFloat();
        points[i].y = stream.ReadFloat();
        points[i].z = stream.ReadFloat();
    }
    return stream.GetError() == 0;
}
