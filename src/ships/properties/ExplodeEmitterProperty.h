#pragma once

#include "ships/properties/EffectEmitterProperty.h"

// A point at which explosions break out of a dying ship.
class ExplodeEmitterProperty : public EffectEmitterProperty {
    RK_CLASS(ExplodeEmitterProperty, EffectEmitterProperty, CT_EXPLODE_EMITTER_PROPERTY, Creatable{})
    using EffectEmitterProperty::EffectEmitterProperty;
};
