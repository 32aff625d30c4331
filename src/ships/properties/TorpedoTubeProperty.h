/*
 * Adds launch direction, timing and capacity to the values of a weapon. Rows lists Direction and
 * Right first, but WriteInit writes them last, so a new value has to be added in both places.
 */
#pragma once

#include "framework/math/RKPoint3.h"
#include "ships/properties/WeaponProperty.h"

// Describes a torpedo tube.
class TorpedoTubeProperty : public WeaponProperty {
    RK_CLASS(TorpedoTubeProperty, WeaponProperty, CT_TORPEDO_TUBE_PROPERTY, Creatable{})

    explicit TorpedoTubeProperty(std::int32_t id = 0) : WeaponProperty(id)
    {
        // Both members belong to WeaponProperty, so they cannot stand in the initializer list. The
        // body runs after the base constructor and replaces its defaults.
        dumbfire = true;
        // Twice the 0.3 that WeaponProperty sets.
        damageRadiusFactor = 0.6f;
    }

    RKPoint3 direction = RKPoint3::GetModelForward();
    RKPoint3 right = RKPoint3::GetModelRight();
    float immediateDelay = 0.25f; // seconds between two launches
    float reloadDelay = 5;        // seconds to load one torpedo
    std::int32_t maxReady = 3;    // torpedoes that the tube holds

    using Rows = PropertyRows<PropertyRow<"Direction", &TorpedoTubeProperty::direction>,
                              PropertyRow<"Right", &TorpedoTubeProperty::right>,
                              PropertyRow<"ImmediateDelay", &TorpedoTubeProperty::immediateDelay>,
                              PropertyRow<"ReloadDelay", &TorpedoTubeProperty::reloadDelay>,
                              PropertyRow<"MaxReady", &TorpedoTubeProperty::maxReady>>;

    void Fields(Record& record) override;
    void WriteInit(RKFileStream& stream, const char* variable) override;

protected:
    std::vector<MarkerLines> GetMarkerLines(float scale) const override;
};
