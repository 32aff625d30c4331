#include "ships/TurnPlan.h"

#include "framework/math/ClampLength.h"

#include <algorithm>

// The only linear ramp that covers the rotation in that time and ends at rest.
static TurnPlan RampOver(float duration, const NiPoint3& rotation, const NiPoint3& angularVelocity)
{
    const NiPoint3 start = (rotation * 6 / duration - angularVelocity * 4) / duration;
    return {start, angularVelocity * -2 / duration - start, duration};
}

TurnPlan TurnPlan::Make(const NiPoint3& rotation, const NiPoint3& angularVelocity, float maxAngularAccel)
{
    constexpr float firstGuess = 5, longest = 30, precision = 0.0625f; // seconds

    const float limit = maxAngularAccel * maxAngularAccel;
    float tooShort = 0, longEnough = longest;
    for (float guess = firstGuess; longEnough - tooShort > precision; guess = (tooShort + longEnough) / 2) {
        const TurnPlan trial = RampOver(guess, rotation, angularVelocity);
        const float atStart = trial.startAcceleration.SqrLength(), atEnd = trial.endAcceleration.SqrLength();
        (std::max(atStart, atEnd) <= limit ? longEnough : tooShort) = guess;
        if (atStart == limit && atEnd == limit)
            break;
    }
    const TurnPlan plan = RampOver(longEnough, rotation, angularVelocity);
    return {ClampLength(plan.startAcceleration, maxAngularAccel), ClampLength(plan.endAcceleration, maxAngularAccel),
            plan.duration};
}
