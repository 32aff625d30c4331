#pragma once

#include "ships/properties/EffectEmitterProperty.h"

// A point at which smoke trails from a damaged ship.
class SmokeEmitterProperty : public EffectEmitterProperty {
    RK_CLASS(SmokeEmitterProperty, EffectEmitterProperty, CT_SMOKE_EMITTER_PROPERTY, Creatable{})
    using EffectEmitterProperty::EffectEmitterProperty;
};
