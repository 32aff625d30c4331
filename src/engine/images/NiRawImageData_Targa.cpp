/*
 * Decodes Targa images, plain or run-length encoded, from a file held in memory. FindFault judges
 * the header against the file size first, and the later steps rely on its checks. FromTarga then
 * builds the colour table if there is one, picks a pixel type by the bit count and hands it to
 * ReadRows, which is compiled once for each pixel type. Pixels are 32-bit values with red in the
 * lowest byte, which is RGBA order in little-endian memory. SizeOfTarga stops after the header
 * check.
 */
#include "engine/images/NiRawImageData.h"

#include <algorithm>
#include <cstring>

namespace Targa {
namespace {

// The 18 bytes at the start of the file.
struct Header {
    // Keeps only a pointer, so the file's bytes must outlive the header. The length is not checked
    // here: the caller must supply at least 18 bytes.
    explicit Header(std::string_view file) : bytes(reinterpret_cast<const std::uint8_t*>(file.data())) {}

    // The low byte comes first: 0x2C, 0x01 is 300.
    int Short(int at) const { return bytes[at] | bytes[at + 1] << 8; }
    int TextLength() const { return bytes[0]; }
    bool HasPalette() const { return bytes[1] == 1; }
    int Kind() const { return bytes[2] & 7; } // 1 palette, 2 true colour, 3 grey
    bool IsRunLength() const { return bytes[2] & 8; }
    // Accepts kinds 1 to 3 and, with the run-length bit, 9 to 11. Kind 10 is run-length true
    // colour: 10 & 7 is 2.
    bool IsKnown() const { return bytes[1] <= 1 && (bytes[2] & ~8) >= 1 && (bytes[2] & ~8) <= 3; }
    int PaletteStart() const { return Short(3); }
    int PaletteLength() const { return Short(5); }
    int PaletteBits() const { return bytes[7]; }
    std::size_t PaletteSize() const // in bytes
    {
        // Bits are rounded up to whole bytes, so 256 entries of 15 bits take 512 bytes. A true
        // colour file may carry a palette too, which must be skipped to reach the pixels.
        return HasPalette() ? static_cast<std::size_t>((PaletteBits() + 7) / 8 * PaletteLength()) : 0;
    }
    int Width() const { return Short(12); }
    int Height() const { return Short(14); }
    int Bits() const { return bytes[16]; }
    bool HasAlphaBit() const { return bytes[17] & 15; }
    bool IsRightToLeft() const { return bytes[17] & 0x10; }
    bool IsTopDown() const { return bytes[17] & 0x20; }

