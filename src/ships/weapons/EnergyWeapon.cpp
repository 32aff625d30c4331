/*
 * Keeps the charge, strength and firing sounds that beam and pulse weapons share. UpdateCharge
 * raises the level, and Update then turns it into the percentage that the watcher and
 * GetChargePercentage report, so a new level shows there only after the next Update. Sounds are
 * held as handles, where 0 means none, and Update stops them once the weapon is not firing.
 */
#include "ships/weapons/EnergyWeapon.h"

#include "framework/actions/ActionSounds.h"
#include "framework/objects/Record.h"
#include "ships/ShipClass.h"
#include "ships/properties/EnergyWeaponProperty.h"
#include "ships/weapons/WeaponSystem.h"

#include <algorithm>
#include <cmath>
#include <utility>

EnergyWeapon::~EnergyWeapon() { StopFireSounds(); }

void EnergyWeapon::Update(float dt)
{
    if (!IsFiring())
        StopFireSounds(); // A load resumes the sounds of a tractor beam, but not the beam.
    const float maximum = GetMaxCharge();
    // Without a maximum there is nothing to divide by, and the percentage is 0. It must be set
    // before the watcher is checked, which reads it through a pointer.
    chargePercentage = maximum != 0 ? chargeLevel / maximum : 0;
    chargeWatcher.CheckValue();
    Weapon::Update(dt);
}

// -- Property ---------------------------------------------------------------------------------------------------------

EnergyWeaponProperty* EnergyWeapon::GetProperty() const { return GetPropertyAs<EnergyWeaponProperty>(); }

void EnergyWeapon::SetProperty(SubsystemProperty* newProperty)
{
    Weapon::SetProperty(newProperty);
    if (!GetProperty())
        return;
    // A new property means a full weapon; without one the charge stays as it was.
    chargeLevel = GetMaxCharge();
    chargePercentage = 1;
}

float EnergyWeapon::GetMaxCharge() const { return ReadProperty(&EnergyWeaponProperty::maxCharge); }
float EnergyWeapon::GetMinFiringCharge() const { return ReadProperty(&EnergyWeaponProperty::minFiringCharge); }
float EnergyWeapon::GetRechargeRate() const { return ReadProperty(&EnergyWeaponProperty::rechargeRate); }
float EnergyWeapon::GetNormalDischargeRate() const { return ReadProperty(&EnergyWeaponProperty::normalDischargeRate); }
float EnergyWeapon::GetMaxDamage() const { return ReadProperty(&EnergyWeaponProperty::maxDamage); }
float EnergyWeapon::GetMaxDamageDistance() const { return ReadProperty(&EnergyWeaponProperty::maxDamageDistance); }

float EnergyWeapon::GetStrengthAt(float distance) const
{
    // With a maximum damage distance of 100, a target at 200 takes half the strength; at 50 the
    // quotient of 2 is cut to 1. Distance 0 skips the division.
    const float falloff = distance > 0 ? std::min(GetMaxDamageDistance() / distance, 1.0f) : 1;
    return GetMaxDamage() * GetOverallConditionPercentage() * falloff;
}

// -- Charge -----------------------------------------------------------------------------------------------------------

void EnergyWeapon::SetChargeLevel(float level)
{
    // NaN and infinities are dropped and the old level stays; negative or excessive levels are not
    // clamped here.
    if (std::isfinite(level))
        chargeLevel = level;
}

float EnergyWeapon::GetChargePercentage() const
{
    const WeaponSystem* const system = GetWeaponSystem();
    return system && system->IsOperating() ? chargePercentage : 0;
}

void EnergyWeapon::UpdateCharge(float dt, float powerFraction)
{
    const float gain = GetRechargeRate() * GetConditionPercentage() * dt * powerFraction;
    SetChargeLevel(std::min(chargeLevel + gain, GetMaxCharge()));
}

std::optional<float> EnergyWeapon::GetChargingPower() const
{
    const WeaponSystem* const system = GetWeaponSystem();
    // The system counts as disabled as soon as its condition has fallen to the threshold, equality
    // included.
    if (!system || system->GetDisabledPercentage() >= system->GetConditionPercentage())
        return std::nullopt;
    return system->GetNormalPowerPercentage();
}

// -- Sounds -----------------------------------------------------------------------------------------------------------

const char* EnergyWeapon::GetFireSound() const { return GetProperty() ? GetProperty()->fireSound.Get() : nullptr; }

std::optional<std::string> EnergyWeapon::GetFireSoundWith(const char* suffix) const
{
    const char* const name = GetFireSound();
    return name ? std::optional(name + std::string(suffix)) : std::nullopt;
}

static void ReplaceSound(std::int32_t& handle, std::int32_t newHandle)
{
    // The play functions start the new sound before the old one stops here. An old handle of 0 is
    // skipped, so StopFireSounds can run on every idle update.
    if (const std::int32_t old = std::exchange(handle, newHandle))
        ActionSounds::Get().Stop(old);
}

void EnergyWeapon::PlayStartSound(const char* name, float priority)
{
    ReplaceSound(startSound, GetParentShip()->PlaySound(name, priority));
}

void EnergyWeapon::PlayLoopSound(const char* name, float priority)
{
    ReplaceSound(loopSound, GetParentShip()->PlaySound(name, priority, true));
}

void EnergyWeapon::StopFireSounds()
{
    ReplaceSound(startSound, 0);
    ReplaceSound(loopSound, 0);
}

void EnergyWeapon::Fields(Record& record)
{
    Weapon::Fields(record);
    // The order of these fields is the saved layout, the same for saving and loading.
    record.Values(chargeLevel, startSound, loopSound, powerSetting);
    chargeWatcher.Fields(record);
    record.Values(chargePercentage);
}
