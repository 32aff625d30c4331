#pragma once

#include "engine/images/NiImage.h"
#include "framework/faces/FaceTexture.h"

#include <map>
#include <vector>

// A variant of a texture, stored as the runs of pixels in which it differs.
class RKOverlayImage : public NiObject {
    NI_CLASS(RKOverlayImage, NiObject)

    // Both are RGBA pixels, and equally many.
    RKOverlayImage(std::span<const std::uint8_t> base, std::span<const std::uint8_t> variant);

    void WriteInto(std::span<std::uint8_t> image) const;
    void EraseFrom(std::span<std::uint8_t> image, std::span<const std::uint8_t> base) const;

private:
    struct Run {
        std::uint32_t start, length; // bytes
    };
    std::vector<Run> runs;
    std::vector<std::uint8_t> pixels; // run after run
};

// Animates a face by writing named variants (mouth shapes, closed eyes) into its texture. Showing one allocates nothing
// and reads no file.
class RKOverlayController : public FaceTexture {
    NI_CLASS(RKOverlayController, FaceTexture)

    // Makes the target: a private copy of the texture or, without one, of the file. Loaded textures are shared, and two
    // crewmen must not speak with one mouth. The caller puts the result into the model. Null when there are no pixels
    // to copy; nothing has changed then.
    NiImage* GetPixelData(const NiImage* texture, const char* fileName);

    // Replaces a variant of the same name. Null without a target, and if the file cannot be read or has another size.
    RKOverlayImage* AddImage(const char* name, const char* fileName);

    void Apply() override;
    void SetImage(const char* name) override;
    void UpdateTarget() override;

private:
    NiPointer<NiImage> target;
    std::vector<std::uint8_t> base;
    std::map<std::string, NiPointer<RKOverlayImage>, std::less<>> overlays;
    std::vector<NiPointer<RKOverlayImage>> written; // into the target since it was last plain
};
