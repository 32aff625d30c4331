#pragma once

#include "engine/animation/NiKey.h"
#include "engine/animation/NiTimeController.h"

#include <vector>

// An animation track of floats. Clones share it.
class NiFloatData : public NiObject {
    NI_CLASS(NiFloatData, NiObject)

    std::vector<NiFloatKey> keys;

    void Fields(NiStream& stream) override;
};

// Base class of controllers that animate one float. A subclass sets it in `Apply` and adds no fields to the model file.
class NiFloatController : public NiTimeController {
    NI_CLASS(NiFloatController, NiTimeController)

    NiFloatData* GetData() const { return data; }
    // Sets low and high key time to those of the keys; without data both are 0.
    void SetData(NiFloatData* data_);

    void Update(float time) override;
    void Fields(NiStream& stream) override;

protected:
    virtual void Apply(float value) = 0;

    void CopyMembers(const NiFloatController& original, NiCloneMap& copies);

private:
    NiPointer<NiFloatData> data;
    std::size_t lastKey = 0; // a hint
};

// Drives the alpha of a material.
class NiAlphaController : public NiFloatController {
    NI_CLASS(NiAlphaController, NiFloatController)

    NiPointer<NiObject> CreateClone(NiCloneMap& copies) const override;

protected:
    bool AcceptsTarget(const NiAnimatable& candidate) const override;
    void Apply(float value) override;
};
