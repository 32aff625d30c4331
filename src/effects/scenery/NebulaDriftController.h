#pragma once

#include "effects/EffectRandom.h"
#include "engine/animation/NiTimeController.h"

// Makes wisps drift past a camera in a nebula. Its target is an RKFuzzyClusterInnerGeom whose parent follows the
// camera. The cloud keeps its position in the world and turns slowly; before the camera gets near its wall, it fades
// out and comes back ahead.
class NebulaDriftController : public NiTimeController {
public:
    static constexpr float CLOUD_RADIUS = 14;

    NebulaDriftController() { ChooseSpin(); }

    void Update(float time) override;

protected:
    bool AcceptsTarget(const NiAnimatable& candidate) const override;

private:
    void ChooseSpin();

    EffectNoise noise{CLOUD_RADIUS};
    NiMatrix3 startRotation;
    NiPoint3 axis;
    float turnSpeed = 0; // radians a second
    NiPoint3 lastParentPosition;
    float fadeInStart = LOWEST_TIME;
};
