// Where a weapon meets the ship, and what its shields and hull make of the hit.

#include "ships/ShipClass.h"
#include "framework/events/RKEventManager.h"
#include "framework/math/RKGeomUtils.h"
#include "script/PyEmbed.h"
#include "ships/ShieldSpace.h"
#include "ships/ShipClass_Local.h"
#include "ships/subsystems/HullClass.h"
#include "ships/subsystems/ShieldClass.h"
#include "ships/weapons/PhaserBank.h"
#include "ships/weapons/Torpedo.h"
#include "ships/weapons/WeaponHitEvent.h"

#include <algorithm>
#include <utility>

// The share of a hit that passes a facing: none from 60 % of its strength up, rising to 0.6 as it thins out.
static float GetBleedThrough(float percentage)
{
    // At 0.6 the clamped term is 1 - 2 * 0.5 = 0, at 0.35 it is 0.5 and lets 0.3 of the hit
    // through, and at 0.1 it is 1 and gives the full 0.6.
    return 0.6f * std::clamp(1 - 2 * (percentage - THINNEST_SHIELD), 0.0f, 1.0f);
}

// A beam at low power disables rather than destroys.
static bool SparesHull(const WeaponPayload& payload, RKObject* weapon)
{
    const auto* const bank = Cast<PhaserBank>(weapon);
    return payload.GetPayloadType() == WeaponPayload::WP_PHASER && bank &&
           bank->GetPowerSetting() == PhaserBank::EW_LOW;
}

// Besides the point and normal, this leaves the facing that was struck in `lastShieldFacingHit`,
// where the next `WeaponHit` picks it up.
bool ShipClass::SegmentHitTest(const NiPoint3& start, const NiPoint3& end, NiPoint3& point, NiPoint3& normal,
                               bool modelOnly)
{
    const ShownForTest shown(*this);
    const auto hitsHull = [&] { return DamageableObject::SegmentHitTest(start, end, point, normal, true); };
    if (modelOnly)
        return hitsHull();
    // Cleared before any of the returns below, so that a hit on the hull cannot be charged to a
    // facing from an earlier test.
    lastShieldFacingHit = ShieldClass::NO_SHIELD;
    const ShieldClass* const shields = GetShields();
    if (!shields)
        return hitsHull();

    // From outside the shield comes first, from inside the hull.
    const ShieldSpace space(*this);
    const NiPoint3 from = space.FromWorld(start);
    // In shield space the shield is a sphere of radius 1 around the origin, so the squared length
    // is enough to tell inside from outside.
    const bool isInside = from.SqrLength() <= 1;
    if (isInside && hitsHull())
        return true;
    NiPoint3 crossing, second;
    if (RKGeomUtils::LineSphereIntersection(from, space.FromWorld(end) - from, {}, 1, crossing, second) > 0) {
        const std::int32_t facing = ShieldClass::GetShieldForDirection(crossing);
        const float percentage = shields->GetSingleShieldPercentage(facing);
        // The two sides differ only at exactly 0.1, where the facing stops a shot from outside but
        // not one from inside.
        if (isInside ? percentage > THINNEST_SHIELD : percentage >= THINNEST_SHIELD) {
            lastShieldFacingHit = facing;
            point = space.ToWorld(crossing);
            // The crossing lies on the unit sphere, so it already has length 1 and serves as the
            // normal once it is rotated.
            normal = GetNode()->GetWorld().rotation * crossing;
            return true;
        }
    }
    // From inside, the hull was tested before the shield and missed. From outside, its turn comes
    // now that no facing stopped the shot.
    return !isInside && hitsHull();
}

