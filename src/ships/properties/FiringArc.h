#pragma once

#include "framework/math/RKPoint3.h"
#include "ships/properties/PropertyRow.h"

#include <numbers>

// In radians. Nothing keeps `min` below `max` until the ship builder sorts them.
struct AngleRange {
    float min = 0, max = 0;
};

// The directions in which a phaser bank, pulse weapon or tractor beam projector can fire: its forward vector, swung
// sideways by a width angle and raised toward its up vector by a height angle. The vectors are in the ship's model
// space; the ship builder normalises them.
struct FiringArc {
    AngleRange arcWidthAngles{-0.625f * std::numbers::pi_v<float>, 0.625f * std::numbers::pi_v<float>};
    AngleRange arcHeightAngles{-0.03125f * std::numbers::pi_v<float>, 0.75f * std::numbers::pi_v<float>};
    RKPoint3 forward = RKPoint3::GetModelForward();
    RKPoint3 up = RKPoint3::GetModelUp();

    void SetOrientation(const RKPoint3& forward_, const RKPoint3& up_)
    {
        forward = forward_;
        up = up_;
    }
    RKPoint3 GetOrientationRight() const { return forward.Cross(up); } // not normalised

    using Rows = PropertyRows<PropertyRow<"ArcWidthAngles", &FiringArc::arcWidthAngles>,
                              PropertyRow<"ArcHeightAngles", &FiringArc::arcHeightAngles>>;
};
