#include "ships/TurnPlan.h"

#include "framework/math/ClampLength.h"

#include <algorithm>

// Only one linear ramp covers the rotation D in the time T, from the angular velocity w to rest:
//   start = (6 D - 4 w T) / T^2,  end = (2 w T - 6 D) / T^2
// The search compares the squared lengths of the two numerators with (limit T^2)^2, which needs no division.
static float FindDuration(const NiPoint3& rotation, const NiPoint3& angularVelocity, float maxAngularAccel)
{
    constexpr float firstGuess = 5, longest = 30, precision = 0.0625f; // seconds

    const float dd = rotation.SqrLength(), dw = rotation.Dot(angularVelocity), ww = angularVelocity.SqrLength();
    float tooShort = 0, longEnough = longest;
    for (float t = firstGuess; longEnough - tooShort > precision; t = (tooShort + longEnough) / 2) {
        const float atStart = 36 * dd + t * (16 * ww * t - 48 * dw), atEnd = 36 * dd + t * (4 * ww * t - 24 * dw);
        const float reach = maxAngularAccel * t * t, limit = reach * reach;
        if (std::max(atStart, atEnd) > limit)
            tooShort = t;
        else if (atStart == limit && atEnd == limit)
            return t;
        else
            longEnough = t;
    }
    return longEnough;
}

TurnPlan TurnPlan::Make(const NiPoint3& rotation, const NiPoint3& angularVelocity, float maxAngularAccel)
{
    const float duration = FindDuration(rotation, angularVelocity, maxAngularAccel);
    const NiPoint3 start = (rotation * (6 / duration) - angularVelocity * 4) / duration;
    const NiPoint3 end = angularVelocity * (-2 / duration) - start;
    return {ClampLength(start, maxAngularAccel), ClampLength(end, maxAngularAccel), duration};
}
