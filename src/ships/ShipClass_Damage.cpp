// How damage reaches the subsystems: from hits, blasts, nebulae and atmospheres, and when a part of the hull is lost.

#include "ships/ShipClass.h"
#include "app/campaign/Game.h"
#include "framework/LocalMachine.h"
#include "geometry/HullVolume.h"
#include "ships/ShipClass_Local.h"
#include "ships/subsystems/HullClass.h"
#include "ships/subsystems/ShieldClass.h"
#include "world/lod/ModelInstance.h"

#include <algorithm>

// Appends the subsystems of the tree that can still be damaged and that `matches` accepts, parents first.
static void CollectDamageable(const ShipSubsystem::List& tree, const ShipSubsystem* hull, const auto& matches,
                              std::vector<ShipSubsystem*>& found)
{
    for (const auto& subsystem : tree) {
        // Leaves out the hull together with its children. Callers deal with the hull themselves.
        if (subsystem.get() == hull)
            continue;
        if (subsystem->IsTargetable() && subsystem->GetCondition() > 0 && matches(*subsystem))
            found.push_back(subsystem.get());
        // Runs even if the parent was rejected, so a working child of a destroyed parent is still
        // found.
        CollectDamageable(subsystem->GetChildSubsystems(), hull, matches, found);
    }
}

// Takes `points` from every facing, and returns the sum that they could not give.
static float DrainFacings(ShieldClass& shields, float points)
{
    float shortfall = 0;
    for (std::int32_t facing = 0; facing < ShieldClass::NUM_SHIELDS; ++facing) {
        // A facing with 30 points asked for 50 has a balance of -20 and adds 20 to the shortfall.
        // One that can pay adds nothing.
        const float balance = shields.GetCurShields(facing) - points;
        shields.SetCurShields(facing, balance);
        shortfall += std::max(-balance, 0.0f);
    }
    return shortfall;
}

static bool HasEmptyFacing(const ShieldClass& shields)
{
    for (std::int32_t facing = 0; facing < ShieldClass::NUM_SHIELDS; ++facing)
        if (shields.GetCurShields(facing) == 0)
            return true;
    return false;
}

// God mode covers only the local player's ship, while `hurtable` counts for every ship.
bool ShipClass::IsImmune() const { return !hurtable || (IsLocalPlayerShip() && Game::GetCurrentGame()->InGodMode()); }

// -- Subsystems -------------------------------------------------------------------------------------------------------

float ShipClass::DamageSystem(ShipSubsystem* subsystem, float damage, RKObject* attacker, bool destroy)
{
    constexpr float lifeline = 0.01f; // The fraction by which invincibility keeps a subsystem above its limit.

    if (!subsystem || IsImmune())
        return 0;
    const float maximum = subsystem->GetMaxCondition();
    // The overflow is the damage beyond what the subsystem had left: 50 points against a condition
    // of 30 give 20.
    float condition = subsystem->GetCondition() - damage, overflow = 0;
    if (condition <= 0 || destroy) {
        // On an invincible ship a critical subsystem keeps a hundredth of its maximum. Its
        // overflow is dropped, and so is the order to destroy it.
        const bool isSaved = invincible && subsystem->IsCritical();
        overflow = isSaved ? 0 : std::max(-condition, 0.0f);
        condition = isSaved ? maximum * lifeline : 0;
        destroy = destroy && !isSaved;
    }
    // A subsystem's own invincibility keeps it from being disabled. With a maximum of 1000 and a
    // disabled percentage of 0.25, anything below 250 becomes 260.
    if (subsystem->IsInvincible() && condition < maximum * subsystem->GetDisabledPercentage()) {
        condition = maximum * (subsystem->GetDisabledPercentage() + lifeline);
        overflow = 0;
    }
    subsystem->SetCondition(condition);
    // Losing a critical subsystem kills the ship. Explode returns at once if the ship is already
    // exploding, so further losses during the death script do not start it again.
    if ((condition <= 0 || destroy) && subsystem->IsCritical())
        Explode(attacker);
    return overflow;
}

float ShipClass::DestroySystem(ShipSubsystem* subsystem)
{
    return subsystem ? DamageSystem(subsystem, subsystem->GetMaxCondition(), nullptr, true) : 0;
}

void ShipClass::GetSubsystemsInRadius(const NiPoint3& modelPoint, float radius,
                                      std::vector<ShipSubsystem*>& found) const
{
    const auto isInRadius = [&](const ShipSubsystem& subsystem) {
        // Two spheres must overlap, so a large subsystem is found even if its center lies outside
        // the radius.
        return (subsystem.GetPosition() - modelPoint).Length() < subsystem.GetRadius() + radius;
    };
    CollectDamageable(GetSubsystems(), GetHull(), isInRadius, found);
    // The hull is added whatever its distance, and always last. DamageSubsystemsInRadius relies on
    // that place to take it off again.
    if (HullClass* const hull = GetHull())
        found.push_back(hull);
}

