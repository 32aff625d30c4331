/*
 * Converts rotations between angle and axis, matrix and quaternion, and blends two quaternions.
 * Nothing here normalises its input, so the axis and the quaternions must have unit length and the
 * matrix must be a pure rotation.
 */
#include "engine/math/NiQuaternion.h"

#include <algorithm>

NiQuaternion NiQuaternion::FromAngleAxis(float angle, const NiPoint3& axis)
{
    const float s = std::sin(angle * 0.5f);
    return {std::cos(angle * 0.5f), s * axis.x, s * axis.y, s * axis.z};
}

NiQuaternion NiQuaternion::FromMatrix(const NiMatrix3& r)
{
    const auto& m = r.m;
    const float trace = m[0][0] + m[1][1] + m[2][2];
    if (trace > 0) {
        // For a unit quaternion the trace is 4w² - 1, so root is 2w. The identity has trace 3,
        // which gives root 2 and w = 1.
        const float root = std::sqrt(trace + 1), f = 0.5f / root;
        return {0.5f * root, (m[2][1] - m[1][2]) * f, (m[0][2] - m[2][0]) * f, (m[1][0] - m[0][1]) * f};
    }
    // The largest diagonal entry keeps the divisor away from zero.
    const int i = m[1][1] > m[0][0] ? (m[2][2] > m[1][1] ? 2 : 1) : (m[2][2] > m[0][0] ? 2 : 0);
    const int j = (i + 1) % 3, k = (j + 1) % 3;
    const float root = std::sqrt(std::max(0.0f, m[i][i] - m[j][j] - m[k][k] + 1)), f = root > 0 ? 0.5f / root : 0;
    NiPoint3 v;
    v[i] = 0.5f * root, v[j] = (m[j][i] + m[i][j]) * f, v[k] = (m[k][i] + m[i][k]) * f;
    return {(m[k][j] - m[j][k]) * f, v.x, v.y, v.z};
}

NiMatrix3 NiQuaternion::ToMatrix() const
{
    NiMatrix3 r;
    r.SetRow(0, {1 - 2 * (y * y + z * z), 2 * (x * y - w * z), 2 * (x * z + w * y)});
    r.SetRow(1, {2 * (x * y + w * z), 1 - 2 * (x * x + z * z), 2 * (y * z - w * x)});
    r.SetRow(2, {2 * (x * z - w * y), 2 * (y * z + w * x), 1 - 2 * (x * x + y * y)});
    return r;
}

NiQuaternion NiQuaternion::Slerp(float t, const NiQuaternion& a, const NiQuaternion& b)
{
    const float dot = a.Dot(b), side = dot < 0 ? -1.0f : 1.0f;
    // Rounding can lift the dot product above 1, where the arc cosine is NaN.
    const float angle = std::acos(std::min(1.0f, std::abs(dot)));
    const float s = std::sin(angle);
    float fa = 1 - t, fb = t;
    // Nearly equal rotations would divide by almost zero, so they keep the linear weights.
    if (s > 1e-4f)
        fa = std::sin((1 - t) * angle) / s, fb = std::sin(t * angle) / s;
    // q and -q are the same rotation, so flipping b's weight takes the shorter way round.
    fb *= side;
    return {fa * a.w + fb * b.w, fa * a.x + fb * b.x, fa * a.y + fb * b.y, fa * a.z + fb * b.z};
}
