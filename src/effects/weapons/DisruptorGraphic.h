#pragma once

#include "effects/scene/RKFuzzyTriShape.h"

// A bolt in flight: two nested glowing teardrops with soft edges, centred on the origin, their common head toward +y.
class DisruptorGraphic : public RKFuzzyTriShape {
    NI_CLASS(DisruptorGraphic, RKFuzzyTriShape)

    // `width` is the greatest radius. The inner drop's size is given as fractions of the outer one's.
    DisruptorGraphic(const NiColorA& outerColor, const NiColorA& innerColor, int segments, float length, float width,
                     float innerWidthScale, float innerLengthScale);
};
