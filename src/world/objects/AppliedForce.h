#pragma once

#include "engine/math/NiPoint3.h"
#include "engine/objects/NiRTTI.h"

// An impulse: a force at a world position, and a torque about that point. It changes the velocity at once, by force
// over mass.
struct AppliedForce {
    static constexpr NiRTTI ms_RTTI{"Force"};

    NiPoint3 point, force, torque;

    // The same impulse referred to another point, which adds the resulting torque. To apply an impulse at a point,
    // create it there.
    void MovePoint(const NiPoint3& newPoint)
    {
        torque += (point - newPoint).Cross(force);
        point = newPoint;
    }
    // Adds another impulse, without its own torque.
    void Add(const AppliedForce& other)
    {
        force += other.force;
        torque += (other.point - point).Cross(other.force);
    }
};
