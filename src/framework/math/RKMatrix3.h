#pragma once

#include "engine/math/NiMatrix3.h"
#include "framework/math/RKPoint3.h"
#include "framework/objects/ClassTable.h"

#include <cstdint>
#include <span>

// The matrix that passes between program and scripts: the engine's, applied to column vectors, and the operations by
// the names that scripts know. Mind the sense of the rotations (NiMatrix3.h).
struct RKMatrix3 : NiMatrix3 {
    static constexpr ClassRecord ms_RTTI{{"RKMatrix3", &NiMatrix3::ms_RTTI}};

    using NiMatrix3::NiMatrix3;
    constexpr RKMatrix3() = default;
    constexpr RKMatrix3(const NiMatrix3& matrix) : NiMatrix3(matrix) {}

    void Set(const NiMatrix3& other) { *this = other; }
    void MakeZero() { *this = {}; }
    void MakeIdentity() { *this = Identity(); }
    void MakeDiagonal(float d0, float d1, float d2) { *this = Diagonal(d0, d1, d2); }
    void MakeXRotation(float angle) { *this = XRotation(angle); }
    void MakeYRotation(float angle) { *this = YRotation(angle); }
    void MakeZRotation(float angle) { *this = ZRotation(angle); }
    void MakeRotation(float angle, const NiPoint3& unitAxis) { *this = Rotation(angle, unitAxis); }

    float GetEntry(std::int32_t row, std::int32_t column) const { return m[row][column]; }
    void SetEntry(std::int32_t row, std::int32_t column, float value) { m[row][column] = value; }

    RKMatrix3 MultMatrix(const NiMatrix3& other) const { return *this * other; }
    RKMatrix3 MultMatrixLeft(const NiMatrix3& other) const { return other * *this; }
    RKMatrix3 TransposeTimes(const NiMatrix3& other) const { return Transpose() * other; }
    NiPoint3 TransposeTimes(const NiPoint3& vector) const { return NiMatrix3::TransposeTimes(vector); }
    RKMatrix3 Congruence(const NiMatrix3& other) const { return other * *this * other.Transpose(); }

    // Vertices become M * v + t, normals transpose(M) * n. Both lists are as long as the shorter one.
    void TransformVertices(const NiPoint3& t, std::span<const NiPoint3> in, std::span<NiPoint3> out) const;
    void TransformNormals(std::span<const NiPoint3> in, std::span<NiPoint3> out) const;

    // Euler angles in radians about the axes in the order of the name: the matrix is the product of the three rotations
    // in that order. False in gimbal lock, where many triples give the same matrix; the one whose third angle is 0 is
    // returned.
    bool ToEulerAnglesXYZ(float& x, float& y, float& z) const { return ToEulerAngles({0, 1, 2}, x, y, z); }
    bool ToEulerAnglesXZY(float& x, float& z, float& y) const { return ToEulerAngles({0, 2, 1}, x, z, y); }
    bool ToEulerAnglesYXZ(float& y, float& x, float& z) const { return ToEulerAngles({1, 0, 2}, y, x, z); }
    bool ToEulerAnglesYZX(float& y, float& z, float& x) const { return ToEulerAngles({1, 2, 0}, y, z, x); }
    bool ToEulerAnglesZXY(float& z, float& x, float& y) const { return ToEulerAngles({2, 0, 1}, z, x, y); }
    bool ToEulerAnglesZYX(float& z, float& y, float& x) const { return ToEulerAngles({2, 1, 0}, z, y, x); }
    void FromEulerAnglesXYZ(float x, float y, float z) { *this = XRotation(x) * YRotation(y) * ZRotation(z); }
    void FromEulerAnglesXZY(float x, float z, float y) { *this = XRotation(x) * ZRotation(z) * YRotation(y); }
    void FromEulerAnglesYXZ(float y, float x, float z) { *this = YRotation(y) * XRotation(x) * ZRotation(z); }
    void FromEulerAnglesYZX(float y, float z, float x) { *this = YRotation(y) * ZRotation(z) * XRotation(x); }
    void FromEulerAnglesZXY(float z, float x, float y) { *this = ZRotation(z) * XRotation(x) * YRotation(y); }
    void FromEulerAnglesZYX(float z, float y, float x) { *this = ZRotation(z) * YRotation(y) * XRotation(x); }

private:
    struct AxisOrder {
        int first, middle, third;
    };
    bool ToEulerAngles(AxisOrder order, float& first, float& middle, float& third) const;
};
