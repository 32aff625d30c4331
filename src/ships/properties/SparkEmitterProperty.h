#pragma once

#include "ships/properties/EffectEmitterProperty.h"

// A point at which sparks fly from a damaged ship.
class SparkEmitterProperty : public EffectEmitterProperty {
    RK_CLASS(SparkEmitterProperty, EffectEmitterProperty, CT_SPARK_EMITTER_PROPERTY, Creatable{})
    using EffectEmitterProperty::EffectEmitterProperty;
};
