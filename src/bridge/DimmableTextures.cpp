/*
 * Gives a model part its own copies of its light or glow images and recomputes their pixels
 * through a ramp on request. The constructor swaps the copies into the texture properties and
 * keeps each beside its source. Remaps read the source and write the copy, so they do not add up.
 */
#include "bridge/DimmableTextures.h"

#include "engine/images/NiRawImageData.h"
#include "models/ModelTree.h"

#include <algorithm>

static NiPointer<NiImage>* FindDimmableMap(NiMultiTextureProperty& textures)
{
    using enum NiMultiTextureProperty::Slot;
    for (const auto slot : {DARK, GLOW_ALPHA, GLOW}) {
        NiPointer<NiImage>& image = textures.maps[slot].image;
        // An image without pixels has nothing to rewrite, and a glow-alpha map without alpha does
        // not count; the search then goes on to the next slot.
        if (image && !image->GetPixels().empty() && (slot != GLOW_ALPHA || image->HasAlpha()))
            return &image;
    }
    return nullptr;
}

DimmableTextures::DimmableTextures(NiAVObject* part)
{
    ForEachObject(part, [this](NiAVObject& object) {
        auto* textures = object.GetProperty<NiMultiTextureProperty>();
        if (NiPointer<NiImage>* image = textures ? FindDimmableMap(*textures) : nullptr)
            *image = GetLiveImage(**image);
    });
}

NiImage* DimmableTextures::GetLiveImage(NiImage& image)
{
    // When a shared property is met a second time, its slot already holds the live image, which
    // must not be copied again. Two properties with the same original get one live image between
    // them.
    for (const TexturePair& pair : pairs)
        if (pair.original == &image || pair.live == &image) // shapes may share a property
            return pair.live;
    const auto format = image.HasAlpha() ? NiRawImageData::FORMAT_RGBA : NiRawImageData::FORMAT_RGB;
    NiRawImageData pixels(format, image.GetWidth(), image.GetHeight());
    std::ranges::copy(image.GetPixels(), pixels.GetRow(0));
    const NiPointer<NiImage> live = NiImage::Create(std::move(pixels), image.HasMipMaps());
    live->SetFileName(image.GetFileName());
    return pairs.emplace_back(&image, live).live;
}

template <class Remap> void DimmableTextures::Rewrite(Remap remap)
{
    for (const TexturePair& pair : pairs) {
        const std::span<const std::uint8_t> from = pair.original->GetPixels();
        std::uint8_t* const to = pair.live->GetPixels().data();
        for (std::size_t i = 0; i < from.size(); i += 4)
            remap(from.data() + i, to + i);
        pair.live->Changed();
    }
}

void DimmableTextures::RemapColor(const ColorRamp& ramp)
{
    Rewrite([&ramp](const std::uint8_t* from, std::uint8_t* to) {
        const std::uint8_t red = ramp[from[0]], green = ramp[from[1]], blue = ramp[from[2]];
        to[0] = red, to[1] = green, to[2] = blue;
    });
}

void DimmableTextures::RemapAlpha(const ColorRamp& ramp)
{
    // Just the fourth byte is written here, and RemapColor writes the other three, so neither
    // undoes the other.
    Rewrite([&ramp](const std::uint8_t* from, std::uint8_t* to) { to[3] = ramp[from[3]]; });
}
