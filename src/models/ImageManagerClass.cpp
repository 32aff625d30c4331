/*
 * Looks images up by the requested name and loads missing ones from the folder of the current
 * detail, or else under the name as given. Images with the default mip-map setting go through the
 * models' texture map, so that both use one copy. A size cap that follows the detail is passed to
 * the renderer, whichever of the two is set first.
 */
#include "models/ImageManagerClass.h"

#include "engine/renderer/NiRenderer.h"
#include "models/RKModelManager.h"
#include "platform/files/Path.h"

// Never deleted, so it still exists while other static objects are destroyed at exit.
ImageManagerClass& g_kImageManager = *new ImageManagerClass;

const char* ImageManagerClass::FolderOfDetail(int level)
{
    static constexpr const char* folders[] = {"Low", "Medium", "High"};
    return level >= LOW && level <= HIGH ? folders[level] : "";
}

std::string ImageManagerClass::PathInDetail(std::string_view path, int level)
{
    const std::string folder = FolderOfDetail(level);
    if (folder.empty())
        return std::string(path);
    const std::size_t name = path.rfind('/') + 1; // 0 when there is no slash
    return std::string(path.substr(0, name)) + folder + "/" + std::string(path.substr(name));
}

std::string ImageManagerClass::FindDetailPath(std::string_view path) const { return PathInDetail(path, detail); }

NiImage* ImageManagerClass::GetImage(const char* fileName, bool load, bool mipMaps)
{
    if (!fileName || !*fileName)
        return nullptr;
    // The first load decides: a later request with another value of mipMaps gets the same image.
    if (const NiPointer<NiImage>* known = images.Find(fileName))
        return *known;
    const NiPointer<NiImage> image = load ? Load(fileName, mipMaps && AreMipMapsEnabled()) : nullptr;
    // A failure is not remembered, so the next request tries the file again.
    if (image)
        images[fileName] = image;
    return image;
}

// A hull's glow texture, for example, is also the one that its model is drawn with.
static NiPointer<NiImage> ReadOrShare(const std::string& file, bool mipMaps)
{
    // An image with the other setting stays out of the shared map, where a model could pick it up.
    if (mipMaps != NiImage::GetMipMapDefault()) // the models' textures follow the default
        return NiImage::CreateInBackground(file, mipMaps);
    NiTextureMap& shared = g_kModelManager.GetSharedTextures();
    const std::string path = ResolvePath(file);
    if (const auto known = shared.find(path); known != shared.end())
        return known->second;
    const NiPointer<NiImage> image = NiImage::CreateInBackground(file);
    if (image)
        shared[path] = image;
    return image;
}

// Without mip-maps an image cannot be halved well: one that is too large comes from a lower detail.
NiPointer<NiImage> ImageManagerClass::Load(const std::string& fileName, bool mipMaps) const
{
    // 0 stands for no limit, used with mip-maps or without a renderer.
    const int largest = mipMaps || !renderer ? 0 : renderer->GetLargestTextureSize();
    // If the largest size is 256, a "High" image 512 wide is passed over for the "Medium" one.
    // "Low" is accepted at whatever size. A level without the file ends the search with the plain
    // name.
    for (int level = detail;; --level) {
        const NiPointer<NiImage> image = ReadOrShare(PathInDetail(fileName, level), mipMaps);
        if (!image)
            return ReadOrShare(fileName, mipMaps);
        if (!largest || level <= LOW || (image->GetWidth() <= largest && image->GetHeight() <= largest))
            return image;
    }
}

void ImageManagerClass::SetImageDetail(int level)
{
    detail = level;
    // A level outside the range is still stored: files are then loaded as named, and the size cap
    // stays as it was.
    if (level < LOW || level > HIGH)
        return;
    sizeCap = level == LOW ? 128 : level == MEDIUM ? 256 : 0;
    ApplySizeCap();
}

void ImageManagerClass::SetDefaultTextureFilterQuality(int quality)
{
    if (quality >= 0 && quality <= 2)
        filterMode = quality;
}

void ImageManagerClass::FreeAll() { images.Clear(); }

void ImageManagerClass::SetRenderer(NiRenderer* renderer_)
{
    renderer = renderer_;
    ApplySizeCap();
}

void ImageManagerClass::ApplySizeCap()
{
    if (renderer)
        renderer->SetTextureSizeCap(sizeCap);
    // Textures uploaded under the previous cap have to go to the renderer once more.
    g_kModelManager.UploadTexturesAgain();
}
