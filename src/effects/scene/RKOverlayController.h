#pragma once

#include "engine/images/NiImage.h"
#include "framework/faces/FaceTexture.h"
#include "platform/Background.h"

#include <map>
#include <memory>
#include <vector>

// A variant of a texture, stored as the runs of pixels in which it differs. Its file is read in the background: a
// caller's seven faces would hold up the frame in which a mission begins.
class RKOverlayImage : public NiObject {
    NI_CLASS(RKOverlayImage, NiObject)

    using Pixels = std::vector<std::uint8_t>; // RGBA

    // The path is one that ResolvePath has returned. A file that is broken or has another size differs in nothing.
    RKOverlayImage(std::shared_ptr<const Pixels> base, std::string path);

    void WriteInto(std::span<std::uint8_t> image);
    void EraseFrom(std::span<std::uint8_t> image, std::span<const std::uint8_t> base);

private:
    struct Run {
        std::uint32_t start, length; // bytes
    };
    struct Differences {
        std::vector<Run> runs;
        Pixels pixels; // run after run
    };
    static Differences Read(const Pixels& base, const std::string& path);
    const Differences& Get();

    Background::Task<Differences> reading;
    Differences differences;
};

// Animates a face by writing named variants (mouth shapes, closed eyes) into its texture. Showing one allocates nothing
// and reads no file, once it has been read in the background.
class RKOverlayController : public FaceTexture {
    NI_CLASS(RKOverlayController, FaceTexture)

    // Makes the target: a private copy of the texture or, without one, of the file. Loaded textures are shared, and two
    // crewmen must not speak with one mouth. The caller puts the result into the model. Null when there are no pixels
    // to copy; nothing has changed then.
    NiImage* GetPixelData(const NiImage* texture, const char* fileName);

    // Replaces a variant of the same name. Null without a target, and if there is no such file or it has another size.
    RKOverlayImage* AddImage(const char* name, const char* fileName);

    void Apply() override;
    void SetImage(const char* name) override;
    void UpdateTarget() override;

private:
    NiPointer<NiImage> target;
    std::shared_ptr<const RKOverlayImage::Pixels> base;
    std::map<std::string, NiPointer<RKOverlayImage>, std::less<>> overlays;
    std::vector<NiPointer<RKOverlayImage>> written; // into the target since it was last plain
};
