/*
 * Builds a whole image file in memory and then writes it in one go. Both writers chain calls of
 * `Bytes`, whose order is the order of the fields in the file, and let `AddRows` append the
 * pixels. Rows are turned upside down there, since both formats are written bottom row first.
 */
#include "engine/images/ImageFile.h"

#include "engine/images/NiRawImageData.h"
#include "platform/files/File.h"

#include <cstring>
#include <string>
#include <vector>

namespace image_file {

// A file's bytes, little-endian.
class Bytes {
public:
    // Appends the lowest `size` bytes, lowest first, and drops the rest: 54 in 4 bytes becomes 54,
    // 0, 0, 0.
    Bytes& Add(std::uint64_t value, int size)
    {
        for (; size > 0; --size, value >>= 8)
            text += static_cast<char>(value);
        return *this;
    }
    Bytes& Add(std::string_view bytes)
    {
        text += bytes;
        return *this;
    }
    // The image's rows, bottom row first, each padded with zeros.
    Bytes& AddRows(const NiRawImageData& image, std::size_t bytesAPixel, std::size_t rowSize)
    {
        // `rowSize` must be at least `length`; the difference is the padding.
        const auto width = static_cast<std::size_t>(image.GetWidth()),
                   height = static_cast<std::size_t>(image.GetHeight());
        const std::size_t length = width * bytesAPixel;
        std::vector<std::uint8_t> rows(length * height);
        if (bytesAPixel == 4)
            image.ToBgra(rows.data());
        else
            image.ToBgr(rows.data());
        const std::size_t start = text.size();
        // `resize` fills with zeros, which leaves the padding done once the pixels are copied
        // over.
        text.resize(start + rowSize * height);
        // Of 3 rows, row 0 goes to place 2 and row 2 to place 0.
        for (std::size_t y = 0; y < height; ++y)
            std::memcpy(&text[start + (height - 1 - y) * rowSize], &rows[y * length], length);
        return *this;
    }
    bool Write(const char* fileName) const { return ReplaceFile(fileName, text); }

private:
    std::string text;
};

// Widening first lets the size calculations run in 64 bits.
static std::uint64_t Number(int value) { return static_cast<std::uint64_t>(value); }

} // namespace image_file

bool WriteTargaFile(const char* fileName, const NiRawImageData* image)
{
    if (!fileName || !image)
        return false;
    constexpr std::uint64_t TRUE_COLOR = 2;
    // A palettized image also gets 3 bytes, as `ToBgr` looks its colours up.
    const std::size_t bytesAPixel = image->GetFormat() == NiRawImageData::FORMAT_RGBA ? 4 : 3;
    // The fields before the rows make up the 18-byte header. The length of 18 for the closing
    // signature takes in the literal's terminating zero, which belongs to the format.
    return image_file::Bytes()
        .Add(0, 2) // no name, no palette
        .Add(TRUE_COLOR, 1)
        .Add(0, 5)
        .Add(0, 4) // origin: the lower left corner
        .Add(image_file::Number(image->GetWidth()), 2)
        .Add(image_file::Number(image->GetHeight()), 2)
        .Add(bytesAPixel * 8, 1)
        .Add(0, 1)
        .AddRows(*image, bytesAPixel, image_file::Number(image->GetWidth()) * bytesAPixel)
        .Add(0, 8) // no further areas
        .Add({"TRUEVISION-XFILE.", 18})
        .Write(fileName);
}

bool WriteBitmapFile(const char* fileName, const NiRawImageData* image)
{
    if (!fileName || !image)
        return false;
    constexpr std::uint64_t FILE_HEADER = 14, IMAGE_HEADER = 40;
    // Bitmap rows fill whole groups of 4 bytes: 5 pixels take 15 bytes, and (15 + 3) / 4 * 4 gives
    // 16.
    const std::size_t rowSize = (image_file::Number(image->GetWidth()) * 3 + 3) / 4 * 4;
    const std::size_t size = rowSize * image_file::Number(image->GetHeight());
    // The pixels begin at byte 14 + 40 = 54. An image of 5 by 2 pixels has 32 bytes of rows and
    // makes a file of 86. A positive height stands for bottom row first, as `AddRows` delivers
    // them.
    return image_file::Bytes()
        .Add("BM")
        .Add(FILE_HEADER + IMAGE_HEADER + size, 4)
        .Add(0, 4)
        .Add(FILE_HEADER + IMAGE_HEADER, 4)
        .Add(IMAGE_HEADER, 4)
        .Add(image_file::Number(image->GetWidth()), 4)
        .Add(image_file::Number(image->GetHeight()), 4)
        .Add(1, 2)  // plane
        .Add(24, 2) // bits a pixel
        .Add(0, 4)  // not compressed
        .Add(size, 4)
        .Add(0, 16) // no resolution, no palette
        .AddRows(*image, 3, rowSize)
        .Write(fileName);
}
