#pragma once

#include "engine/math/NiPoint3.h"

#include <span>
#include <vector>

// A damage volume: the sphere of influence that one hit leaves on a hull, in the units of the model file.
//
// Its field is strength * (1 - distance^2 / radius^2)^2 inside the sphere and 0 outside. The fields of all volumes of a
// hull add up like metaballs, and the hull is cut where the sum crosses a threshold, so many small hits make one hole.
class MetaVolume {
public:
    MetaVolume(const NiPoint3& center_, float radius_, float strength_)
        : center(center_), radius(radius_), strength(strength_)
    {}

    const NiPoint3& GetCenter() const { return center; }
    float GetRadius() const { return radius; }
    void SetRadius(float newRadius) { radius = newRadius; }
    float GetStrength() const { return strength; } // a negative one lowers the sum
    void SetStrength(float newStrength) { strength = newStrength; }
    bool IsValid() const; // all values are finite and the radius is positive

    // The axis-aligned box around the sphere.
    NiPoint3 GetMinimum() const { return center - NiPoint3(radius, radius, radius); }
    NiPoint3 GetMaximum() const { return center + NiPoint3(radius, radius, radius); }
    bool Overlaps(const NiPoint3& minimum, const NiPoint3& maximum) const; // that box, or touches it

    float FieldAt(const NiPoint3& point) const
    {
        const float squaredDistance = (point - center).SqrLength(), squaredRadius = radius * radius;
        if (squaredDistance >= squaredRadius)
            return 0;
        const float falloff = 1 - squaredDistance / squaredRadius;
        return strength * falloff * falloff;
    }
    static float SumField(const NiPoint3& point, std::span<const MetaVolume> volumes);
    // Appends the volumes whose boxes overlap or touch the given box.
    static void CollectOverlapping(const NiPoint3& minimum, const NiPoint3& maximum,
                                   std::span<const MetaVolume> volumes, std::vector<MetaVolume>& found);

private:
    NiPoint3 center;
    float radius, strength;
};