void ShipClass::DamageSubsystemsInRadius(const NiPoint3& modelPoint, float& damage, float radius, RKObject* attacker,
                                         bool includeHull)
{
    // A kill can cause further hits meanwhile. Their lists are stacked in this one, which keeps its memory.
    static std::vector<ShipSubsystem*> struck;
    // Marks where this call's part of the shared list begins. If an outer call holds four entries,
    // a nested one starts at 4 and cuts the list back to 4 when done.
    const std::size_t first = struck.size();
    GetSubsystemsInRadius(modelPoint, radius, struck);
    // The hull is spared only if something else was struck. When it is the sole entry it takes the
    // damage even without `includeHull`.
    if (!includeHull && struck.size() > first + 1 && struck.back() == GetHull())
        struck.pop_back();

    const ObjectInUse inUse(this);
    const ObjRef<ShipClass> self = this;
    const ObjRef<RKObject> livingAttacker = attacker;
    float overflow = 0;
    // Each subsystem takes the full damage, not a share, and the overflows add up. With 100 points
    // against conditions of 30 and 500, the caller gets 70 back in `damage`. The list is read by
    // index because a nested call may reallocate it.
    for (std::size_t i = first; self && i < struck.size(); ++i)
        overflow += DamageSystem(struck[i], damage, livingAttacker);
    struck.resize(first);
    damage = overflow;
}

void ShipClass::AddDamage(const NiAVObject& where, float radius, float strength)
{
    const ObjectInUse inUse(this);
    const NiPoint3 center = ToModelSpace(where.GetWorld().translation);
    // Rewrites `strength` to what the subsystems could not absorb, and the damage volume is made
    // with that remainder.
    DamageSubsystemsInRadius(center, strength, radius, nullptr, true);
    AddModelDamageVolume(center, radius, strength);
}

void ShipClass::OnHullChanged()
{
    modelCopy.Rebuild(); // Else a fading or stretched ship would still show the part that flies away.
    OnHolesChanged();

    const HullVolume* const volume = GetModelInstance() ? GetModelInstance()->GetHull() : nullptr;
    if (!volume || !destroyBrokenSystems || !DecidesDamage()) // A client's holes are its own, and only for show.
        return;
    const auto isBlownAway = [volume](const ShipSubsystem& subsystem) {
        return !subsystem.IsInvincible() && volume->IsCutAway(subsystem.GetWorldLocation());
    };
    std::vector<ShipSubsystem*> lost;
    // The list is complete before the first subsystem is destroyed, since a critical one sets off
    // Explode and its script. The hull is not in it, and is left to DestroyLostHull.
    CollectDamageable(GetSubsystems(), GetHull(), isBlownAway, lost);

    const ObjectInUse inUse(this);
    for (ShipSubsystem* const subsystem : lost)
        DestroySystem(subsystem);
}

void ShipClass::OnHolesChanged()
{
    for (NiNode* const light : blinkingLights)
        HideIfCutAway(*light, *this);
}

void ShipClass::DestroyLostHull()
{
    HullClass* const hull = GetHull();
    // The hull counts as lost once no point of it is found for its own position. The check of its
    // condition keeps it from being destroyed twice.
    if (hull && hull->GetCondition() > 0 && DecidesDamage() && !FindPointOnHull(hull->GetPosition()))
        DestroySystem(hull);
}

// -- Damage from all sides --------------------------------------------------------------------------------------------

ShieldClass* ShipClass::GetRaisedShields() const
{
    ShieldClass* const shields = GetShields();
    return shields && shields->IsOperating() ? shields : nullptr;
}

void ShipClass::TakeSplash(const NiPoint3& modelCenter, float damage, float radius, DamageableObject* source)
{
    if (!DecidesDamage())
        return;
    // The damage is split evenly, and only what the facings could not give goes on to the
    // subsystems. Were there six facings, a splash of 60 would ask 10 of each, and one holding 4
    // would let 6 through. Without raised shields all of it goes on.
    if (ShieldClass* const shields = GetRaisedShields())
        damage = DrainFacings(*shields, damage / static_cast<float>(ShieldClass::NUM_SHIELDS));
    if (damage > 0)
        DamageSubsystemsInRadius(modelCenter, damage, radius, source, true);
}

void ShipClass::EnvironmentDamageHandler(RKEvent* event)
{
    if (const auto* const source = Cast<ObjectClass>(event->GetSource()); source && GetContainingSet() && !IsImmune()) {
        const EnvironmentDamage environment = source->GetEnvironmentDamage(*this);
        // The glow is only for machines with a player's view: a host that is not also a client
        // skips it, but still deals the damage below.
        if (source->IsTypeOf(CT_PLANET) && (!localMachine.IsMultiplayer() || localMachine.IsClient()))
            ShowAtmosphere(environment.intensity, environment.direction);
        // The rates are multiplied by the game step to get the points for this step, so a rate of
        // 20 with a step of 0.05 takes 1 point.
        if (DecidesDamage())
            Erode(environment.shieldRate * gameClock.gameStep, environment.hullRate * gameClock.gameStep);
    }
    CallNextHandler(event);
}

// The hull is safe as long as no facing is empty.
void ShipClass::Erode(float shieldDamage, float hullDamage)
{
    ShieldClass* const shields = GetRaisedShields();
    // The shortfall is ignored, unlike in TakeSplash, because the hull has a rate of its own.
    if (shields && shieldDamage > 0)
        DrainFacings(*shields, shieldDamage);
    // Tested after the drain, so a facing that runs empty in this step exposes the hull at once.
    if (hullDamage > 0 && (!shields || HasEmptyFacing(*shields)))
        DamageSystem(GetHull(), hullDamage);
}
