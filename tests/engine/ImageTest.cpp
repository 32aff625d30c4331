/*
 * Builds Targa and PNG files in memory, writes them to a test folder and compares what the image
 * classes decode with pixels known beforehand. TargaHeader and PngFile put the files together, and
 * Pixels flattens a decoded picture into a string for comparison. The same builders supply the
 * sound files that ReadDamaged cuts and alters, and the Targa files that are decoded in the
 * background. Halving is checked directly on an array of bytes.
 */
#include "engine/images/NiImage.h"
#include "engine/images/NiRawImageData.h"
#include "tests/engine/Damage.h"
#include "tests/platform/TestFolder.h"

#include <zlib.h>

#include <cstring>

namespace {

using namespace std::string_literals;

// Each number becomes one byte, so width, height and palette length must stay below 256; the high
// bytes are fixed at zero. In the descriptor, 0x20 means that the top row comes first and 0x10
// that rows run from right to left. A palette has entries of 24 bits.
std::string TargaHeader(int kind, int bits, int width, int height, int descriptor = 0x20, int paletteLength = 0)
{
    const int header[18] = {
        0,    paletteLength > 0, kind, 0, 0, paletteLength, 0, paletteLength ? 24 : 0, 0, 0, 0, 0, width, 0, height, 0,
        bits, descriptor};
    return {std::begin(header), std::end(header)};
}

// Rows as the format stores them, each with its filter byte.
std::string PngFile(int width, int height, int depth, int colorType, const std::string& rows, bool interlaced = false,
                    const std::string& palette = {}, const std::string& alphas = {})
{
    std::string file = "\x89PNG\r\n\x1a\n";
    // PNG stores its numbers with the highest byte first.
    const auto number = [](std::size_t n) {
        return std::string{static_cast<char>(n >> 24), static_cast<char>(n >> 16), static_cast<char>(n >> 8),
                           static_cast<char>(n)};
    };
    // The length counts the data alone, but the checksum covers the type as well, so both are
    // joined before crc32 runs.
    const auto chunk = [&](const std::string& type, const std::string& data) {
        const std::string body = type + data;
        file += number(data.size()) + body;
        file += number(crc32(0, reinterpret_cast<const Bytef*>(body.data()), static_cast<uInt>(body.size())));
    };
    chunk("IHDR", number(static_cast<std::size_t>(width)) + number(static_cast<std::size_t>(height)) +
                      std::string{static_cast<char>(depth), static_cast<char>(colorType), 0, 0, interlaced});
    // The order matters to PNG: the palette comes before the alphas that belong to its entries,
    // and both come before the pixels.
    if (!palette.empty())
        chunk("PLTE", palette);
    if (!alphas.empty())
        chunk("tRNS", alphas);
    // compressBound gives the worst case. compress then sets `size` to the length really used, and
    // only that much goes into the chunk.
    std::string packed(compressBound(rows.size()), '\0');
    uLongf size = packed.size();
    compress(reinterpret_cast<Bytef*>(packed.data()), &size, reinterpret_cast<const Bytef*>(rows.data()), rows.size());
    chunk("IDAT", packed.substr(0, size));
    chunk("IEND", {});
    return file;
}

// Takes all rows in one go from the first one on, so it relies on them lying one after another in
// memory.
std::string Pixels(const NiRawImageData& picture)
{
    return {reinterpret_cast<const char*>(picture.GetRow(0)),
            static_cast<std::size_t>(picture.GetRowStride() * picture.GetHeight())};
}

// The suffix s keeps the zero bytes; a plain literal would end at the first of them.
const std::string RED = "\xFF\0\0\xFF"s, GREEN = "\0\xFF\0\xFF"s, BLUE = "\0\0\xFF\xFF"s, WHITE(4, '\xFF');
const std::string PICTURE = RED + GREEN + BLUE + WHITE; // 2 x 2, top row first

TEST(Image, EveryFileFormatDecodes)
{
    const std::string red = "\0\0\xFF"s, green = "\0\xFF\0"s, blue = "\xFF\0\0"s, white(3, '\xFF'); // as Targa has them
    const std::string palette = red + green + blue + white;
    const auto grey = [](int v) { return std::string(3, static_cast<char>(v)) + '\xFF'; };
    // In "packets across rows", 0x82 repeats red three times, over the end of the first row, and
    // the packet \0 holds a single blue pixel. In "packed palette", 0x81 gives entry 1 twice and
    // \1 announces two entries as they are, 2 and 3. The interlaced PNG has three passes with
    // pixels: red, then green, then the whole lower row. With 1 bit per pixel, 0x40 is binary
    // 01000000, so the pixels are 0 and 1, black and white.
    const struct {
        const char* what;
        std::string file;
        std::string pixels;
        bool hasAlpha;
    } cases[] = {
        {"24 bits, from below", TargaHeader(2, 24, 2, 2, 0) + blue + white + red + green, PICTURE, false},
        {"24 bits, from above", TargaHeader(2, 24, 2, 2) + red + green + blue + white, PICTURE, false},
        {"24 bits, from the right", TargaHeader(2, 24, 2, 2, 0x30) + green + red + white + blue, PICTURE, false},
        {"32 bits, no alpha bits announced", TargaHeader(2, 32, 1, 1, 0) + "\1\2\3\4", "\3\2\1\4", true},
        {"16 bits", TargaHeader(2, 16, 2, 2) + "\0\x7C\xE0\x03\x1F\0\xFF\x7F"s, PICTURE, false},
        {"16 bits with alpha", TargaHeader(2, 16, 1, 2, 0x21) + "\0\x7C\0\xFC"s, "\xFF\0\0\0"s + RED, true},
        {"palette", TargaHeader(1, 8, 2, 2, 0x20, 4) + palette + "\0\1\2\3"s, PICTURE, false},
        {"grey", TargaHeader(3, 8, 2, 1) + "\x10\x20", grey(0x10) + grey(0x20), false},
        {"packets across rows", TargaHeader(10, 24, 2, 2) + "\x82" + red + "\0"s + blue, RED + RED + RED + BLUE, false},
        {"raw packet", TargaHeader(10, 24, 2, 2) + "\3" + red + green + blue + white, PICTURE, false},
        {"packed palette", TargaHeader(9, 8, 2, 2, 0x20, 4) + palette + "\x81\1\1\2\3"s, GREEN + GREEN + BLUE + WHITE,
         false},
        {"PNG, interlaced", PngFile(2, 2, 8, 2, "\0\xFF\0\0"s + "\0\0\xFF\0"s + "\0\0\0\xFF"s + white, true), PICTURE,
         false},
        {"PNG with a palette and alpha", PngFile(2, 1, 8, 3, "\0\0\1"s, false, "\xFF\0\0\0\xFF\0"s, "\xFF\x80"s),
         RED + "\0\xFF\0\x80"s, true},
        {"PNG, grey of 16 bits", PngFile(2, 1, 16, 0, "\0\x10\x10\x20\x20"s), grey(0x10) + grey(0x20), false},
        {"PNG, grey of 1 bit", PngFile(2, 1, 1, 0, "\0\x40"s), grey(0) + grey(255), false},
    };
    const TestFolder folder;
    for (const auto& c : cases) {
        SCOPED_TRACE(c.what);
        // The name has no extension, so the reader has to tell the format from the contents.
        ASSERT_TRUE(ReplaceFile("picture", c.file));
        std::string error;
        const NiPointer<NiRawImageData> picture = NiRawImageData::Read("picture", &error);
        EXPECT_EQ(error, "");
        ASSERT_TRUE(picture);
        EXPECT_EQ(Pixels(*picture), c.pixels);
        EXPECT_EQ(picture->GetFormat() == NiRawImageData::FORMAT_RGBA, c.hasAlpha);
    }
}

TEST(Image, PixelsSurviveAPngRoundTrip)
{
    const TestFolder folder;
    using Raw = NiRawImageData;
    for (const auto format : {Raw::FORMAT_PALETTIZED, Raw::FORMAT_RGB, Raw::FORMAT_RGBA}) {
        Raw picture(format, 3, 2);
        // An RGB picture has no alpha to store, and its fourth byte comes back as 255. It must
        // hold that from the start for the comparison to succeed.
        for (int i = 0; i < picture.GetRowStride() * 2; ++i)
            picture.GetRow(0)[i] = static_cast<std::uint8_t>(format == Raw::FORMAT_RGB && i % 4 == 3 ? 255 : i);
        // Sets the first byte of each entry to a value that wraps at 256: entry 37 gets 259 - 256
        // = 3. For the other formats the condition fails at once.
        for (int i = 0; i < 256 && format == Raw::FORMAT_PALETTIZED; ++i)
            picture.GetPalette()[i * 4] = static_cast<std::uint8_t>(i * 7);
        ASSERT_TRUE(picture.WritePng("picture.png"));
        // The different case of the name is deliberate: the file has to be found all the same.
        const NiPointer<NiRawImageData> back = NiRawImageData::Read("Picture.PNG");
        ASSERT_TRUE(back);
        // Reading gives colours instead of palette entries, so the original is expanded before
        // pixels and formats are compared.
        picture.ExpandPalette();
        EXPECT_EQ(Pixels(*back), Pixels(picture));
        EXPECT_EQ(back->GetFormat(), picture.GetFormat());
    }
}

TEST(Image, DamagedFilesAreRefusedOrSound)
{
    // The second file mixes both kinds of packets: 4 repeated, 4 plain and 7 repeated pixels make
    // 5 x 3 = 15. The rows of the first PNG use the filters 0, 1 and 2, so that damage reaches
    // each of these.
    const std::string files[] = {
        TargaHeader(2, 24, 3, 3) + std::string(27, '\x40'),
        TargaHeader(9, 8, 5, 3, 0, 4) + std::string(12, '\x40') + "\x83\2\3\1\2\3\2\x86\1"s,
        PngFile(3, 3, 8, 2, "\0\1\2\3\4\5\6\7\x08\x09\1\1\2\3\4\5\6\7\x08\x09\2\1\2\3\4\5\6\7\x08\x09"s),
        PngFile(4, 1, 8, 3, "\0\0\1\2\1"s, false, "123456789", "\1\2\3"),
    };
    const TestFolder folder;
    // The limit of 1 MiB per block means that a damaged size must not lead to a huge allocation.
    for (const std::string& file : files)
        ReadDamaged("broken.tga", file, 1 << 20, [] {
            std::string sentence;
            const NiPointer<NiRawImageData> picture = NiRawImageData::Read("broken.tga", &sentence);
            // There is either a picture or a message, never both and never neither.
            EXPECT_EQ(!picture, !sentence.empty());
            return sentence;
        });
    EXPECT_FALSE(NiImage::Create("missing.tga"));
}

TEST(Image, IsDecodedInTheBackground)
{
    const TestFolder folder;
    constexpr int files = 40; // more than there are threads
    std::vector<NiPointer<NiImage>> images;
    for (int i = 0; i < files; ++i) {
        const std::string name = std::to_string(i) + ".tga";
        // Number 7 has a sound header, but 0x7F announces 128 plain pixels, or 384 bytes, and only
        // 10 follow. The others hold 200 * 3 = 600 bytes, all equal to their number.
        ASSERT_TRUE(ReplaceFile(name, i == 7 ? TargaHeader(10, 24, 200, 1) + "\x7F too short"
                                             : TargaHeader(2, 24, 200, 1) + std::string(600, static_cast<char>(i))));
        images.push_back(NiImage::CreateInBackground(name));
        ASSERT_TRUE(images.back());
        EXPECT_EQ(images.back()->GetWidth() * 10 + images.back()->GetHeight(), 2001); // known at once
    }
    // Going backwards asks first for the image that was queued last, so GetPixels may have to wait
    // for it. The decoding error in number 7 shows up only here, as an empty result; byte 796
    // starts the last of 200 pixels.
    for (int i = files; i-- > 0;) {
        SCOPED_TRACE(i);
        const auto pixels = images[static_cast<std::size_t>(i)]->GetPixels();
        ASSERT_EQ(pixels.size(), i == 7 ? 0u : 800u);
        EXPECT_TRUE(pixels.empty() || pixels[796] == i);
    }
    // An uncompressed file that is one byte short is refused at once, unlike the packed one above,
    // whose fault appears during decoding.
    ASSERT_TRUE(ReplaceFile("cut.tga", TargaHeader(2, 24, 200, 1) + std::string(599, 'x')));
    ASSERT_TRUE(ReplaceFile("cut.png", "\x89PNG"));
    for (const char* name : {"missing.tga", "cut.tga", "cut.png"})
        EXPECT_FALSE(NiImage::CreateInBackground(name)) << name;
}

TEST(Image, HalvingAveragesFourPixels)
{
    // The third column, all nines, has no partner and is left out. Blue is (0 + 0 + 0 + 2) / 4 =
    // 0.5 and rounds up to 1; alpha is (0 + 255 + 1 + 0) / 4 = 64.
    const std::uint8_t pixels[] = {0, 0, 0, 0, 100, 40, 0, 255, 9, 9, 9, 9, 0, 0, 0, 1, 100, 40, 2, 0, 9, 9, 9, 9};
    int width = 3, height = 2;
    const auto half = NiImage::Halve(pixels, width, height);
    EXPECT_EQ(width * 10 + height, 11);
    const std::uint8_t wanted[] = {50, 20, 1, 64};
    EXPECT_EQ(std::memcmp(half.get(), wanted, 4), 0);
    // Halve changed both sizes to those of the result, so they are set again. With a single row,
    // two pixels are averaged: (0 + 100) / 2 = 50.
    const auto row = NiImage::Halve(pixels, width = 2, height = 1);
    EXPECT_EQ(row[0], 50);
}

} // namespace
