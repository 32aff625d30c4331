/*
 * Adds the colour, size, timing and texture of a light to an effect emitter, and ties each value
 * to a name in `Rows`.
 */
#pragma once

#include "framework/math/RKColorA.h"
#include "framework/texts/OptionalText.h"
#include "ships/properties/EffectEmitterProperty.h"

// A running light.
class BlinkingLightProperty : public EffectEmitterProperty {
    RK_CLASS(BlinkingLightProperty, EffectEmitterProperty, CT_BLINKING_LIGHT_PROPERTY, Creatable{})
    using EffectEmitterProperty::EffectEmitterProperty;

    RKColorA color{1, 1, 1, 1};
    float radius = 0.1f;
    // With these defaults a flash lasts 1 / 3^2, about 0.11 s. Doubling the period to 6 shortens
    // it to 1 / 36, about 0.03 s.
    float period = 3, duration = 1; // flash follows flash, and each lasts duration / period^2 seconds
    OptionalText textureName;

    using Rows = PropertyRows<PropertyRow<"Color", &BlinkingLightProperty::color>,
                              PropertyRow<"Radius", &BlinkingLightProperty::radius>,
                              PropertyRow<"Period", &BlinkingLightProperty::period>,
                              PropertyRow<"Duration", &BlinkingLightProperty::duration>,
                              PropertyRow<"TextureName", &BlinkingLightProperty::textureName>>;

    void Fields(Record& record) override;
    void WriteInit(RKFileStream& stream, const char* variable) override;
};