    static constexpr std::size_t SIZE = 18;
    const std::uint8_t* bytes;
};

// Turns pixels of the file into red, green, blue and alpha, one 32-bit value each.
struct Bgra {
    static constexpr std::size_t SIZE = 4;
    std::uint32_t operator()(const std::uint8_t* from) const
    {
        std::uint32_t v;
        std::memcpy(&v, from, sizeof v);
        // Swaps red and blue and leaves green and alpha in place: the bytes 10 20 30 40 (hex) are
        // read as 0x40302010 and become 0x40102030.
        return (v & 0xFF00FF00) | (v >> 16 & 0xFF) | (v & 0xFF) << 16;
    }
};
struct Bgr {
    static constexpr std::size_t SIZE = 3;
    std::uint32_t operator()(const std::uint8_t* from) const
    {
        return 0xFF000000u | static_cast<std::uint32_t>(from[0] << 16 | from[1] << 8 | from[2]);
    }
};
// 5 bits a colour; the top bit is alpha only when the header says so.
struct Bgr15 {
    static constexpr std::size_t SIZE = 2;
    bool hasAlpha;
    std::uint32_t operator()(const std::uint8_t* from) const
    {
        const int v = from[0] | from[1] << 8;
        // Repeats the top bits at the bottom so that the full range is reached: 31 becomes 248 | 7
        // = 255, and 16 becomes 128 | 4 = 132.
        const auto wide = [](int five) { return static_cast<std::uint32_t>(five << 3 | five >> 2); };
        const std::uint32_t alpha = !hasAlpha || v & 0x8000 ? 0xFF000000u : 0;
        return alpha | wide(v & 31) << 16 | wide(v >> 5 & 31) << 8 | wide(v >> 10 & 31);
    }
};
struct Grey {
    static constexpr std::size_t SIZE = 1;
    std::uint32_t operator()(const std::uint8_t* from) const { return 0xFF000000u | *from * 0x010101u; }
};
struct Index {
    static constexpr std::size_t SIZE = 1;
    // With 256 entries, no index byte can reach outside the table.
    const std::uint32_t* colors; // 256
    std::uint32_t operator()(const std::uint8_t* from) const { return colors[*from]; }
};

} // namespace

// Converts count pixels and returns the position after them. It checks no bounds, so the caller
// must know that the source holds that many.
template <class Pixel>
static const std::uint8_t* Copy(const std::uint8_t* from, std::uint32_t* to, std::size_t count, Pixel pixel)
{
    for (std::size_t i = 0; i < count; ++i)
        to[i] = pixel(from + i * Pixel::SIZE);
    return from + count * Pixel::SIZE;
}

// Fills the image from the data after the header; false if that ends too early.
template <class Pixel>
static bool ReadRows(const Header& header, const std::uint8_t* from, const std::uint8_t* end,
                     NiRawImageData::Contents& image, Pixel pixel)
{
    const auto width = static_cast<std::size_t>(header.Width());
    const int height = header.Height();
    std::size_t left = 0; // of the packet, which may go on in the next row
    bool isRun = false;
    std::uint32_t color = 0;
    for (int row = 0; row < height; ++row) {
        // Rows are stored from the bottom up unless the header says otherwise: with height 3, the
        // first row in the file goes to row 2.
        auto* const to = reinterpret_cast<std::uint32_t*>(image.GetRow(header.IsTopDown() ? row : height - 1 - row));
        // Needs no check for the end, because FindFault has refused plain files with too few bytes
        // for all pixels.
        if (!header.IsRunLength())
            from = Copy(from, to, width, pixel);
        else
            for (std::size_t x = 0; x < width;) {
                if (!left) {
                    if (from == end)
                        return false;
                    // The top bit marks a run and the other seven hold the length less one: 0x83
                    // repeats one pixel 4 times, 0x03 precedes 4 separate pixels.
                    isRun = *from & 0x80;
                    left = (*from++ & 0x7Fu) + 1;
                    if (static_cast<std::size_t>(end - from) < (isRun ? 1 : left) * Pixel::SIZE)
                        return false;
                    if (isRun)
                        color = pixel(from), from += Pixel::SIZE;
                }
                // Cuts the packet at the end of the row. With width 5, x at 3 and 4 pixels left, 2
                // go here and 2 open the next row.
                const std::size_t count = std::min(left, width - x);
                if (isRun)
                    std::fill_n(to + x, count, color);
                else
                    from = Copy(from, to + x, count, pixel);
                x += count, left -= count;
            }
        // Mirrored only when the row is complete, so packets can be unpacked in file order.
        if (header.IsRightToLeft())
            std::reverse(to, to + width);
    }
    return true;
}

// Calls `use` with the pixel type for this number of bits a colour.
template <class Use> static bool WithColor(int bits, bool hasAlphaBit, Use use)
{
    switch (bits) {
    case 15: return use(Bgr15{false});
    case 16: return use(Bgr15{hasAlphaBit});
    case 24: return use(Bgr{});
    case 32: return use(Bgra{});
    default: return false;
    }
}

// What is wrong with a file of that size, as far as its header tells; null for nothing.
static const char* FindFault(const Header& header, std::size_t fileSize)
{
    // For true colour, WithColor serves only to ask whether the bit count is supported; its
    // callback does nothing.
    const bool isIndexed = header.Kind() == 1, isGrey = header.Kind() == 3;
    if (!header.IsKnown() || !header.Width() || !header.Height() || (isIndexed && !header.HasPalette()) ||
        (isIndexed || isGrey ? header.Bits() != 8 : !WithColor(header.Bits(), false, [](auto) { return true; })))
        return "it is no Targa or PNG image of a known kind";

    const std::size_t before = Header::SIZE + static_cast<std::size_t>(header.TextLength()) + header.PaletteSize();
    const std::size_t rest = fileSize > before ? fileSize - before : 0;
    // Cannot be 0, as the test above lets only supported bit counts through, so the divisions
    // below are valid.
    const auto pixelSize = static_cast<std::size_t>((header.Bits() + 7) / 8);
    const std::size_t pixels = static_cast<std::size_t>(header.Width()) * static_cast<std::size_t>(header.Height());
    // The densest packet is a run: one count byte and one pixel for 128 pixels. At 24 bits, 400
    // bytes give at most 400 / 4 * 128 = 12800. This is only an upper limit, so ReadRows still
    // checks each packet.
    const std::size_t most = header.IsRunLength() ? rest / (1 + pixelSize) * 128 : rest / pixelSize;
    return pixels > most ? "it ends too early" : nullptr;
}
} // namespace Targa

