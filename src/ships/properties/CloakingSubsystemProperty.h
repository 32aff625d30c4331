/*
 * Adds a single value, the cloak strength, to the property of a powered subsystem and ties it to
 * its name in `Rows`; it is 0 until set.
 */
#pragma once

#include "ships/properties/PoweredSubsystemProperty.h"

// Describes a cloaking device.
class CloakingSubsystemProperty : public PoweredSubsystemProperty {
    RK_CLASS(CloakingSubsystemProperty, PoweredSubsystemProperty, CT_CLOAKING_SUBSYSTEM_PROPERTY, Creatable{})
    using PoweredSubsystemProperty::PoweredSubsystemProperty;

    float cloakStrength = 0;

    using Rows = PropertyRows<PropertyRow<"CloakStrength", &CloakingSubsystemProperty::cloakStrength>>;

    void Fields(Record& record) override;
    void WriteInit(RKFileStream& stream, const char* variable) override;
};
