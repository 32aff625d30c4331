#pragma once

#include "engine/animation/NiFloatController.h"

// Animates the dimmer of a light from a track of keys, as for the bridge's alert lights. Model files may carry it.
class RKDimmerController : public NiFloatController {
    NI_CLASS(RKDimmerController, NiFloatController)

    static void RegisterLoader(); // once, before a model file is read

    NiPointer<NiObject> CreateClone(NiCloneMap& copies) const override;

protected:
    bool AcceptsTarget(const NiAnimatable& candidate) const override;
    void Apply(float value) override;
};
