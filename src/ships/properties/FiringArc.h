#pragma once

#include "framework/math/RKPoint3.h"
#include "ships/properties/PropertyRow.h"

#include <cmath>
#include <numbers>

// In radians. Nothing keeps `min` below `max` until the ship builder sorts them.
struct AngleRange {
    float min = 0, max = 0;

    bool Contains(float angle) const { return angle >= min && angle <= max; }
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

    // The test of tubes, pulse weapons and projectors, on a direction's components along forward, right and up. Only
    // phaser banks can fire backwards; they have a test of their own.
    static bool IsWithin(float ahead, float aside, float above, const AngleRange& width, const AngleRange& height)
    {
        return ahead > 0 && width.Contains(std::atan2(aside, ahead)) && height.Contains(std::atan2(above, ahead));
    }
    bool Contains(const NiPoint3& direction) const
    {
        return IsWithin(direction.Dot(forward), direction.Dot(GetOrientationRight()), direction.Dot(up), arcWidthAngles,
                        arcHeightAngles);
    }

    NiPoint3 GetDirection(float widthAngle, float heightAngle) const
    {
        const NiPoint3 level = GetOrientationRight() * std::sin(widthAngle) + forward * std::cos(widthAngle);
        return (level.Unitized() * std::cos(heightAngle) + up * std::sin(heightAngle)).Unitized();
    }
    // Each angle is the minimum plus half the maximum, which is not the middle of the arc.
    NiPoint3 GetRoughDirection() const
    {
        return GetDirection(arcWidthAngles.min + arcWidthAngles.max / 2, arcHeightAngles.min + arcHeightAngles.max / 2);
    }

    using Rows = PropertyRows<PropertyRow<"ArcWidthAngles", &FiringArc::arcWidthAngles>,
                              PropertyRow<"ArcHeightAngles", &FiringArc::arcHeightAngles>>;
};
