#pragma once

#include "engine/animation/NiKey.h"
#include "engine/animation/NiTimeController.h"

#include <vector>

// A visibility track. Clones share it.
class NiVisData : public NiObject {
    NI_CLASS(NiVisData, NiObject)

    std::vector<NiVisKey> keys;

    void Fields(NiStream& stream) override;
};

// Shows and hides a scene object.
class NiVisController : public NiTimeController {
    NI_CLASS(NiVisController, NiTimeController)

    NiVisData* GetData() const { return data; }
    // Sets low and high key time to those of the keys; without data both are 0.
    void SetData(NiVisData* data_);

    void Update(float time) override;
    NiPointer<NiObject> CreateClone(NiCloneMap& copies) const override;
    void Fields(NiStream& stream) override;

protected:
    void CopyMembers(const NiVisController& original, NiCloneMap& copies);

private:
    NiPointer<NiVisData> data;
    std::size_t lastKey = 0; // a hint
};
