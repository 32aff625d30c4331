#pragma once

#include "engine/math/NiPoint3.h"
#include "framework/objects/ClassTable.h"

#include <cstdint>

struct NiMatrix3;

// The vector that passes between program and scripts: the engine's three floats, and the operations by the names that
// scripts know. A model looks along +y, with +z up and +x to its right.
struct RKPoint3 : NiPoint3 {
    static constexpr ClassRecord ms_RTTI{{"RKPoint3", &NiPoint3::ms_RTTI}};

    using NiPoint3::NiPoint3;
    constexpr RKPoint3() = default;
    constexpr RKPoint3(const NiPoint3& point) : NiPoint3(point) {}

    float GetX() const { return x; }
    float GetY() const { return y; }
    float GetZ() const { return z; }
    void SetX(float value) { x = value; }
    void SetY(float value) { y = value; }
    void SetZ(float value) { z = value; }
    void SetXYZ(float x_, float y_, float z_) { *this = {x_, y_, z_}; }
    void Set(const NiPoint3& other) { *this = other; }

    void Add(const NiPoint3& other) { *this += other; }
    void Subtract(const NiPoint3& other) { *this -= other; }
    void Scale(float factor) { *this *= factor; }
    RKPoint3 Cross(const NiPoint3& other) const { return NiPoint3::Cross(other); }
    RKPoint3 UnitCross(const NiPoint3& other) const { return NiPoint3::Cross(other).Unitized(); } // parallels: zero
    float VectorLength() const { return Length(); }
    void UnitizeVector() { Unitize(); }

    // The components of this vector along a direction, which need not have length 1, and perpendicular to it.
    RKPoint3 GetAlignedComponent(const NiPoint3& direction) const;
    RKPoint3 GetPerpendicularComponent(const NiPoint3& direction) const;

    void MultMatrix(const NiMatrix3& matrix);     // as a row: transpose(matrix) * this
    void MultMatrixLeft(const NiMatrix3& matrix); // as a column: matrix * this

    // Three draws, each from -1 to 1, made a unit vector: corners of the cube come up more often than its faces.
    static RKPoint3 GetRandomUnitVector();

    static constexpr RKPoint3 GetModelForward() { return {0, 1, 0}; }
    static constexpr RKPoint3 GetModelBackward() { return {0, -1, 0}; }
    static constexpr RKPoint3 GetModelUp() { return {0, 0, 1}; }
    static constexpr RKPoint3 GetModelDown() { return {0, 0, -1}; }
    static constexpr RKPoint3 GetModelRight() { return {1, 0, 0}; }
    static constexpr RKPoint3 GetModelLeft() { return {-1, 0, 0}; }
};
