#pragma once

#include "engine/animation/NiKey.h"
#include "engine/objects/NiObject.h"

#include <vector>

// The keyframe tracks of one object; each may be empty. Clones share them.
class NiKeyframeData : public NiObject {
    NI_CLASS(NiKeyframeData, NiObject)

    std::vector<NiRotKey> rotations;
    std::vector<NiPosKey> positions;
    std::vector<NiFloatKey> scales;

    NiPointer<NiKeyframeData> Copy() const; // for a caller that changes the keys

    void Fields(NiStream& stream) override;
};
