/*
 * Holds the larger 3 x 3 matrix operations: rotations, inverse, orthogonalization and the split
 * into angle and axis or into eigenvectors. Rotation alone sets the direction of turning, and
 * ExtractAngleAndAxis reads the same signs back, so the two must change together. Failure shows
 * differently in each: Inverse returns a zero matrix, Reorthogonalize returns false, and
 * EigenSolveSymmetric gives the values it has reached.
 */
#include "engine/math/NiMatrix3.h"

#include <algorithm>

NiMatrix3 NiMatrix3::XRotation(float angle) { return Rotation(angle, NiPoint3::UNIT_X); }
NiMatrix3 NiMatrix3::YRotation(float angle) { return Rotation(angle, NiPoint3::UNIT_Y); }
NiMatrix3 NiMatrix3::ZRotation(float angle) { return Rotation(angle, NiPoint3::UNIT_Z); }

// Rodrigues' formula with the sine terms negated. A quarter turn about z has the first row (0, 1,
// 0), so it takes the y axis to the x axis.
NiMatrix3 NiMatrix3::Rotation(float angle, const NiPoint3& a)
{
    const float c = std::cos(angle), s = std::sin(angle), t = 1 - c;
    const float xy = a.x * a.y * t, xz = a.x * a.z * t, yz = a.y * a.z * t;
    NiMatrix3 r;
    r.SetRow(0, {c + a.x * a.x * t, xy + a.z * s, xz - a.y * s});
    r.SetRow(1, {xy - a.z * s, c + a.y * a.y * t, yz + a.x * s});
    r.SetRow(2, {xz + a.y * s, yz - a.x * s, c + a.z * a.z * t});
    return r;
}

float NiMatrix3::Determinant() const { return GetRow(0).Dot(GetRow(1).Cross(GetRow(2))); }

bool NiMatrix3::IsFinite() const
{
    return std::ranges::all_of(m, [](const auto& row) { return NiPoint3(row[0], row[1], row[2]).IsFinite(); });
}

NiMatrix3 NiMatrix3::Inverse() const
{
    const float determinant = Determinant();
    // Written as a negated comparison so that a NaN determinant is caught too.
    if (!(std::abs(determinant) > MIN_DETERMINANT))
        return {};
    const float f = 1 / determinant;
    // The cross products of the rows become the columns of the inverse, as the constructor takes
    // columns.
    return {GetRow(1).Cross(GetRow(2)) * f, GetRow(2).Cross(GetRow(0)) * f, GetRow(0).Cross(GetRow(1)) * f};
}

bool NiMatrix3::Reorthogonalize()
{
    constexpr float shortest = 0.00001f;
    for (int c = 0; c < 3; ++c) {
        NiPoint3 column = GetCol(c);
        // Removes the parts along the finished columns, which already have unit length, so a plain
        // dot product gives each part.
        for (int before = 0; before < c; ++before)
            column -= GetCol(before) * GetCol(before).Dot(column);
        const float length = column.Length();
        if (!(length >= shortest))
            return false;
        SetCol(c, column / length);
    }
    return true;
}

void NiMatrix3::ExtractAngleAndAxis(float& angle, NiPoint3& axis) const
{
    const float k = (m[0][0] + m[1][1] + m[2][2] - 1) * 0.5f;
    // Rounding can push the cosine slightly past 1, where acos would give NaN.
    angle = std::acos(std::clamp(k, -1.0f, 1.0f));
    // In these differences the symmetric terms cancel, which leaves the axis times twice the sine.
    // That vanishes at no turn and at half a turn, which are handled below.
    axis = {m[1][2] - m[2][1], m[2][0] - m[0][2], m[0][1] - m[1][0]};
    if (axis.Unitize() > 0)
        return;
    if (angle <= 1) {
        axis = NiPoint3::UNIT_X;
        return;
    }
    // Half a turn: the diagonal gives the sizes, and the signs are those that leave the axis where it is.
    const auto size = [this](int i) { return std::sqrt(std::max(0.0f, (m[i][i] + 1) * 0.5f)); };
    // At half a turn a diagonal entry is 2 * x * x - 1, so an entry of 1 gives size 1 and -1 gives
    // 0.
    const float x = size(0), y = size(1), z = size(2);
    // Four sign patterns are enough, because an axis and its opposite describe the same half turn.
    // If none passes the test, the last one stays.
    for (const NiPoint3& candidate : {NiPoint3(x, y, z), NiPoint3(x, -y, z), NiPoint3(x, -y, -z), NiPoint3(x, y, -z)}) {
        axis = candidate;
        if ((*this * axis - axis).SqrLength() < 1e-6f)
            return;
    }
}

