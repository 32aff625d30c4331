#pragma once

#include "engine/images/NiImage.h"

#include <array>
#include <vector>

class NiAVObject;

// The light maps or glow maps of a part of a model, whose pixels are rewritten through a lookup table.
//
// Images are shared by all copies of a model, so the part is given images of its own. The shared ones stay untouched,
// and every rewrite starts from them.
class DimmableTextures {
public:
    using Table = std::array<std::uint8_t, 256>; // the new value of a channel by its original value
    static Table MakeLinearTable(float factor);  // 0 to 1
    static Table MakeGammaTable(float level);    // 1 changes nothing; less darkens all but the brightest values

    DimmableTextures() = default;
    // Takes one map of each shape: its dark map, else its glow-alpha map, else its glow map. The part may be null.
    explicit DimmableTextures(NiAVObject* part);

    void RemapColor(const Table& table);
    void RemapAlpha(const Table& table);

private:
    struct TexturePair {
        NiPointer<NiImage> original, live;
    };
    NiImage* GetLiveImage(NiImage& image);
    template <class Remap> void Rewrite(Remap remap);

    std::vector<TexturePair> pairs;
};
