#include "ships/weapons/Weapon.h"

#include "framework/objects/Record.h"
#include "platform/Random.h"
#include "ships/properties/WeaponProperty.h"
#include "ships/weapons/WeaponSystem.h"
#include "world/objects/ObjectClass.h"

#include <cmath>

Weapon::Weapon(std::int32_t id)
    : ShipSubsystem(id), fireTimer(std::fmod(static_cast<float>(Random::Draw()) / Random::LARGEST, UPDATE_INTERVAL))
{}

bool Weapon::IsAimingAt(const ObjectClass& object) const { return target.object.Get() == &object; }

WeaponProperty* Weapon::GetProperty() const { return GetPropertyAs<WeaponProperty>(); }

bool Weapon::IsMemberOfGroup(std::int32_t group) const
{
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

bool Weapon::TakeTurn(float dt, bool forced)
{
    fireTimer = forced ? UPDATE_INTERVAL : fireTimer + dt;
    if (fireTimer >= UPDATE_INTERVAL) {
        fireTimer = std::fmod(fireTimer, UPDATE_INTERVAL);
        return true;
    }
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
