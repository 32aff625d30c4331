#pragma once

#include "engine/animation/NiKey.h"
#include "engine/objects/NiObject.h"

#include <vector>

// The keys that move one object; each kind may be missing. Shared by clones.
class NiKeyframeData : public NiObject {
    NI_CLASS(NiKeyframeData, NiObject)

    std::vector<NiRotKey> rotations;
    std::vector<NiPosKey> positions;
    std::vector<NiFloatKey> scales;

    NiPointer<NiKeyframeData> Copy() const; // for who changes the keys

    void Fields(NiStream& stream) override;
};
