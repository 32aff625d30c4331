/*
 * Decodes PNG data into RGBA pixels and encodes an image as a PNG file, with libpng working on
 * memory. FromPng runs ReadHeader first, because it sets the size, pass count and transforms that
 * the image and ReadPixels depend on. WritePng collects the encoded bytes in a Writer before it
 * touches the disk. A libpng error jumps back into the method that made the call, which then
 * returns false.
 */
#include "engine/images/NiRawImageData.h"

#include "platform/files/File.h"

#include <cstring>
#include <png.h>

// libpng reports errors with longjmp, past all destructors. So only trivial values are used between `setjmp` and its
// calls, and whatever must be freed lives outside.
namespace Png {
// libpng requires that this callback does not return. ReadHeader, ReadPixels and WriteImage each
// call setjmp anew, because a jump into a method that has already returned is undefined.
[[noreturn]] static void OnError(png_structp png, png_const_charp) { png_longjmp(png, 1); }
static void OnWarning(png_structp, png_const_charp) {}

namespace {

struct Reader {
    explicit Reader(std::string_view file) : rest(file)
    {
        png = png_create_read_struct(PNG_LIBPNG_VER_STRING, nullptr, OnError, OnWarning);
        // Stays null if either creation fails, so testing info alone is enough.
        info = png ? png_create_info_struct(png) : nullptr;
    }
    ~Reader() { png_destroy_read_struct(&png, &info, nullptr); }

    static void Read(png_structp png, png_bytep to, std::size_t size)
    {
        auto& rest = static_cast<Reader*>(png_get_io_ptr(png))->rest;
        if (rest.size() < size)
            png_error(png, "end");
        std::memcpy(to, rest.data(), size);
        rest.remove_prefix(size);
    }

    // Requests 8-bit RGBA, whatever the file holds. False if the file is too short for an image of its size: deflate
    // cannot compress better than 1032 to 1.
    bool ReadHeader()
    {
        // Taken before reading starts, because Read shortens rest.
        const std::size_t size = rest.size();
        if (setjmp(png_jmpbuf(png)))
            return false;
        png_set_read_fn(png, this, Read);
        png_set_keep_unknown_chunks(png, PNG_HANDLE_CHUNK_NEVER, nullptr, -1); // only the pixels matter
        png_read_info(png, info);
        width = static_cast<int>(png_get_image_width(png, info));
        height = static_cast<int>(png_get_image_height(png, info));
        // The row size is still that of the file, before the transforms below. A 1000-byte file
        // may hold up to 1032000 bytes of pixels, so at height 500 a row of more than 2064 bytes
        // is refused. libpng has already rejected a height of 0.
        if (png_get_rowbytes(png, info) > size * 1032 / static_cast<std::size_t>(height))
            return false;
        // Must come before png_read_update_info, after which the added channel would count as
        // alpha too.
        hasAlpha = png_get_color_type(png, info) & PNG_COLOR_MASK_ALPHA || png_get_valid(png, info, PNG_INFO_tRNS);
        png_set_expand(png);
        png_set_scale_16(png);
        png_set_gray_to_rgb(png);
        // Adds 255 only where the pixels have no alpha yet, so a row takes 4 bytes a pixel either
        // way.
        png_set_add_alpha(png, 255, PNG_FILLER_AFTER);
        passes = png_set_interlace_handling(png);
        png_read_update_info(png, info);
        return true;
    }
    bool ReadPixels(NiRawImageData::Contents& image)
    {
        if (setjmp(png_jmpbuf(png)))
            return false;
        // An interlaced file takes 7 passes over the same rows, each adding pixels, so the rows
        // must keep their contents in between.
        for (int pass = 0; pass < passes; ++pass)
            for (int y = 0; y < height; ++y)
                png_read_row(png, image.GetRow(y), nullptr);
        // Reads on to the end chunk, so a file cut off after its last row fails as well.
        png_read_end(png, nullptr);
        return true;
    }

    std::string_view rest;
    png_structp png;
    png_infop info;
    int width = 0, height = 0, passes = 1;
    bool hasAlpha = false;
};

struct Writer {
    Writer()
    {
        png = png_create_write_struct(PNG_LIBPNG_VER_STRING, nullptr, OnError, OnWarning);
        info = png ? png_create_info_struct(png) : nullptr;
    }
    ~Writer() { png_destroy_write_struct(&png, &info); }

    static void Write(png_structp png, png_bytep from, std::size_t size)
    {
        static_cast<Writer*>(png_get_io_ptr(png))->file.append(reinterpret_cast<const char*>(from), size);
    }

    // Rows as `ToBgr` and `ToBgra` lay them out.
    bool WriteImage(const std::uint8_t* pixels, int width, int height, bool hasAlpha)
    {
        if (setjmp(png_jmpbuf(png)))
            return false;
        png_set_write_fn(png, this, Write, nullptr);
        png_set_IHDR(png, info, static_cast<png_uint_32>(width), static_cast<png_uint_32>(height), 8,
                     hasAlpha ? PNG_COLOR_TYPE_RGB_ALPHA : PNG_COLOR_TYPE_RGB, PNG_INTERLACE_NONE,
                     PNG_COMPRESSION_TYPE_DEFAULT, PNG_FILTER_TYPE_DEFAULT);
        png_set_bgr(png);
        png_write_info(png, info);
        for (int y = 0; y < height; ++y)
            png_write_row(png, pixels + static_cast<std::ptrdiff_t>(y) * width * (hasAlpha ? 4 : 3));
        png_write_end(png, info);
        return true;
    }

    std::string file;
    png_structp png;
    png_infop info;
};

} // namespace
} // namespace Png

NiRawImageData::Contents NiRawImageData::FromPng(std::string_view file, const char*& fault)
{
    Png::Reader reader(file);
    // Set in advance for the early return; null at the end means success.
    fault = "its header is wrong";
    if (!reader.info || !reader.ReadHeader())
        return {};
    Contents image(reader.width, reader.height, reader.hasAlpha);
    fault = reader.ReadPixels(image) ? nullptr : "its pixels cannot be unpacked";
    return image;
}

bool NiRawImageData::WritePng(const std::string& fileName) const
{
    const bool hasAlpha = format == FORMAT_RGBA;
    const auto count = static_cast<std::size_t>(width) * static_cast<std::size_t>(height);
    const auto bgr = std::make_unique_for_overwrite<std::uint8_t[]>(count * 4);
    Convert(bgr.get(), hasAlpha ? 4 : 3);
    Png::Writer writer;
    // The file is replaced only once the whole image has been encoded.
    return writer.info && writer.WriteImage(bgr.get(), width, height, hasAlpha) && ReplaceFile(fileName, writer.file);
}
