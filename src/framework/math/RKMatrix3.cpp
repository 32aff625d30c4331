/*
 * Applies a matrix to lists of vertices and normals, and takes it apart into Euler angles with one
 * routine for all six axis orders.
 */
#include "framework/math/RKMatrix3.h"

#include <algorithm>
#include <numbers>

void RKMatrix3::TransformVertices(const NiPoint3& t, std::span<const NiPoint3> in, std::span<NiPoint3> out) const
{
    // Each result is computed before it is stored, so `in` and `out` may be the same list.
    for (std::size_t i = 0; i < std::min(in.size(), out.size()); ++i)
        out[i] = *this * in[i] + t;
}

void RKMatrix3::TransformNormals(std::span<const NiPoint3> in, std::span<NiPoint3> out) const
{
    for (std::size_t i = 0; i < std::min(in.size(), out.size()); ++i)
        out[i] = TransposeTimes(in[i]);
}

bool RKMatrix3::ToEulerAngles(AxisOrder order, float& first, float& middle, float& third) const
{
    constexpr float quarterTurn = std::numbers::pi_v<float> / 2;
    const auto [i, j, k] = order;
    const float side = (i + 1) % 3 == j ? 1.0f : -1.0f; // XYZ, YZX and ZXY turn one way, the others the other
    const float sine = -side * m[i][k];
    // False also when rounding pushes the sine past 1, where asin would give NaN.
    if (std::abs(sine) < 1) {
        middle = std::asin(sine);
        first = std::atan2(side * m[j][k], m[k][k]);
        third = std::atan2(side * m[i][j], m[i][i]);
        return true;
    }
    middle = std::copysign(quarterTurn, sine);
    // In gimbal lock the first and third rotations turn about the same line, so the first angle
    // takes the whole turn.
    first = std::atan2(-side * m[k][j], m[j][j]);
    third = 0;
    return false;
}
