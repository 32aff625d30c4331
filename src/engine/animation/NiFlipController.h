#pragma once

#include "engine/animation/NiTimeController.h"
#include "engine/images/NiImage.h"

#include <vector>

// Flipbook animation: gives a texture property one image after another.
class NiFlipController : public NiTimeController {
    NI_CLASS(NiFlipController, NiTimeController)

    // Shows each for that many seconds; the key times become 0 to the end of the last one. An entry may be null.
    void SetImages(std::vector<NiPointer<NiImage>> images_, float secondsPerImage_);
    const std::vector<NiPointer<NiImage>>& GetImages() const { return images; }
    float GetSecondsPerImage() const { return secondsPerImage; }

    void Update(float time) override;
    NiPointer<NiObject> CreateClone(NiCloneMap& copies) const override;
    void Fields(NiStream& stream) override;

protected:
    bool AcceptsTarget(const NiAnimatable& candidate) const override;

    void CopyMembers(const NiFlipController& original, NiCloneMap& copies);

private:
    std::vector<NiPointer<NiImage>> images;
    float secondsPerImage = 0;
};
