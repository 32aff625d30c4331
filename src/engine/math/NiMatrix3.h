#pragma once

#include "engine/math/NiPoint3.h"
#include "engine/objects/NiRTTI.h"

// A 3 x 3 matrix: nine floats row by row, applied to column vectors.
//
// The rotation builders are the transposes of the usual ones: `MakeZRotation(a) * v` rotates v by -a. Quaternions
// (NiQuaternion) rotate by +a. Callers rely on both signs, so never flip one at a single call site.
struct NiMatrix3 {
    static constexpr NiRTTI ms_RTTI{"NiMatrix3", nullptr};

    float m[3][3] = {};

    // A matrix whose determinant is no larger than this has no inverse.
    static constexpr float MIN_DETERMINANT = 1e-6f;

    constexpr NiMatrix3() = default;
    constexpr NiMatrix3(const NiPoint3& column0, const NiPoint3& column1, const NiPoint3& column2)
    {
        SetCol(0, column0), SetCol(1, column1), SetCol(2, column2);
    }
    static constexpr NiMatrix3 Diagonal(float a, float b, float c) { return {{a, 0, 0}, {0, b, 0}, {0, 0, c}}; }
    static constexpr NiMatrix3 Identity() { return Diagonal(1, 1, 1); }

    static NiMatrix3 XRotation(float angle);
    static NiMatrix3 YRotation(float angle);
    static NiMatrix3 ZRotation(float angle);
    static NiMatrix3 Rotation(float angle, const NiPoint3& axis); // the axis is used as it is, so give a unit one

    constexpr NiPoint3 GetRow(int r) const { return {m[r][0], m[r][1], m[r][2]}; }
    constexpr NiPoint3 GetCol(int c) const { return {m[0][c], m[1][c], m[2][c]}; }
    constexpr void SetRow(int r, const NiPoint3& v) { m[r][0] = v.x, m[r][1] = v.y, m[r][2] = v.z; }
    constexpr void SetCol(int c, const NiPoint3& v) { m[0][c] = v.x, m[1][c] = v.y, m[2][c] = v.z; }

    friend constexpr NiPoint3 operator*(const NiMatrix3& a, const NiPoint3& v)
    {
        return {a.GetRow(0).Dot(v), a.GetRow(1).Dot(v), a.GetRow(2).Dot(v)};
    }
    friend constexpr NiMatrix3 operator*(const NiMatrix3& a, const NiMatrix3& b)
    {
        return {a * b.GetCol(0), a * b.GetCol(1), a * b.GetCol(2)};
    }
    friend constexpr bool operator==(const NiMatrix3&, const NiMatrix3&) = default;

    constexpr NiMatrix3 Transpose() const { return {GetRow(0), GetRow(1), GetRow(2)}; }
    // transpose(this) * v: the inverse rotation, without building it
    constexpr NiPoint3 TransposeTimes(const NiPoint3& v) const
    {
        return {GetCol(0).Dot(v), GetCol(1).Dot(v), GetCol(2).Dot(v)};
    }

    float Determinant() const;
    bool IsFinite() const;
    NiMatrix3 Inverse() const; // zero for a singular matrix

    // Gram-Schmidt over the columns. False when one of them is shorter than 1e-5; those before it stay changed.
    bool Reorthogonalize();

    // Angle in radians, 0 to pi, and the unit axis with which `Rotation` gives this matrix back.
    void ExtractAngleAndAxis(float& angle, NiPoint3& axis) const;

    // Eigenvalues, unsorted, and unit eigenvectors of a symmetric matrix; the vectors form a right-handed basis.
    void EigenSolveSymmetric(float (&values)[3], NiPoint3 (&vectors)[3]) const;
};
