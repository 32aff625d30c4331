/*
 * Loads image files into pixels of 4 bytes and converts pixels held in memory. `Read` wraps
 * `ReadContents`, which picks the decoder by the first bytes and reports damage, while `ReadSize`
 * looks at the header alone. `Offset` depends on the current format and width, so the order in
 * which these and the pixels change matters throughout.
 */
#include "engine/images/NiRawImageData.h"

#include "platform/Format.h"
#include "platform/debug/DebugOutput.h"
#include "platform/files/File.h"
#include "platform/files/Path.h"

#include <algorithm>
#include <cstring>

// The pixels are declared after format, width and height, which `Offset` needs to give their size.
NiRawImageData::NiRawImageData(PixelFormat format_, int width_, int height_)
    : format(format_), width(width_), height(height_),
      pixels(std::make_unique_for_overwrite<std::uint8_t[]>(Offset(height_)))
{
    if (format != FORMAT_PALETTIZED)
        return;
    palette = std::make_unique_for_overwrite<std::uint8_t[]>(256 * 4);
    // Sets the fourth byte of the colours to 255 before anyone fills in the other three.
    std::fill_n(palette.get(), 256 * 4, std::uint8_t{255});
}

NiRawImageData::Contents::Contents(int width_, int height_, bool hasAlpha_)
    : width(width_), height(height_), hasAlpha(hasAlpha_),
      pixels(std::make_unique_for_overwrite<std::uint8_t[]>(GetByteCount()))
{}

NiRawImageData::NiRawImageData(Contents&& contents)
    : format(contents.hasAlpha ? FORMAT_RGBA : FORMAT_RGB), width(contents.width), height(contents.height),
      pixels(std::move(contents.pixels))
{}

NiPointer<NiRawImageData> NiRawImageData::Read(const std::string& fileName, std::string* error)
{
    Contents contents = ReadContents(ResolvePath(fileName), error);
    return contents.pixels ? new NiRawImageData(std::move(contents)) : nullptr;
}

NiRawImageData::Contents NiRawImageData::ReadContents(const std::string& path, std::string* error)
{
    const auto file = ReadResolvedFile(path);
    if (!file) {
        if (error)
            *error = Format("The image \"%s\" cannot be opened.", path.c_str());
        // A file that cannot be opened is reported through `error` alone, not in the debugger
        // output.
        return {};
    }
    const char* fault = nullptr;
    // Whatever lacks the PNG signature is tried as Targa, a format that has none at its start.
    Contents contents = file->starts_with("\x89PNG") ? FromPng(*file, fault) : FromTarga(*file, fault);
    const std::string sentence = fault ? Format("The image \"%s\" is damaged: %s.", path.c_str(), fault) : "";
    if (fault)
        DebugOutput(sentence + "\n");
    // Also clears an old message after success.
    if (error)
        *error = sentence;
    // Rows decoded before the fault are thrown away, so non-null pixels mean a complete image.
    return fault ? Contents() : std::move(contents);
}

NiRawImageData::Contents NiRawImageData::ReadSize(File& file)
{
    // Zeros stand in for what a short file lacks.
    char start[24] = {};
    file.Read(start, sizeof start);
    if (!std::string_view(start, sizeof start).starts_with("\x89PNG"))
        return SizeOfTarga({start, sizeof start}, static_cast<std::size_t>(file.Length()));
    // PNG numbers have their highest byte first: 1 and 64 give 1 * 256 + 64 = 320. Width and
    // height take 4 bytes each, from 16 and 20; the lower two are read.
    const auto number = [&start](int at) {
        return static_cast<std::uint8_t>(start[at]) << 8 | static_cast<std::uint8_t>(start[at + 1]);
    };
    Contents size;
    size.width = number(18), size.height = number(22);
    return size;
}

void NiRawImageData::Convert(std::uint8_t* to, int bytesAPixel) const
{
    const std::uint8_t* from = pixels.get();
    const std::uint8_t* const end = from + Offset(height);
    const int step = GetPixelStride();
    for (; from != end; from += step, to += bytesAPixel) {
        // A palette index is multiplied by 4 to reach its colour; other pixels are their own
        // colour. Red and blue then change places.
        const std::uint8_t* const color = palette ? palette.get() + *from * 4 : from;
        to[0] = color[2], to[1] = color[1], to[2] = color[0];
        if (bytesAPixel == 4)
            to[3] = color[3];
    }
}

void NiRawImageData::ExpandPalette()
{
    if (format != FORMAT_PALETTIZED)
        return;
    const std::unique_ptr<std::uint8_t[]> indices = std::move(pixels), colors = std::move(palette);
    // Must be counted before the format changes. For 2 by 2 pixels `Offset` gives 4 here, the
    // number of indices, and 16 two lines on, the bytes of the new pixels.
    const std::size_t count = Offset(height);
    format = FORMAT_RGB;
    pixels = std::make_unique_for_overwrite<std::uint8_t[]>(Offset(height));
    for (std::size_t i = 0; i < count; ++i)
        std::memcpy(pixels.get() + i * 4, colors.get() + indices[i] * 4, 4);
}

std::unique_ptr<std::uint8_t[]> NiRawImageData::TakePixels()
{
    // With height 0, `Convert` ends at once instead of reading the pixels that are gone.
    width = height = 0;
    return std::move(pixels);
}
