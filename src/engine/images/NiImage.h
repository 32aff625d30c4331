#pragma once

#include "engine/images/NiRawImageData.h"
#include "engine/objects/NiObject.h"
#include "engine/objects/NiRevision.h"
#include "engine/renderer/NiRendererData.h"
#include "platform/Background.h"

#include <memory>
#include <span>
#include <string>
#include <unordered_map>

// An image and its texture in one: 8-bit RGBA pixels, top row first. The pixels stay in memory and may be written;
// after `Changed` they are uploaded to the GPU again at the next draw.
//
// An image may have no pixels: the texture of a render target has none, and neither has an image that a model names but
// whose file is missing or broken. The latter is drawn white and keeps its name, so that it can still be replaced by
// it.
class NiImage : public NiObject {
    NI_CLASS(NiImage, NiObject)

    // Reads a Targa or PNG file. Null when there is none or it is broken; a broken one is named in the debugger output.
    // Mip-maps are made when both this flag and the global default ask for them.
    static NiPointer<NiImage> Create(const std::string& fileName, bool mipMaps = true);
    // The same, but the file is decoded in the background: only the first call that needs the pixels waits for them.
    // Null when there is no such file or it is no image; damage that shows only later leaves the image without pixels.
    static NiPointer<NiImage> CreateInBackground(const std::string& fileName, bool mipMaps = true);
    static NiPointer<NiImage> Create(NiRawImageData&& pixels, bool mipMaps = false);
    bool IsDecoded() const { return !loading || loading.IsDone(); } // else the next call waits
    // Without pixels.
    NiImage(int width, int height, bool hasAlpha);
    explicit NiImage(std::string fileName);

    static void SetMipMapDefault(bool on); // for images made from then on; off at start
    static bool GetMipMapDefault();

    // Folder and name as the program asked for it; empty for an image made in memory.
    const std::string& GetFileName() const { return fileName; }
    void SetFileName(std::string name) { fileName = std::move(name); }

    int GetWidth() const { return contents.width; } // of the file, whatever size is uploaded
    int GetHeight() const { return contents.height; }
    bool HasAlpha() const { return Get().hasAlpha; }
    bool HasMipMaps() const { return hasMipMaps; }

    std::span<std::uint8_t> GetPixels() { return {Get().pixels.get(), GetByteCount()}; }
    std::span<const std::uint8_t> GetPixels() const { return {Get().pixels.get(), GetByteCount()}; }
    void Changed() { revision.Raise(); }
    NiRevision GetRevision() const { return revision; }

    // Interface images are uploaded at full size; others are halved until they fit the renderer's cap.
    void SetIgnoresSizeCap(bool ignores) { ignoresSizeCap = ignores; }
    bool IgnoresSizeCap() const { return ignoresSizeCap; }
    // Downsamples RGBA pixels to half their width and height (at least 1 each), for textures that exceed the cap.
    static std::unique_ptr<std::uint8_t[]> Halve(const std::uint8_t* pixels, int& width, int& height);

    mutable std::unique_ptr<NiRendererData> rendererData;

private:
    NiImage() = default;
    const NiRawImageData::Contents& Get() const
    {
        if (loading)
            if (NiRawImageData::Contents decoded = loading.Take(); decoded.pixels)
                contents = std::move(decoded);
        return contents;
    }
    std::size_t GetByteCount() const { return contents.pixels ? contents.GetByteCount() : 0; }

    std::string fileName;
    bool hasMipMaps = false, ignoresSizeCap = false;
    NiRevision revision;
    mutable NiRawImageData::Contents contents;
    mutable Background::Task<NiRawImageData::Contents> loading;
};

// Texture cache, keyed by resolved path: a file that several models name is read once.
using NiTextureMap = std::unordered_map<std::string, NiPointer<NiImage>>;
