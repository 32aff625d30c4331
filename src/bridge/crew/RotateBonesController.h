#pragma once

#include "bridge/crew/BoneStateController.h"

// Keeps a character's upper body from ever standing quite still: head and spine sway by a degree and the shoulders
// lift, each after a random pause. Its target is the model's RKAnimNode; it puts a BoneStateController on each of these
// bones that the model has.
class RotateBonesController : public NiTimeController {
    NI_CLASS(RotateBonesController, NiTimeController)

    void SetTarget(NiAnimatable* model) override;
    void Start(float time) override;
    void StartNow(); // at the present game time
    void Stop() override;
    void Update(float time) override;

    NiPointer<NiObject> CreateClone(NiCloneMap& copies) const override; // without bones

private:
    std::vector<NiPointer<BoneStateController>> bones;
};
