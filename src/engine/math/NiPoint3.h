#pragma once

#include "engine/objects/NiRTTI.h"

#include <cmath>

// A 3D vector: three floats and nothing else, so it can be passed as float[3].
struct NiPoint3 {
    static constexpr NiRTTI ms_RTTI{"NiPoint3", nullptr};

    float x = 0, y = 0, z = 0;

    // A vector no longer than this has no direction.
    static constexpr float MIN_LENGTH = 1e-6f;

    constexpr NiPoint3() = default;
    constexpr NiPoint3(float x_, float y_, float z_) : x(x_), y(y_), z(z_) {}

    constexpr float operator[](int i) const { return i == 0 ? x : i == 1 ? y : z; }
    constexpr float& operator[](int i) { return i == 0 ? x : i == 1 ? y : z; }

    constexpr NiPoint3& operator+=(const NiPoint3& o)
    {
        x += o.x, y += o.y, z += o.z;
        return *this;
    }
    constexpr NiPoint3& operator-=(const NiPoint3& o)
    {
        x -= o.x, y -= o.y, z -= o.z;
        return *this;
    }
    constexpr NiPoint3& operator*=(float f)
    {
        x *= f, y *= f, z *= f;
        return *this;
    }

    friend constexpr NiPoint3 operator+(const NiPoint3& a, const NiPoint3& b)
    {
        return {a.x + b.x, a.y + b.y, a.z + b.z};
    }
    friend constexpr NiPoint3 operator-(const NiPoint3& a, const NiPoint3& b)
    {
        return {a.x - b.x, a.y - b.y, a.z - b.z};
    }
    friend constexpr NiPoint3 operator-(const NiPoint3& a) { return {-a.x, -a.y, -a.z}; }
    friend constexpr NiPoint3 operator*(const NiPoint3& a, float f) { return {a.x * f, a.y * f, a.z * f}; }
    friend constexpr NiPoint3 operator*(float f, const NiPoint3& a) { return a * f; }
    friend constexpr NiPoint3 operator/(const NiPoint3& a, float f) { return {a.x / f, a.y / f, a.z / f}; }
    friend constexpr bool operator==(const NiPoint3&, const NiPoint3&) = default;

    constexpr float Dot(const NiPoint3& o) const { return x * o.x + y * o.y + z * o.z; }
    constexpr NiPoint3 Cross(const NiPoint3& o) const
    {
        return {y * o.z - z * o.y, z * o.x - x * o.z, x * o.y - y * o.x};
    }
    constexpr float SqrLength() const { return Dot(*this); }
    float Length() const { return std::sqrt(SqrLength()); }
    bool IsFinite() const { return std::isfinite(x) && std::isfinite(y) && std::isfinite(z); }

    // Normalises the vector and returns its former length. One without a direction becomes zero.
    float Unitize()
    {
        const float length = Length();
        if (!(length > MIN_LENGTH)) {
            *this = {};
            return 0;
        }
        *this *= 1 / length;
        return length;
    }
    NiPoint3 Unitized() const
    {
        NiPoint3 unit = *this;
        unit.Unitize();
        return unit;
    }

    // A perpendicular unit vector: the cross product with the axis along which this one is shortest. On a tie, x or y
    // wins over z.
    NiPoint3 Perpendicular() const;
    // 0 to pi; also exact for vectors that are nearly parallel, where an arc cosine is not.
    float AngleTo(const NiPoint3& o) const { return std::atan2(Cross(o).Length(), Dot(o)); }

    static const NiPoint3 ZERO, UNIT_X, UNIT_Y, UNIT_Z;
};

inline constexpr NiPoint3 NiPoint3::ZERO{0, 0, 0};
inline constexpr NiPoint3 NiPoint3::UNIT_X{1, 0, 0};
inline constexpr NiPoint3 NiPoint3::UNIT_Y{0, 1, 0};
inline constexpr NiPoint3 NiPoint3::UNIT_Z{0, 0, 1};

inline NiPoint3 NiPoint3::Perpendicular() const
{
    const bool isXLeast = std::abs(x) < std::abs(y);
    const bool isZLeast = std::abs(z) < (isXLeast ? std::abs(x) : std::abs(y));
    return Cross(isZLeast ? UNIT_Z : isXLeast ? UNIT_X : UNIT_Y).Unitized();
}
