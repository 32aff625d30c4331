/*
 * Answers whether, where and when a weapon may shoot, and leaves the shot itself to subclasses.
 * The aiming helpers build on each other: the muzzle location uses the ship's rotation and
 * position, the sight line starts at the muzzle, and the visible aim point narrows the plain one.
 * The weapon system calls TakeTurn on its passes, and that alone advances the fire timer. Most
 * helpers accept a weapon without a ship or system and fall back to a neutral value.
 */
#include "ships/weapons/Weapon.h"

#include "framework/events/RKEventManager.h"
#include "framework/objects/Record.h"
#include "platform/Random.h"
#include "ships/ShipClass.h"
#include "ships/properties/WeaponProperty.h"
#include "ships/weapons/WeaponSystem.h"

#include <cmath>

// The draw is scaled to the range 0 to 1 and then wrapped into one interval: with 0.33 s, a scaled
// draw of 0.8 starts the timer at 0.14.
Weapon::Weapon(std::int32_t id)
    : ShipSubsystem(id), fireTimer(std::fmod(static_cast<float>(Random::Draw()) / Random::LARGEST, UPDATE_INTERVAL))
{}

bool Weapon::IsAimingAt(const ObjectClass& object) const { return target.object.Get() == &object; }

WeaponProperty* Weapon::GetProperty() const { return GetPropertyAs<WeaponProperty>(); }

bool Weapon::IsMemberOfGroup(std::int32_t group) const
{
    // This comes before the property is read, so a weapon without one still belongs to the group
    // of all weapons, and to no other.
    if (group == WeaponGroups::ALL)
        return true;
    const WeaponProperty* const weapon = GetProperty();
    return weapon && weapon->IsMemberOfGroup(group);
}

bool Weapon::IsDumbFire() const { return ReadProperty(&WeaponProperty::dumbfire); }

float Weapon::GetDamageRadiusFactor() const { return ReadProperty(&WeaponProperty::damageRadiusFactor); }

WeaponSystem* Weapon::GetWeaponSystem() const { return Cast<WeaponSystem>(GetParentSubsystem()); }

float Weapon::GetOverallConditionPercentage() const
{
    const WeaponSystem* const system = GetWeaponSystem();
    return GetConditionPercentage() * (system ? system->GetConditionPercentage() : 1);
}

bool Weapon::IsFitToFire() const
{
    const ShipClass* const ship = GetParentShip();
    // With an own condition of 0.5 in a system at 0.8, the weapon works up to a disabled
    // percentage of 0.4, that value included.
    return GetDisabledPercentage() <= GetOverallConditionPercentage() && !(ship && ship->IsCloaked());
}

// -- Aiming -----------------------------------------------------------------------------------------------------------

std::optional<NiPoint3> Weapon::GetAimPoint() const
{
    const WeaponSystem* const system = GetWeaponSystem();
    return system && GetParentShip() ? system->GetTargetWorldPoint(target) : std::nullopt;
}

std::optional<NiPoint3> Weapon::GetVisibleAimPoint() const
{
    const std::optional<NiPoint3> point = GetAimPoint();
    // The system needs no null check here, because a point exists only if GetAimPoint found a
    // system.
    return point && GetWeaponSystem()->IsVisibleTarget(target.object) ? point : std::nullopt;
}

const PhysicsObjectClass* Weapon::GetMovingTarget() const
{
    const ShipClass* const ship = GetParentShip();
    return ship && ship->SharesSetWith(target.object) ? Cast<PhysicsObjectClass>(target.object.Get()) : nullptr;
}

NiPoint3 Weapon::ToWorldDirection(const NiPoint3& modelDirection) const
{
    const ShipClass* const ship = GetParentShip();
    // Only the rotation is applied, since a direction has no position. Without a ship the model
    // axes count as the world's.
    return ship ? ship->GetNode()->GetWorld().rotation * modelDirection : modelDirection;
}

NiPoint3 Weapon::GetMuzzleLocation() const
{
    const ShipClass* const ship = GetParentShip();
    return (ship ? ship->GetNode()->GetWorld().translation : NiPoint3()) + ToWorldDirection(GetPosition());
}

NiPoint3 Weapon::GetSightLine(const NiPoint3& worldPoint) const
{
    const ShipClass* const ship = GetParentShip();
    const NiPoint3 sight = worldPoint - GetMuzzleLocation();
    // The transpose of a rotation is its inverse, so this turns the world vector into the ship's
    // axes and keeps its length.
    return ship ? ship->GetNode()->GetWorld().rotation.TransposeTimes(sight) : sight;
}

// -- Firing -----------------------------------------------------------------------------------------------------------

void Weapon::PostToShip(std::int32_t eventType, const RKObject* value)
{
    g_kEventManager.AddEvent(NewEvent<RKObjPtrEvent>(eventType, this, GetParentShip(), ObjRef<RKObject>(value)));
}

bool Weapon::TakeTurn(float dt, bool forced)
{
    fireTimer = forced ? UPDATE_INTERVAL : fireTimer + dt;
    if (fireTimer >= UPDATE_INTERVAL) {
        // The overshoot is kept so that the average rate does not depend on the frame time: 0.30 s
        // plus a step of 0.05 s leaves 0.02 s.
        fireTimer = std::fmod(fireTimer, UPDATE_INTERVAL);
        return true;
    }
    // A firing weapon gets every turn, and its timer is held at zero so that a wait starts afresh
    // once it stops.
    if (firing)
        fireTimer = 0;
    return firing;
}

void Weapon::Fields(Record& record)
{
    ShipSubsystem::Fields(record);
    record.Values(fireTimer);
    target.Fields(record);
    if (record.IsLoading())
        firing = false;
}