// Lowers `damage` to what is left of the hit, and returns true when nothing is.
bool ShipClass::WeaponHit(const NiPoint3& start, const NiPoint3& end, const NiPoint3& point, const NiPoint3& normal,
                          float& damage, const WeaponPayload& payload, RKObject* weapon, ObjectClass* firingObject)
{
    // Taken and cleared in one step, even for an immune ship, so that each facing found by a test
    // counts for one hit only.
    const std::int32_t facing = std::exchange(lastShieldFacingHit, ShieldClass::NO_SHIELD);
    if (IsImmune())
        return DamageableObject::WeaponHit(start, end, point, normal, damage, payload, weapon, firingObject);

    const ObjectInUse inUse(this);
    const NiPoint3 modelNormal = GetNode()->GetWorld().rotation.TransposeTimes(normal);
    // Built while `damage` still has its incoming value, because `HitShield` and `HitHull` change
    // it.
    WeaponHitEvent* const event =
        MakeWeaponHitEvent(ToModelSpace(point), modelNormal, damage, payload, weapon, firingObject);
    const EventRef held = event;
    if (ShieldProperty::IsFacing(facing) && GetShields()) {
        event->SetCondition(HitShield(facing, damage));
    } else {
        event->SetHullHit(true);
        // Read before `HitHull`, so the event carries the hull's condition from before this hit.
        if (const HullClass* const hull = GetHull())
            event->SetCondition(hull->GetConditionPercentage());
        HitHull(point, damage, payload, weapon);
    }
    g_kEventManager.DispatchEvent(event);
    return damage <= 0;
}

// Reduces `damage` to what gets through, and returns the fraction that is left of the facing.
float ShipClass::HitShield(std::int32_t facing, float& damage)
{
    ShieldClass& shields = *GetShields();
    const float bleed = damage * GetBleedThrough(shields.GetSingleShieldPercentage(facing));
    // For 100 damage on a facing at 0.35 of its strength with 50 points left, 30 bleeds through
    // and the balance is 50 - 70 = -20. The facing drops to 0, and the 20 it could not absorb
    // joins the 30, so 50 goes on.
    const float balance = shields.GetCurShields(facing) - (damage - bleed);
    const float left = std::max(balance, 0.0f), maximum = shields.GetMaxShields(facing);
    damage = bleed + (left - balance);
    // A client works out the same numbers for its effects but leaves the shield as it is.
    if (DecidesDamage())
        shields.SetCurShields(facing, left);
    return maximum > 0 ? left / maximum : 0;
}

void ShipClass::HitHull(const NiPoint3& worldPoint, float& damage, const WeaponPayload& payload, RKObject* weapon)
{
    if (!DecidesDamage()) {
        damage = 0; // Or the weapon would strike a second time with all of it.
        return;
    }
    // A projectile also pushes the ship with its momentum, velocity times mass, at the point of
    // impact. A beam fails the cast and gives no push.
    if (const auto* const projectile = Cast<PhysicsObjectClass>(weapon))
        ApplyForce({worldPoint, projectile->GetVelocity() * projectile->GetMass(), {}});
    DamageSubsystemsInRadius(ToModelSpace(worldPoint), damage, payload.GetDamageRadiusFactor(), weapon,
                             !SparesHull(payload, weapon));
}

// -- Effects of a hit -------------------------------------------------------------------------------------------------

void ShipClass::WeaponHitHandler(RKEvent* event)
{
    if (auto* const hit = Cast<WeaponHitEvent>(event)) {
        if (hit->IsHullHit())
            ShowHullHit(*hit);
        else
            ShowShieldHit(*hit);
    }
    CallNextHandler(event);
}

void ShipClass::ShowHullHit(WeaponHitEvent& hit)
{
    // A tractor beam holds the hull without marking it.
    if (hit.GetWeaponType() == WeaponHitEvent::TRACTOR_BEAM)
        return;
    const bool isBeam = hit.GetWeaponType() == WeaponHitEvent::PHASER;
    PyEmbed_CallFunction("Effects", isBeam ? "PhaserHullHit" : "TorpedoHullHit", this, &hit);
    // A hit of radius 3 with 100 damage is passed on as radius 6 and damage 50.
    AddModelDamageVolume(hit.GetObjectHitPoint(), 2 * hit.GetRadius(), hit.GetDamage() / 2);
}

void ShipClass::ShowShieldHit(WeaponHitEvent& hit)
{
    ShowShieldGlow(hit.GetObjectHitNormal(), hit.GetCondition());
    const auto* const torpedo = Cast<Torpedo>(hit.GetSource());
    // The exact comparison limits the effect to a torpedo that struck with its whole damage. If
    // only part of it arrived, the glow is all that shows.
    if (hit.GetWeaponType() == WeaponHitEvent::TORPEDO && torpedo && hit.GetDamage() == torpedo->GetDamage())
        PyEmbed_CallFunction("Effects", "TorpedoShieldHit", this, &hit);
}
