/*
 * Gives warp engines a class of their own without adding values to those of a powered subsystem.
 */
#pragma once

#include "ships/properties/PoweredSubsystemProperty.h"

// Describes the warp engine system.
class WarpEngineProperty : public PoweredSubsystemProperty {
    RK_CLASS(WarpEngineProperty, PoweredSubsystemProperty, CT_WARP_ENGINE_PROPERTY, Creatable{})
    using PoweredSubsystemProperty::PoweredSubsystemProperty;
};
