/*
 * Decides what a torpedo does to an object that it meets. Damageable objects are tested against
 * the path since the last position and may take damage in two passes, while a planet is treated as
 * a sphere and only shows an effect. Either way a spent torpedo is marked for deletion, and that
 * mark keeps it from hitting anything else.
 */
#include "ships/weapons/Torpedo.h"
#include "framework/EventTypes.h"
#include "framework/math/RKGeomUtils.h"
#include "script/PyEmbed.h"
#include "ships/weapons/WeaponHitEvent.h"
#include "world/objects/DamageableObject.h"

void Torpedo::DetectCollision(ObjectClass& other)
{
    // The firing ship is left out, since the torpedo starts out close to it.
    if (IsDeleteMe() || other.IsDeleteMe() || other.GetObjID() == parentID)
        return;
    if (auto* const victim = Cast<DamageableObject>(&other))
        HitDamageable(*victim);
    else if (other.IsTypeOf(CT_PLANET))
        HitPlanet(other);
}

// The first pass meets the shields or the hull. What it leaves goes to the hull in a second one, if the path gets
// there.
void Torpedo::HitDamageable(DamageableObject& victim)
{
    const NiPoint3 start = lastPosition, end = GetWorldLocation();
    NiPoint3 point, normal;
    // Damage of zero must not get past here, because the radius factor is divided by it below.
    if (damage <= 0 || !victim.SegmentHitTest(start, end, point, normal))
        return;

    const float fullDamage = damage;
    float remaining = damage;
    for (int pass = 0; pass < 2; ++pass) {
        if (victim.WeaponHit(start, end, point, normal, remaining, *this, this, FindInSet(parentID)))
            return Vanish();
        damage = remaining;
        // If 40 of 100 damage gets through the first pass, a factor of 0.5 becomes 0.2.
        SetDamageRadiusFactor(GetDamageRadiusFactor() * remaining / fullDamage);
        if (!victim.SegmentHitTest(start, end, point, normal, true))
            return;
        // Marked before the second pass, so the torpedo is gone whatever that pass leaves.
        Vanish();
    }
}

void Torpedo::Vanish()
{
    SetDeleteMe(true);
    SetHidden(true);
}

// A planet takes no damage, so only the effects script gets the event.
void Torpedo::HitPlanet(ObjectClass& planet)
{
    const NiBound bound = planet.GetWorldBound();
    const NiPoint3 path = GetWorldLocation() - lastPosition;
    NiPoint3 point = lastPosition, exit;
    // A path that starts inside the sphere counts as a hit at its start, with no intersection
    // needed.
    if ((lastPosition - bound.center).Length() >= bound.radius &&
        RKGeomUtils::LineSphereIntersection(lastPosition, path, bound.center, bound.radius, point, exit) == 0)
        return;
    SetTranslate(point);
    SetDeleteMe(true);

    auto* const event = NewEvent<WeaponHitEvent>(ET_WEAPON_HIT, this, &planet);
    const EventRef held = event;
    const NiPoint3 modelPoint = planet.GetNode()->GetWorld().ApplyInverse(point);
    event->SetFiringObject(FindInSet(parentID));
    event->SetCondition(0);
    event->SetDamage(damage);
    event->SetObjectHit(modelPoint, modelPoint.Unitized());
    event->SetWeaponInstanceID(GetID());
    event->SetRadius(GetDamageRadiusFactor());
    PyEmbed_CallFunction("Effects", "TorpedoHullHit", &planet, event);
}
