/*
 * Adds accessors and conversions to the engine's colour but no data of its own, so the two types
 * can be assigned to each other. Components are stored as given, without clamping.
 */
#pragma once

#include "engine/math/NiColor.h"
#include "framework/objects/ClassTable.h"

// The colour that passes between program and scripts: the engine's, but transparent black until it is set.
struct RKColorA : NiColorA {
    static constexpr ClassRecord ms_RTTI{{"RKColorA", &NiColorA::ms_RTTI}};

    constexpr RKColorA() : RKColorA(0, 0, 0, 0) {}
    // Three components make an opaque colour, whereas the default constructor sets alpha to 0.
    constexpr RKColorA(float r_, float g_, float b_, float a_ = 1) : NiColorA{r_, g_, b_, a_} {}
    // Deliberately not explicit: Copy assigns an NiColorA through it.
    constexpr RKColorA(const NiColorA& colour) : NiColorA(colour) {}

    float GetR() const { return r; }
    float GetG() const { return g; }
    float GetB() const { return b; }
    float GetA() const { return a; }
    void SetR(float value) { r = value; }
    void SetG(float value) { g = value; }
    void SetB(float value) { b = value; }
    void SetA(float value) { a = value; }
    void SetRGBA(float r_, float g_, float b_, float a_) { *this = {r_, g_, b_, a_}; }
    void Copy(const NiColorA& colour) { *this = colour; }
    // Alpha stays: (0.8, 0.4, 0.2, 0.5) times 0.5 gives (0.4, 0.2, 0.1, 0.5).
    void ScaleRGB(float factor) { r *= factor, g *= factor, b *= factor; }
};
