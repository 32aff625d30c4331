#pragma once

#include "engine/objects/NiRTTI.h"

#include <cmath>

// A point or size on the screen or in a texture.
struct NiPoint2 {
    static constexpr NiRTTI ms_RTTI{"NiPoint2", nullptr};

    float x = 0, y = 0;

    friend constexpr NiPoint2 operator+(NiPoint2 a, NiPoint2 b) { return {a.x + b.x, a.y + b.y}; }
    friend constexpr NiPoint2 operator-(NiPoint2 a, NiPoint2 b) { return {a.x - b.x, a.y - b.y}; }
    friend constexpr NiPoint2 operator*(NiPoint2 a, float f) { return {a.x * f, a.y * f}; }
    friend constexpr bool operator==(NiPoint2, NiPoint2) = default;

    constexpr float Dot(NiPoint2 o) const { return x * o.x + y * o.y; }
    constexpr bool IsFinite() const { return std::isfinite(x) && std::isfinite(y); }
    float SqrLength() const { return Dot(*this); }
    float Length() const { return std::sqrt(SqrLength()); }

    // Normalises the vector and returns its former length. One without a direction becomes zero.
    float Unitize()
    {
        constexpr float least = 1e-6f;
        const float length = Length();
        *this = length > least ? *this * (1 / length) : NiPoint2();
        return length > least ? length : 0;
    }

    static const NiPoint2 ZERO, UNIT_X, UNIT_Y;
};

inline constexpr NiPoint2 NiPoint2::ZERO{0, 0};
inline constexpr NiPoint2 NiPoint2::UNIT_X{1, 0};
inline constexpr NiPoint2 NiPoint2::UNIT_Y{0, 1};
