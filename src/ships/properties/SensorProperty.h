/*
 * Adds a range and a number of probes to the values of a powered subsystem. Rows ties both to
 * their script names, and WriteInit writes them in that order after the inherited lines.
 */
#pragma once

#include "ships/properties/PoweredSubsystemProperty.h"

// Describes the sensors.
class SensorProperty : public PoweredSubsystemProperty {
    RK_CLASS(SensorProperty, PoweredSubsystemProperty, CT_SENSOR_PROPERTY, Creatable{})
    using PoweredSubsystemProperty::PoweredSubsystemProperty;

    float baseSensorRange = 1000; // at normal power and full condition
    std::int32_t maxProbes = 10;

    using Rows = PropertyRows<PropertyRow<"BaseSensorRange", &SensorProperty::baseSensorRange>,
                              PropertyRow<"MaxProbes", &SensorProperty::maxProbes>>;

    void Fields(Record& record) override;
    void WriteInit(RKFileStream& stream, const char* variable) override;
};
