/*
 * Converts between rotation vectors and matrices, and builds the rotation that brings one
 * direction, or a forward and up pair, onto another. The pair version composes two quaternions and
 * goes through a matrix to become a rotation vector.
 */
#include "framework/math/Turn.h"

NiMatrix3 Turn::ToMatrix(const NiPoint3& turn)
{
    const float angle = turn.Length();
    // A zero turn has no axis, and dividing by its length would give NaN.
    return angle > 0 ? NiMatrix3::Rotation(angle, turn / angle) : NiMatrix3::Identity();
}

NiPoint3 Turn::FromMatrix(const NiMatrix3& rotation)
{
    float angle;
    NiPoint3 axis;
    rotation.ExtractAngleAndAxis(angle, axis);
    return axis * angle;
}

// The order is `to` x `from` because the matrix builders rotate by minus the angle: from +y to +x
// the axis is +z.
NiPoint3 Turn::AxisBetween(const NiPoint3& from, const NiPoint3& to) { return to.Cross(from).Unitized(); }

NiPoint3 Turn::Between(const NiPoint3& from, const NiPoint3& to, const NiPoint3& up)
{
    const NiPoint3 axis = AxisBetween(from, to);
    return (axis == NiPoint3::ZERO ? up : axis) * from.AngleTo(to);
}

NiQuaternion Turn::MakeRotationBetweenDirections(const NiPoint3& fromForward, const NiPoint3& fromUp,
                                                 const NiPoint3& toForward, const NiPoint3& toUp)
{
    // Where the axis is ambiguous, use the other vector, which then stays unchanged.
    const auto turn = [](const NiPoint3& from, const NiPoint3& to, const NiPoint3& otherwise) {
        const NiPoint3 axis = AxisBetween(from, to);
        // AxisBetween follows the sign of the matrix builders, so the quaternion needs the angle
        // negated.
        return NiQuaternion::FromAngleAxis(-from.AngleTo(to), axis == NiPoint3::ZERO ? otherwise : axis);
    };
    const NiQuaternion first = turn(fromForward, toForward, fromUp);
    // The up vector is compared as the first rotation left it. The right-hand factor of the
    // product acts first.
    return turn(first.ToMatrix() * fromUp, toUp, toForward) * first;
}

NiPoint3 Turn::Between(const NiPoint3& fromForward, const NiPoint3& fromUp, const NiPoint3& toForward,
                       const NiPoint3& toUp)
{
    return FromMatrix(MakeRotationBetweenDirections(fromForward, fromUp, toForward, toUp).ToMatrix());
}
