#pragma once

#include "ships/ShipClass.h"

// The space in which a ship's shield ellipsoid is the unit sphere around the origin, with the axes of the ship. Hit
// tests, the AI's choice of a facing and shield effects all use it, so that they agree on where a facing is.
//
// It holds the ship's position and rotation at the time of its construction.
class ShieldSpace {
public:
    explicit ShieldSpace(const ShipClass& ship)
        : ellipsoid(ship.GetShieldEllipsoid()), rotation(ship.GetWorldRotation()), position(ship.GetWorldLocation())
    {}

    // For a ship without a model every point maps to the origin.
    NiPoint3 FromWorld(const NiPoint3& worldPoint) const
    {
        NiPoint3 point = rotation.TransposeTimes(worldPoint - position) - ellipsoid.center;
        for (int axis = 0; axis < 3; ++axis)
            point[axis] = ellipsoid.semiAxes[axis] > 0 ? point[axis] / ellipsoid.semiAxes[axis] : 0;
        return point;
    }
    NiPoint3 ToWorld(const NiPoint3& point) const { return position + rotation * (ellipsoid.center + Stretch(point)); }

    // From the sphere to the ellipsoid, relative to its centre.
    NiPoint3 Stretch(const NiPoint3& point) const
    {
        return {point.x * ellipsoid.semiAxes.x, point.y * ellipsoid.semiAxes.y, point.z * ellipsoid.semiAxes.z};
    }

private:
    ShipClass::Ellipsoid ellipsoid;
    NiMatrix3 rotation;
    NiPoint3 position;
};
