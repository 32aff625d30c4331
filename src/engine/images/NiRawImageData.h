#pragma once

#include "engine/objects/NiObject.h"

#include <memory>
#include <string>
#include <string_view>

class File;

// Raw pixels in memory, top row first, as read from a file or from the screen.
//
// Palettized pixels are one byte each, all others four: red, green, blue and alpha, which is 255 in an RGB image.
class NiRawImageData : public NiObject {
    NI_CLASS(NiRawImageData, NiObject)

    enum PixelFormat { FORMAT_PALETTIZED = 0, FORMAT_RGB = 1, FORMAT_RGBA = 2 };

    // The contents of a file. Unlike engine objects, which belong to the game thread, it can be made on any thread.
    struct Contents {
        Contents() = default;
        Contents(int width, int height, bool hasAlpha); // the pixels are not set
        std::uint8_t* GetRow(int y) { return pixels.get() + static_cast<std::ptrdiff_t>(y) * width * 4; }
        std::size_t GetByteCount() const
        {
            return static_cast<std::size_t>(width) * static_cast<std::size_t>(height) * 4;
        }

        int width = 0, height = 0;
        bool hasAlpha = false;
        std::unique_ptr<std::uint8_t[]> pixels; // 4 bytes each; null when there is no such file or it is broken
    };

    NiRawImageData(PixelFormat format, int width, int height); // the pixels are not set
    explicit NiRawImageData(Contents&& contents);

    // Reads a Targa (true colour, palette or grey; plain or run-length) or PNG file, told apart by their first bytes.
    // Null when there is no such file or it is broken. One sentence names a broken file in the debugger output; `error`
    // gets what went wrong, or nothing. Palettes are expanded.
    static NiPointer<NiRawImageData> Read(const std::string& fileName, std::string* error = nullptr);
    // The same for a path that ResolvePath has returned. Any thread may call it.
    static Contents ReadContents(const std::string& path, std::string* error = nullptr);
    // Width and height alone, from the first bytes of the file. They are 0 if these are not an image's, or if the file
    // is too short for one of that size.
    static Contents ReadSize(File& file);
    // False when the file cannot be written; the old one then stays.
    bool WritePng(const std::string& fileName) const;

    PixelFormat GetFormat() const { return format; }
    int GetWidth() const { return width; }
    int GetHeight() const { return height; }
    int GetPixelStride() const { return format == FORMAT_PALETTIZED ? 1 : 4; } // bytes from one pixel to the next
    int GetRowStride() const { return width * GetPixelStride(); }

    std::uint8_t* GetRow(int y) { return pixels.get() + Offset(y); }
    const std::uint8_t* GetRow(int y) const { return pixels.get() + Offset(y); }
    // 256 colours of 4 bytes, the last byte 255. Only palettized images have a palette.
    std::uint8_t* GetPalette() { return palette.get(); }
    const std::uint8_t* GetPalette() const { return palette.get(); }
    void ExpandPalette(); // converts a palettized image to RGB

    // Copies the whole image, top row first and without padding, as BGR or BGRA.
    void ToBgr(std::uint8_t* to) const { Convert(to, 3); }
    void ToBgra(std::uint8_t* to) const { Convert(to, 4); }

    // Hands the pixels over; the image is then empty.
    std::unique_ptr<std::uint8_t[]> TakePixels();

private:
    std::size_t Offset(int y) const { return static_cast<std::size_t>(y) * static_cast<std::size_t>(GetRowStride()); }
    void Convert(std::uint8_t* to, int bytesAPixel) const;
    static Contents SizeOfTarga(std::string_view start, std::size_t fileSize);
    // If the bytes are not an image of that format, `fault` says why.
    static Contents FromTarga(std::string_view file, const char*& fault);
    static Contents FromPng(std::string_view file, const char*& fault);

    PixelFormat format;
    int width, height;
    std::unique_ptr<std::uint8_t[]> pixels, palette;
};