// Needs just the first 18 bytes in start, while fileSize is that of the whole file. On a fault the
// result keeps its default size.
NiRawImageData::Contents NiRawImageData::SizeOfTarga(std::string_view start, std::size_t fileSize)
{
    Contents size;
    if (const Targa::Header header(start); !Targa::FindFault(header, fileSize))
        size.width = header.Width(), size.height = header.Height();
    return size;
}

NiRawImageData::Contents NiRawImageData::FromTarga(std::string_view file, const char*& fault)
{
    using namespace Targa;
    const auto refuse = [&fault](const char* why) {
        fault = why;
        return Contents();
    };
    if (file.size() < Header::SIZE)
        return refuse("it ends too early");
    const Header header(file);
    if (const char* const why = FindFault(header, file.size())) // before any memory is taken
        return refuse(why);
    const int bits = header.Bits();
    const bool isIndexed = header.Kind() == 1, isGrey = header.Kind() == 3;
    // The palette follows the text, and the pixels follow the palette. Both starts lie inside the
    // file, because FindFault refuses a file with nothing after the palette.
    const std::uint8_t* const colors = header.bytes + Header::SIZE + header.TextLength();
    const std::uint8_t *const from = colors + header.PaletteSize(), *const end = header.bytes + file.size();

    std::uint32_t table[256] = {};
    if (isIndexed) {
        // Indices that the palette does not cover show as opaque black.
        std::fill(std::begin(table), std::end(table), 0xFF000000u);
        // Clamped to the table: start 16 and length 300 load 240 entries, and a start of 256 or
        // more loads none. The pixels still begin after the full palette.
        const int start = std::min(header.PaletteStart(), 256);
        const int count = std::min(header.PaletteLength(), 256 - start);
        if (!WithColor(header.PaletteBits(), header.HasAlphaBit(), [&](auto color) {
                Copy(colors, table + start, static_cast<std::size_t>(count), color);
                return true;
            }))
            return refuse("its palette is of no known kind");
    }

    const int colorBits = isIndexed ? header.PaletteBits() : bits;
    // An indexed image takes its alpha from the palette entries. 32-bit colours count as having
    // alpha even if the header's alpha bits are 0.
    const bool hasAlpha = !isGrey && (colorBits == 32 || (colorBits == 16 && header.HasAlphaBit()));
    Contents image(header.Width(), header.Height(), hasAlpha);
    const auto read = [&](auto pixel) { return ReadRows(header, from, end, image, pixel); };
    const bool complete = isIndexed ? read(Index{table})
                          : isGrey  ? read(Grey{})
                                    : WithColor(bits, header.HasAlphaBit(), read);
    // The move is written out because the conditional operator would otherwise copy the image.
    return complete ? std::move(image) : refuse("it ends too early");
}
