/*
 * Holds the speed and turning limits of an impulse drive and its sound as plain public members.
 * `Rows` pairs each member with its script name, and the saved record follows the order of that
 * list, after the fields of the base class.
 */
#pragma once

#include "framework/texts/OptionalText.h"
#include "ships/properties/PoweredSubsystemProperty.h"

// Describes the impulse engine system. The limits hold at normal power with all engines intact.
class ImpulseEngineProperty : public PoweredSubsystemProperty {
    RK_CLASS(ImpulseEngineProperty, PoweredSubsystemProperty, CT_IMPULSE_ENGINE_PROPERTY, Creatable{})
    using PoweredSubsystemProperty::PoweredSubsystemProperty;

    float maxSpeed = 25; // units per second
    float maxAccel = 10;
    float maxAngularVelocity = 0.25f; // radians per second
    float maxAngularAccel = 0.1f;
    // May stay unset: the record stores it through `TextOrNull`, and `HardpointText` writes no
    // line for it.
    OptionalText engineSound;

    using Rows = PropertyRows<PropertyRow<"MaxSpeed", &ImpulseEngineProperty::maxSpeed>,
                              PropertyRow<"MaxAccel", &ImpulseEngineProperty::maxAccel>,
                              PropertyRow<"MaxAngularVelocity", &ImpulseEngineProperty::maxAngularVelocity>,
                              PropertyRow<"MaxAngularAccel", &ImpulseEngineProperty::maxAngularAccel>,
                              PropertyRow<"EngineSound", &ImpulseEngineProperty::engineSound>>;

    void Fields(Record& record) override;
    void WriteInit(RKFileStream& stream, const char* variable) override;
};
