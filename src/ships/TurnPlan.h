#pragma once

#include "engine/math/NiPoint3.h"

// A turn that ends at rest: the angular acceleration changes linearly from `startAcceleration` to `endAcceleration`.
// All vectors are turn vectors (see Turn.h) in one frame of reference.
struct TurnPlan {
    NiPoint3 startAcceleration, endAcceleration;
    float duration = 0; // seconds

    // Finds the quickest such turn through `rotation` to within 1/16 s, for a body that already turns at
    // `angularVelocity`. If even 30 s are not enough, the accelerations are cut to the limit and the turn falls short.
    static TurnPlan Make(const NiPoint3& rotation, const NiPoint3& angularVelocity, float maxAngularAccel);
};
