#pragma once

#include "engine/images/NiImage.h"
#include "models/ColorRamp.h"

#include <vector>

class NiAVObject;

// The light maps or glow maps of a part of a model, whose pixels are rewritten through a ColorRamp.
//
// Images are shared by all copies of a model, so the part is given images of its own. The shared ones stay untouched,
// and every rewrite starts from them.
class DimmableTextures {
public:
    DimmableTextures() = default;
    // Takes one map of each shape: its dark map, else its glow-alpha map, else its glow map. The part may be null.
    explicit DimmableTextures(NiAVObject* part);

    void RemapColor(const ColorRamp& ramp);
    void RemapAlpha(const ColorRamp& ramp);

private:
    struct TexturePair {
        NiPointer<NiImage> original, live;
    };
    NiImage* GetLiveImage(NiImage& image);
    template <class Remap> void Rewrite(Remap remap);

    std::vector<TexturePair> pairs;
};
