#pragma once

#include "engine/images/NiImage.h"
#include "framework/containers/HashMap.h"

#include <string>
#include <string_view>

class NiRenderer;

// The texture cache for code that builds its own geometry. Each file is read once: with mip-maps, an image is shared
// with the models, and stays until their textures are freed too.
//
// Textures come in three sizes: "a/b.tga" is looked for as "a/High/b.tga", "a/Medium/b.tga" or "a/Low/b.tga", by the
// player's texture detail, then as given. An image reports the name under which it was found. The cache is keyed by the
// exact name requested, so a change of detail affects only later loads.
class ImageManagerClass {
public:
    static constexpr NiRTTI ms_RTTI{"ImageManagerClass"};

    // The cache keeps the image; hold it in an NiPointer to outlast `FreeAll`. Null when there is none, and when it is
    // not here yet and may not be loaded.
    NiImage* GetImage(const char* fileName, bool load = true, bool mipMaps = true);

    enum Detail { LOW, MEDIUM, HIGH };
    void SetImageDetail(int level);
    std::string FindDetailPath(std::string_view path) const; // as it stands for a level that has no folder

    void EnableMipMaps(bool on) { NiImage::SetMipMapDefault(on); } // for images loaded later
    bool AreMipMapsEnabled() const { return NiImage::GetMipMapDefault(); }

    // 0 to 2, lowest to highest: the filter that texture maps made by the program get.
    void SetDefaultTextureFilterQuality(int quality);
    int GetDefaultFilterMode() const { return filterMode; }

    void FreeAll();
    // Null while there is none. A new one gets the size cap of the present detail.
    void SetRenderer(NiRenderer* renderer_);

private:
    static const char* FolderOfDetail(int level);
    static std::string PathInDetail(std::string_view path, int level);
    NiPointer<NiImage> Load(const std::string& fileName, bool mipMaps) const;
    void ApplySizeCap();

    NiRenderer* renderer = nullptr;
    int detail = HIGH;
    int sizeCap = 0; // texels a side, 0 for none
    int filterMode = 2;
    HashMap<std::string, NiPointer<NiImage>> images;
};

extern ImageManagerClass& g_kImageManager;
