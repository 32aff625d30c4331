/*
 * Adds charge, damage, sound and display values to a weapon's property, and ties each to a name in
 * `Rows`. The charge and damage values enter the ship data checksum through `SumWeapon`, so a
 * change to them must be made on all machines alike.
 */
#pragma once

#include "framework/texts/OptionalText.h"
#include "ships/properties/WeaponProperty.h"

// Describes a weapon that fires from a charge of its own.
class EnergyWeaponProperty : public WeaponProperty {
    RK_CLASS(EnergyWeaponProperty, WeaponProperty, CT_ENERGY_WEAPON_PROPERTY, Creatable{})
    using WeaponProperty::WeaponProperty;

    float maxCharge = 5;
    // At the default rate alone, an empty weapon needs 3 / 0.3 = 10 s to reach the charge for
    // opening fire, and 5 / 0.3, about 17 s, to fill up.
    float rechargeRate = 0.3f;     // per second
    float normalDischargeRate = 1; // per second
    float minFiringCharge = 3;     // needed to open fire
    float maxDamage = 25;
    float maxDamageDistance = 100; // damage falls off beyond it
    // The sound and the icon values below are not part of the ship data checksum.
    OptionalText fireSound;
    std::int32_t indicatorIconNum = 0; // on the weapons display
    float indicatorIconPositionX = 0;
    float indicatorIconPositionY = 0;

    using Rows = PropertyRows<PropertyRow<"MaxCharge", &EnergyWeaponProperty::maxCharge>,
                              PropertyRow<"RechargeRate", &EnergyWeaponProperty::rechargeRate>,
                              PropertyRow<"NormalDischargeRate", &EnergyWeaponProperty::normalDischargeRate>,
                              PropertyRow<"MinFiringCharge", &EnergyWeaponProperty::minFiringCharge>,
                              PropertyRow<"MaxDamage", &EnergyWeaponProperty::maxDamage>,
                              PropertyRow<"MaxDamageDistance", &EnergyWeaponProperty::maxDamageDistance>,
                              PropertyRow<"FireSound", &EnergyWeaponProperty::fireSound>,
                              PropertyRow<"IndicatorIconNum", &EnergyWeaponProperty::indicatorIconNum>,
                              PropertyRow<"IndicatorIconPositionX", &EnergyWeaponProperty::indicatorIconPositionX>,
                              PropertyRow<"IndicatorIconPositionY", &EnergyWeaponProperty::indicatorIconPositionY>>;

    void Fields(Record& record) override;
    void WriteInit(RKFileStream& stream, const char* variable) override;
};
