#pragma once

#include "ships/weapons/Weapon.h"

#include <optional>
#include <string>

class EnergyWeaponProperty;

// A weapon that fires from a charge of its own: the base of phaser banks, pulse weapons and tractor beam projectors.
class EnergyWeapon : public Weapon {
    RK_CLASS(EnergyWeapon, Weapon, CT_ENERGY_WEAPON, Creatable{}, OwnHandlersAlone{})

    enum PowerSetting : std::int32_t { EW_LOW, EW_MEDIUM, EW_HIGH };

    using Weapon::Weapon;
    ~EnergyWeapon() override;

    void Update(float dt) override;
    float CalculateWeaponAppeal() const override { return CanFire() ? GetChargePercentage() : 0; }

    // -- Property -----------------------------------------------------------------------------------------------------
    EnergyWeaponProperty* GetProperty() const;
    void SetProperty(SubsystemProperty* newProperty) override; // Also fills the charge.
    float GetMaxCharge() const;
    float GetMinFiringCharge() const;
    float GetRechargeRate() const;
    float GetNormalDischargeRate() const;
    float GetMaxDamage() const;
    float GetMaxDamageDistance() const;
    const char* GetFireSound() const; // Null for none; the next two then have no value.
    std::optional<std::string> GetFireStartSound() const { return GetFireSoundWith(" Start"); }
    std::optional<std::string> GetFireLoopSound() const { return GetFireSoundWith(" Loop"); }

    // -- Charge -------------------------------------------------------------------------------------------------------
    float GetChargeLevel() const { return chargeLevel; }
    void SetChargeLevel(float level);
    float GetChargePercentage() const; // As of the last update; 0 while its system is off or disabled.
    FloatRangeWatcher& GetChargeWatcher() { return chargeWatcher; }
    void UpdateCharge(float dt, float powerFraction); // Recharges.

    std::int32_t GetPowerSetting() const { return powerSetting; } // Scripts can store any number.
    virtual void SetPowerSetting(std::int32_t setting) { powerSetting = setting; }

    void Fields(Record& record) override;

protected:
    // The share of its normal power that the weapon's system receives. Nothing while that system is disabled.
    std::optional<float> GetChargingPower() const;
    // The maximum damage, reduced by the weapon's condition and by 1 / distance beyond the maximum damage distance.
    float GetStrengthAt(float distance) const;

    // Beams play these on the ship for as long as they are on. Each replaces the one before.
    void PlayStartSound(const char* name, float priority);
    void PlayLoopSound(const char* name, float priority);
    void StopFireSounds();

private:
    std::optional<std::string> GetFireSoundWith(const char* suffix) const;

    float chargeLevel = 0, chargePercentage = 0;
    FloatRangeWatcher chargeWatcher{&chargePercentage};
    std::int32_t powerSetting = EW_MEDIUM;
    std::int32_t startSound = 0, loopSound = 0; // Handles of playing sounds.
};
