#pragma once

#include "ships/properties/PositionOrientationProperty.h"

// A point on the model at which scripts attach an effect.
class EffectEmitterProperty : public PositionOrientationProperty {
    RK_CLASS(EffectEmitterProperty, PositionOrientationProperty, CT_EFFECT_EMITTER_PROPERTY, Creatable{})
    using PositionOrientationProperty::PositionOrientationProperty;
};
