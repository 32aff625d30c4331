#pragma once

#include "engine/math/NiPoint3.h"
#include "engine/objects/NiRTTI.h"

// A blow to a body: a force at a point of the world, and a torque about that point. It changes the speed at once, by
// force over mass.
struct AppliedForce {
    static constexpr NiRTTI ms_RTTI{"Force"};

    NiPoint3 point, force, torque;

    // The same blow as seen from another point. A blow that is to act at a point is made there: one that is made
    // elsewhere and moved turns the body as well.
    void MovePoint(const NiPoint3& newPoint)
    {
        torque += (point - newPoint).Cross(force);
        point = newPoint;
    }
    // Adds another one, without its own torque.
    void Add(const AppliedForce& other)
    {
        force += other.force;
        torque += (other.point - point).Cross(other.force);
    }
};
