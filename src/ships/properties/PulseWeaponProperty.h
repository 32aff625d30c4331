#pragma once

#include "ships/properties/EnergyWeaponProperty.h"
#include "ships/properties/FiringArc.h"

// Describes a cannon that fires bolts.
class PulseWeaponProperty : public EnergyWeaponProperty, public FiringArc {
    RK_CLASS(PulseWeaponProperty, EnergyWeaponProperty, CT_PULSE_WEAPON_PROPERTY, Creatable{})

    explicit PulseWeaponProperty(std::int32_t id = 0) : EnergyWeaponProperty(id) { dumbfire = true; }

    float cooldownTime = 0.3f;    // seconds between two bolts
    OptionalText moduleName = ""; // the script module that defines the bolt

    using Rows = PropertyRows<PropertyRow<"CooldownTime", &PulseWeaponProperty::cooldownTime>,
                              PropertyRow<"ModuleName", &PulseWeaponProperty::moduleName>>;

    void Fields(Record& record) override;
    void WriteInit(RKFileStream& stream, const char* variable) override;

protected:
    std::vector<MarkerLines> GetMarkerLines(float scale) const override;
};
