#pragma once

#include "engine/math/NiQuaternion.h"

// Rotation vectors ("turns"): an axis times an angle in radians. Angular velocities and accelerations are such vectors
// too, and all follow the sign of the matrix builders, which rotate by minus the angle. So a positive value about up
// (z) turns the nose to starboard, one about right (x) lowers it, and one about forward (y) rolls the top to port.
//
// Build them with these functions, never from a cross product, or the sign will be wrong.
namespace Turn {

// The rotation matrix of a turn.
NiMatrix3 ToMatrix(const NiPoint3& turn);
// The turn of a rotation matrix, no longer than pi.
NiPoint3 FromMatrix(const NiMatrix3& rotation);

// The unit axis about which one direction turns to another; zero for parallel and opposite ones.
NiPoint3 AxisBetween(const NiPoint3& from, const NiPoint3& to);

// The shortest rotation from one unit vector to another. For opposite vectors the axis is `up`.
NiPoint3 Between(const NiPoint3& from, const NiPoint3& to, const NiPoint3& up);

// What brings a forward and an up vector onto others, all of length 1.
NiQuaternion MakeRotationBetweenDirections(const NiPoint3& fromForward, const NiPoint3& fromUp,
                                           const NiPoint3& toForward, const NiPoint3& toUp);
NiPoint3 Between(const NiPoint3& fromForward, const NiPoint3& fromUp, const NiPoint3& toForward, const NiPoint3& toUp);

// The linear velocity of the point at `lever` from the centre of a body with this angular velocity.
inline NiPoint3 VelocityAt(const NiPoint3& lever, const NiPoint3& velocity, const NiPoint3& angularVelocity)
{
    return velocity - angularVelocity.Cross(lever);
}

} // namespace Turn
