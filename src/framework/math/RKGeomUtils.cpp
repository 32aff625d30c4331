/*
 * Finds where a segment meets a sphere by solving a quadratic for the fraction of the way, and
 * measures the angle and axis between two directions with the help of Turn.
 */
#include "framework/math/RKGeomUtils.h"

#include "framework/math/Turn.h"

#include <cmath>

std::int32_t RKGeomUtils::LineSphereIntersection(const NiPoint3& start, const NiPoint3& segment, const NiPoint3& center,
                                                 float radius, NiPoint3& first, NiPoint3& second)
{
    const float a = segment.SqrLength();
    if (a == 0)
        return 0;
    const NiPoint3 toCenter = center - start;
    // The equation is a * t * t - b * t + c = 0, hence +b in the roots. From the origin along (10,
    // 0, 0), a sphere of radius 1 at (5, 0, 0) gives a = 100, b = 100, c = 24 and the fractions
    // 0.4 and 0.6.
    const float b = 2 * toCenter.Dot(segment);
    const float discriminant = b * b - 4 * a * (toCenter.SqrLength() - radius * radius);
    // Negated so that NaN counts as a miss.
    if (!(discriminant >= 0))
        return 0;

    // Enters and leaves the sphere at these fractions of the way.
    const float root = std::sqrt(discriminant);
    const float enters = (b - root) / (2 * a), leaves = (b + root) / (2 * a);
    const auto isOnWay = [](float t) { return t >= 0 && t <= 1; };
    const NiPoint3 entry = start + segment * enters, exit = start + segment * leaves;
    if (isOnWay(enters) && isOnWay(leaves)) {
        first = entry;
        second = exit;
        return 2;
    }
    // Includes a segment wholly inside the sphere, which would enter before 0 and leave after 1.
    if (!isOnWay(enters) && !isOnWay(leaves))
        return 0;
    first = isOnWay(enters) ? entry : exit;
    return 1;
}

float RKGeomUtils::CalcAngularDifferenceSingle(const NiPoint3& a, const NiPoint3& b, NiPoint3& axis)
{
    const float angle = a.AngleTo(b);
    axis = Turn::AxisBetween(a, b);
    return angle;
}
