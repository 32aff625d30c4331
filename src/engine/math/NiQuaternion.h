#pragma once

#include "engine/math/NiMatrix3.h"

// A rotation as (w, x, y, z). Unlike the matrix builders, a quaternion rotates by +angle, and so does its matrix.
struct NiQuaternion {
    float w = 1, x = 0, y = 0, z = 0;

    static NiQuaternion FromAngleAxis(float angle, const NiPoint3& axis);
    static NiQuaternion FromMatrix(const NiMatrix3& rotation);
    NiMatrix3 ToMatrix() const;

    friend constexpr NiQuaternion operator*(const NiQuaternion& a, const NiQuaternion& b)
    {
        return {a.w * b.w - a.x * b.x - a.y * b.y - a.z * b.z, a.w * b.x + a.x * b.w + a.y * b.z - a.z * b.y,
                a.w * b.y - a.x * b.z + a.y * b.w + a.z * b.x, a.w * b.z + a.x * b.y - a.y * b.x + a.z * b.w};
    }
    friend constexpr bool operator==(const NiQuaternion&, const NiQuaternion&) = default;

    constexpr float Dot(const NiQuaternion& o) const { return w * o.w + x * o.x + y * o.y + z * o.z; }

    // From a (t = 0) to b (t = 1) along the shorter arc.
    static NiQuaternion Slerp(float t, const NiQuaternion& a, const NiQuaternion& b);
};
