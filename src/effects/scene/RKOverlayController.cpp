/*
 * Shows variants of a texture by patching the pixels that differ. GetPixelData makes the private
 * target and a copy of its plain pixels, which AddImage needs for comparing. For each change of
 * face, Apply puts the plain pixels back, SetImage writes one or more variants, and UpdateTarget
 * reports the change to the image.
 */
#include "effects/scene/RKOverlayController.h"

#include "engine/images/NiRawImageData.h"
#include "platform/files/File.h"
#include "platform/files/Path.h"

#include <algorithm>

RKOverlayImage::RKOverlayImage(std::shared_ptr<const Pixels> base, std::string path)
    : reading([base = std::move(base), path = std::move(path)] { return Read(*base, path); })
{}

RKOverlayImage::Differences RKOverlayImage::Read(const Pixels& base, const std::string& path)
{
    // Pixels are compared at equal offsets, and the offsets are later used on the target, so
    // another byte count must yield no runs.
    const NiRawImageData::Contents variant = NiRawImageData::ReadContents(path);
    if (!variant.pixels || variant.GetByteCount() != base.size())
        return {};
    Differences found;
    constexpr std::uint32_t pixelSize = 4;
    for (std::uint32_t at = 0; at < base.size(); at += pixelSize) {
        const std::span pixel(&variant.pixels[at], pixelSize);
        if (std::ranges::equal(pixel, std::span(&base[at], pixelSize)))
            continue;
        // If pixels 2, 3 and 7 differ, the runs are {8, 8} and {28, 4}, and 12 bytes are stored.
        if (found.runs.empty() || found.runs.back().start + found.runs.back().length != at)
            found.runs.push_back({at, 0});
        found.runs.back().length += pixelSize;
        found.pixels.insert(found.pixels.end(), pixel.begin(), pixel.end());
    }
    return found;
}

const RKOverlayImage::Differences& RKOverlayImage::Get()
{
    if (reading)
        differences = reading.Take();
    return differences;
}

void RKOverlayImage::WriteInto(std::span<std::uint8_t> image)
{
    // The stored pixels have no gaps, so the source moves on by run lengths while the target is
    // addressed by run starts.
    const std::uint8_t* from = Get().pixels.data();
    for (const Run& run : Get().runs) {
        std::copy_n(from, run.length, &image[run.start]);
        from += run.length;
    }
}

void RKOverlayImage::EraseFrom(std::span<std::uint8_t> image, std::span<const std::uint8_t> base)
{
    for (const Run& run : Get().runs)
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
    const std::span<const std::uint8_t> pixels = texture->GetPixels();
    if (base && base->size() != pixels.size())
        overlays.clear(); // their runs would not fit
    // The new target starts out plain, so there is nothing to erase from it.
    written.clear();
    base = std::make_shared<const RKOverlayImage::Pixels>(pixels.begin(), pixels.end());

    NiRawImageData copy(texture->HasAlpha() ? NiRawImageData::FORMAT_RGBA : NiRawImageData::FORMAT_RGB,
                        texture->GetWidth(), texture->GetHeight());
    std::ranges::copy(pixels, copy.GetRow(0));
    const NiPointer<NiImage> created = NiImage::Create(std::move(copy), texture->HasMipMaps());
    created->SetFileName(texture->GetFileName());
    return target = created;
}

RKOverlayImage* RKOverlayController::AddImage(const char* name, const char* fileName)
{
    if (!target || !name || !fileName)
        return nullptr;
    File file(fileName, File::Mode::READ);
    // Only the size is read here; the pixels follow in the background.
    const NiRawImageData::Contents size = file.IsOpen() ? NiRawImageData::ReadSize(file) : NiRawImageData::Contents();
    if (size.width != target->GetWidth() || size.height != target->GetHeight())
        return nullptr;
    return overlays[name] = new RKOverlayImage(base, ResolvePath(fileName));
}

void RKOverlayController::Apply()
{
    // Overlapping variants can be erased in any order, since each run goes back to the plain
    // pixels.
    for (const auto& overlay : written)
        overlay->EraseFrom(target->GetPixels(), *base);
    written.clear();
}

void RKOverlayController::SetImage(const char* name)
{
    const auto found = name ? overlays.find(name) : overlays.end();
    if (found == overlays.end())
        return;
    found->second->WriteInto(target->GetPixels());
    // This reference keeps a variant erasable even if AddImage replaces it while it is shown.
    written.push_back(found->second);
}

void RKOverlayController::UpdateTarget()
{
    if (target)
        target->Changed();
}