// Householder reduction to three diagonals, then QL steps with implicit shifts.
void NiMatrix3::EigenSolveSymmetric(float (&d)[3], NiPoint3 (&vectors)[3]) const
{
    NiMatrix3 q = Identity();
    // Reads only the diagonal and the upper half of the matrix. d holds the diagonal, e the
    // entries beside it.
    float e[3] = {m[0][1], m[1][2], 0};
    d[0] = m[0][0], d[1] = m[1][1], d[2] = m[2][2];
    if (std::abs(m[0][2]) >= 1e-8f) {
        // A reflection of the last two axes merges the two entries into one: 3 and 4 become length
        // 5, with b 0.6 and g 0.8.
        const float length = std::hypot(m[0][1], m[0][2]);
        const float b = m[0][1] / length, g = m[0][2] / length;
        const float t = 2 * b * m[1][2] + g * (m[2][2] - m[1][1]);
        d[1] = m[1][1] + g * t, d[2] = m[2][2] - g * t;
        e[0] = length, e[1] = m[1][2] - b * t;
        q.SetRow(1, {0, b, g}), q.SetRow(2, {0, g, -b});
    }

    const auto solve = [&](int i0) {
        for (int iteration = 0; iteration < 32; ++iteration) {
            int i1 = i0;
            while (i1 < 2) {
                const float sum = std::abs(d[i1]) + std::abs(d[i1 + 1]);
                // True once the entry is too small to change the sum in float precision, so it
                // counts as zero.
                if (std::abs(e[i1]) + sum == sum)
                    break;
                ++i1;
            }
            if (i1 == i0)
                return true;
            // e[i0] is not 0 here, or the search above would have stopped at i0. The sign chosen
            // in the next steps avoids cancellation in the divisor.
            float g = (d[i0 + 1] - d[i0]) / (2 * e[i0]);
            float r = std::sqrt(g * g + 1);
            g = d[i1] - d[i0] + e[i0] / (g >= 0 ? g + r : g - r);
            float sine = 1, cosine = 1, p = 0;
            for (int i2 = i1 - 1; i2 >= i0; --i2) {
                float f = sine * e[i2];
                const float b = cosine * e[i2];
                // Divides by the larger of the two, so the ratio stays within 1 and its square
                // cannot overflow.
                if (std::abs(g) > std::abs(f)) {
                    const float ratio = f / g;
                    r = std::sqrt(ratio * ratio + 1);
                    e[i2 + 1] = g * r, cosine = 1 / r, sine = ratio * cosine;
                } else if (f != 0) {
                    const float ratio = g / f;
                    r = std::sqrt(ratio * ratio + 1);
                    e[i2 + 1] = f * r, sine = 1 / r, cosine = ratio * sine;
                } else {
                    e[i2 + 1] = 0, sine = 0, cosine = 1;
                }
                g = d[i2 + 1] - p;
                r = (d[i2] - g) * sine + 2 * b * cosine;
                p = sine * r;
                d[i2 + 1] = g + p;
                g = cosine * r - b;
                // Applies the same rotation to the columns of q, which end up as the eigenvectors.
                for (auto& row : q.m) {
                    f = row[i2 + 1];
                    row[i2 + 1] = sine * row[i2] + cosine * f;
                    row[i2] = cosine * row[i2] - sine * f;
                }
            }
            d[i0] -= p, e[i0] = g, e[i1] = 0;
        }
        return false;
    };
    for (int i = 0; i < 3 && solve(i); ++i) {
    }

    for (int i = 0; i < 3; ++i)
        vectors[i] = q.GetCol(i);
    // The reflection can leave a left-handed basis. A negated eigenvector is still one, so
    // flipping the last restores the handedness.
    if (vectors[0].Dot(vectors[1].Cross(vectors[2])) < 0)
        vectors[2] = -vectors[2];
}
