#include "effects/scene/RKOverlayController.h"

#include "engine/images/NiRawImageData.h"

#include <algorithm>

RKOverlayImage::RKOverlayImage(std::span<const std::uint8_t> base, std::span<const std::uint8_t> variant)
{
    constexpr std::uint32_t pixelSize = 4;
    for (std::uint32_t at = 0; at < base.size(); at += pixelSize) {
        const auto pixel = variant.subspan(at, pixelSize);
        if (std::ranges::equal(pixel, base.subspan(at, pixelSize)))
            continue;
        if (runs.empty() || runs.back().start + runs.back().length != at)
            runs.push_back({at, 0});
        runs.back().length += pixelSize;
        pixels.insert(pixels.end(), pixel.begin(), pixel.end());
    }
}

void RKOverlayImage::WriteInto(std::span<std::uint8_t> image) const
{
    const std::uint8_t* from = pixels.data();
    for (const Run& run : runs) {
        std::copy_n(from, run.length, &image[run.start]);
        from += run.length;
    }
}

void RKOverlayImage::EraseFrom(std::span<std::uint8_t> image, std::span<const std::uint8_t> base) const
{
    for (const Run& run : runs)
        std::copy_n(&base[run.start], run.length, &image[run.start]);
}

NiImage* RKOverlayController::GetPixelData(const NiImage* texture, const char* fileName)
{
    NiPointer<NiImage> loaded;
    if (!texture || texture->GetPixels().empty()) {
        const char* const file = texture ? texture->GetFileName().c_str() : fileName;
        loaded = file ? NiImage::Create(file) : nullptr;
        if (!loaded)
            return nullptr;
        texture = loaded;
    }
    if (base.size() != texture->GetPixels().size())
        overlays.clear(); // their runs would not fit
    written.clear();
    base.assign(texture->GetPixels().begin(), texture->GetPixels().end());

    NiRawImageData copy(texture->HasAlpha() ? NiRawImageData::FORMAT_RGBA : NiRawImageData::FORMAT_RGB,
                        texture->GetWidth(), texture->GetHeight());
    std::ranges::copy(base, copy.GetRow(0));
    const NiPointer<NiImage> created = NiImage::Create(std::move(copy), texture->HasMipMaps());
    created->SetFileName(texture->GetFileName());
    return target = created;
}

RKOverlayImage* RKOverlayController::AddImage(const char* name, const char* fileName)
{
    const NiPointer<NiImage> variant = target && name && fileName ? NiImage::Create(fileName) : nullptr;
    if (!variant || variant->GetWidth() != target->GetWidth() || variant->GetHeight() != target->GetHeight())
        return nullptr;
    return overlays[name] = new RKOverlayImage(base, variant->GetPixels());
}

void RKOverlayController::Apply()
{
    for (const auto& overlay : written)
        overlay->EraseFrom(target->GetPixels(), base);
    written.clear();
}

void RKOverlayController::SetImage(const char* name)
{
    const auto found = name ? overlays.find(name) : overlays.end();
    if (found == overlays.end())
        return;
    found->second->WriteInto(target->GetPixels());
    written.push_back(found->second);
}

void RKOverlayController::UpdateTarget()
{
    if (target)
        target->Changed();
}
