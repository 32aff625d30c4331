#pragma once

#include "engine/animation/NiKeyframeData.h"
#include "engine/animation/NiTimeController.h"

// Keyframe animation of a scene object's local rotation, translation and scale, as far as the data has keys for them.
class NiKeyframeController : public NiTimeController {
    NI_CLASS(NiKeyframeController, NiTimeController)

    NiKeyframeData* GetData() const { return data; }
    // Sets low and high key time to those of the keys; without data both are 0.
    void SetData(NiKeyframeData* data_);

    void Update(float time) override;
    NiPointer<NiObject> CreateClone(NiCloneMap& copies) const override;
    void Fields(NiStream& stream) override;

protected:
    void CopyMembers(const NiKeyframeController& original, NiCloneMap& copies);

private:
    NiPointer<NiKeyframeData> data;
    std::size_t lastRotation = 0, lastPosition = 0, lastScale = 0; // hints
};
