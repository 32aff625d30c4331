/*
 * Adds one power figure to a subsystem.
 */
#pragma once

#include "ships/properties/SubsystemProperty.h"

// Describes a subsystem that draws power.
class PoweredSubsystemProperty : public SubsystemProperty {
    RK_CLASS(PoweredSubsystemProperty, SubsystemProperty, CT_POWERED_SUBSYSTEM_PROPERTY, Creatable{})
    using SubsystemProperty::SubsystemProperty;

    float normalPowerPerSecond = 1;

    using Rows = PropertyRows<PropertyRow<"NormalPowerPerSecond", &PoweredSubsystemProperty::normalPowerPerSecond>>;

    // Derived classes record these fields before their own rows, so a change here shifts the rest
    // of their records.
    void Fields(Record& record) override;
    void WriteInit(RKFileStream& stream, const char* variable) override;
};
