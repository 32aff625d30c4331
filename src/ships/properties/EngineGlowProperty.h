#pragma once

#include "framework/properties/RKModelProperty.h"

// Names a glowing part of the engines. It has no values of its own.
class EngineGlowProperty : public RKModelProperty {
    RK_CLASS(EngineGlowProperty, RKModelProperty, CT_ENGINE_GLOW_PROPERTY, Creatable{})
    using RKModelProperty::RKModelProperty;
};
