/*
 * Makes images from files or from raw pixels and shrinks pixels for upload. The direct way decodes
 * at once and takes over the buffer without copying it. The background way reads just the size,
 * starts a task and leaves it to the first access to the pixels to collect the result.
 */
#include "engine/images/NiImage.h"

#include "platform/files/File.h"
#include "platform/files/Path.h"

#include <algorithm>

static bool mipMapDefault = false;

void NiImage::SetMipMapDefault(bool on) { mipMapDefault = on; }
bool NiImage::GetMipMapDefault() { return mipMapDefault; }

NiImage::NiImage(int width, int height, bool hasAlpha)
{
    contents.width = width, contents.height = height;
    contents.hasAlpha = hasAlpha;
}
NiImage::NiImage(std::string fileName_) : fileName(std::move(fileName_)) {}

NiPointer<NiImage> NiImage::Create(const std::string& fileName, bool mipMaps)
{
    const NiPointer<NiRawImageData> pixels = NiRawImageData::Read(fileName);
    if (!pixels)
        return nullptr;
    NiPointer<NiImage> image = Create(std::move(*pixels), mipMaps);
    image->fileName = fileName;
    return image;
}

NiPointer<NiImage> NiImage::CreateInBackground(const std::string& fileName, bool mipMaps)
{
    File file(fileName, File::Mode::READ);
    if (!file.IsOpen())
        return nullptr;
    NiRawImageData::Contents size = NiRawImageData::ReadSize(file);
    // Width 0 means that the start of the file was not accepted.
    if (!size.width)
        return Create(fileName, mipMaps); // says what is wrong
    NiPointer<NiImage> image = new NiImage(fileName);
    image->hasMipMaps = mipMaps && mipMapDefault;
    // Known from the header, so `GetWidth` and `GetHeight` need not wait. If decoding fails, this
    // size remains, without pixels.
    image->contents = std::move(size);
    // The path is resolved here and captured by value; the task touches neither this image nor the
    // caller's string.
    image->loading = Background::Task<NiRawImageData::Contents>(
        [path = ResolvePath(fileName)] { return NiRawImageData::ReadContents(path); });
    return image;
}

NiPointer<NiImage> NiImage::Create(NiRawImageData&& pixels, bool mipMaps)
{
    // Must come first, since an image's pixels have 4 bytes. Size and format are then read before
    // `TakePixels` sets the size to 0.
    pixels.ExpandPalette();
    NiPointer<NiImage> image =
        new NiImage(pixels.GetWidth(), pixels.GetHeight(), pixels.GetFormat() == NiRawImageData::FORMAT_RGBA);
    image->hasMipMaps = mipMaps && mipMapDefault;
    image->contents.pixels = pixels.TakePixels();
    return image;
}

// Averages blocks of 2 by 2 pixels. An image of 5 by 3 becomes 2 by 1, and the odd last column and
// row are left out. Width and height are updated for the caller, so calls can be repeated until
// the size fits.
std::unique_ptr<std::uint8_t[]> NiImage::Halve(const std::uint8_t* from, int& width, int& height)
{
    const int halfWidth = std::max(1, width / 2), halfHeight = std::max(1, height / 2);
    // At a width or height of 1 the distance is 0, so the pixel stands in for its missing
    // neighbour and nothing is read past the edge.
    const int right = width > 1 ? 4 : 0, down = height > 1 ? width * 4 : 0; // from a pixel to its neighbours
    auto half = std::make_unique_for_overwrite<std::uint8_t[]>(static_cast<std::size_t>(halfWidth) *
                                                               static_cast<std::size_t>(halfHeight) * 4);
    std::uint8_t* to = half.get();
    for (int y = 0; y < halfHeight; ++y) {
        const std::uint8_t* p = from + static_cast<std::ptrdiff_t>(y) * 2 * down;
        // Adding 2 before the division rounds to nearest: 1, 2, 2 and 2 sum to 7 and give 2
        // instead of 1.
        for (int x = 0; x < halfWidth; ++x, p += 2 * right)
            for (int c = 0; c < 4; ++c)
                *to++ = static_cast<std::uint8_t>((p[c] + p[right + c] + p[down + c] + p[right + down + c] + 2) / 4);
    }
    width = halfWidth, height = halfHeight;
    return half;
}
