#pragma once

#include "engine/math/NiPoint3.h"

// A volume in which distances count more or less than they are, as those in a nebula do for sensors.
class VolumeShape {
public:
    explicit VolumeShape(float factor_) : factor(factor_) {}
    virtual ~VolumeShape() = default;

    // `distance` is the plain distance between the two points.
    virtual float GetModifiedDistance(float distance, const NiPoint3& from, const NiPoint3& to) const = 0;

protected:
    const float factor; // of the part of a line that lies inside
};

// Fills all of space.
class UniformVolumeShape : public VolumeShape {
public:
    using VolumeShape::VolumeShape;

    float GetModifiedDistance(float distance, const NiPoint3&, const NiPoint3&) const override
    {
        return distance * factor;
    }
};
