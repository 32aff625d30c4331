/*
 * Defines colours with and without alpha as plain float structs whose operators work on each
 * component and can run at compile time. Results are not clamped, so sums and products may leave
 * the range from 0 to 1.
 */
#pragma once

#include "engine/objects/NiRTTI.h"

// Colours are floats from 0 to 1, without gamma conversion, alpha not premultiplied.
struct NiColor {
    static constexpr NiRTTI ms_RTTI{"NiColor", nullptr};

    float r = 0, g = 0, b = 0;

    friend constexpr NiColor operator+(const NiColor& a, const NiColor& b) { return {a.r + b.r, a.g + b.g, a.b + b.b}; }
    friend constexpr NiColor operator*(const NiColor& a, const NiColor& b) { return {a.r * b.r, a.g * b.g, a.b * b.b}; }
    friend constexpr NiColor operator*(const NiColor& a, float f) { return {a.r * f, a.g * f, a.b * f}; }
    friend constexpr bool operator==(const NiColor&, const NiColor&) = default;

    // Only declared here, because the struct is still incomplete inside its own body; the
    // constexpr definitions follow below.
    static const NiColor WHITE, BLACK;
};

struct NiColorA {
    static constexpr NiRTTI ms_RTTI{"NiColorA", nullptr};

    float r = 0, g = 0, b = 0, a = 1;

    // Scales alpha along with the colour.
    friend constexpr NiColorA operator*(const NiColorA& c, float f) { return {c.r * f, c.g * f, c.b * f, c.a * f}; }
    friend constexpr bool operator==(const NiColorA&, const NiColorA&) = default;

    // Drops alpha without multiplying it into the colour.
    constexpr NiColor Opaque() const { return {r, g, b}; }

    static const NiColorA WHITE, BLACK;
};

inline constexpr NiColor NiColor::WHITE{1, 1, 1};
inline constexpr NiColor NiColor::BLACK{0, 0, 0};
inline constexpr NiColorA NiColorA::WHITE{1, 1, 1, 1};
inline constexpr NiColorA NiColorA::BLACK{0, 0, 0, 1};
