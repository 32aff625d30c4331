/*
 * Relates a subsystem's place to its ship's hull: where it is in the world, whether a line reaches
 * it, and where its damage shows. UpdateDamagePoint stores a point in model space, and
 * GetDamagePoint fits that stored point to the hull on each call, so a moved subsystem needs a new
 * UpdateDamagePoint first.
 */
#include "ships/subsystems/ShipSubsystem.h"
#include "engine/scene/NiPick.h"
#include "framework/ProgramConstants.h"
#include "ships/ShipClass.h"
#include "ships/properties/ShipProperty.h"

RKPoint3 ShipSubsystem::GetWorldLocation() const
{
    const ShipClass* ship = GetParentShip();
    return ship ? ship->GetNode()->GetWorld().Apply(GetPosition()) : NiPoint3(GetPosition());
}

bool ShipSubsystem::IsHittableFromLocation(const NiPoint3& location) const
{
    ShipClass* ship = GetParentShip();
    const NiPoint3 center = GetWorldLocation();
    NiPoint3 hit, normal;
    // Without a property the radius is 0, and the strict comparison then makes the result false.
    return ship && ship->SegmentHitTest(location, center, hit, normal, true) &&
           (hit - center).SqrLength() < GetRadius() * GetRadius();
}

RKPoint3 ShipSubsystem::GetDamagePoint() const
{
    const ShipClass* const ship = GetParentShip();
    return ship ? ship->FindPointOnHull(damagePoint).value_or(damagePoint) : damagePoint;
}

void ShipSubsystem::UpdateDamagePoint() { damagePoint = FindDamagePoint(); }

// A subsystem that floats outside the hull gets the nearest point just below the surface, looking toward the ship's
// origin.
NiPoint3 ShipSubsystem::FindDamagePoint() const
{
    constexpr int tries = 10;
    constexpr float searchDistance = 10, depth = 0.05f;

    const NiPoint3 position = GetPosition();
    ShipClass* ship = GetParentShip();
    if (!ship || !ship->GetNiObject())
        return position;
    const bool isStation = ship->GetShipProperty() && ship->GetShipProperty()->genus == GENUS_STATION;
    // Station parts other than weapons keep their own position, even outside the hull.
    if ((isStation && !IsTypeOf(CT_WEAPON)) || ship->IsInsideHull(position))
        return position;

    const NiTransform& world = ship->GetNode()->GetWorld();
    const NiPoint3 outward = position.Unitized(), start = world.Apply(position);
    for (int i = 0; i < tries; ++i) {
        // The first try aims straight at the origin. Later ones add a random unit vector, which
        // bends the line by at most 90 degrees from there.
        const NiPoint3 direction = i == 0 ? outward : (outward + RKPoint3::GetRandomUnitVector()).Unitized();
        // The difference of two transformed points keeps rotation and scale but drops the
        // translation.
        const NiPoint3 offset = world.Apply(position - direction * searchDistance) - start;
        NiPick pick;
        if (!ship->PickSegment(start, offset, pick))
            continue;
        if (const NiPickRecord& nearest = pick.GetRecords().front(); nearest.distance <= 1)
            return world.ApplyInverse(nearest.point + (nearest.point - start).Unitized() * depth);
    }
    return position;
}
