/*
 * Checks the Targa and bitmap writers byte by byte, and that a failed write reports failure.
 * MakeImage builds small pictures of four repeating colours, and Bytes spells out the expected
 * files as numbers. Each test creates a TestFolder first and then uses plain relative names.
 */
#include "engine/images/ImageFile.h"
#include "engine/images/NiRawImageData.h"
#include "platform/files/File.h"
#include "tests/platform/FullDisk.h"
#include "tests/platform/TestFolder.h"

#include <cstring>
#include <gtest/gtest.h>

namespace {

// Red, green, blue, white, from the top left on.
NiPointer<NiRawImageData> MakeImage(int width, int height,
                                    NiRawImageData::PixelFormat format = NiRawImageData::FORMAT_RGB)
{
    // The fourth byte runs from 1 to 4, so alpha that slips into a 24-bit file would show.
    constexpr std::uint8_t colors[][4] = {{255, 0, 0, 1}, {0, 255, 0, 2}, {0, 0, 255, 3}, {255, 255, 255, 4}};
    NiPointer<NiRawImageData> image = new NiRawImageData(format, width, height);
    for (int i = 0; i < width * height; ++i)
        std::memcpy(image->GetRow(i / width) + i % width * 4, colors[i % 4], 4);
    return image;
}

std::string Bytes(std::initializer_list<int> bytes) { return std::string(bytes.begin(), bytes.end()); }

} // namespace

TEST(ImageFile, IsWrittenFromTheLowestRow)
{
    const TestFolder folder;
    ASSERT_TRUE(WriteTargaFile("a.tga", MakeImage(2, 2)));
    // Pixels are stored as blue, green, red with the lower row first: blue and white, then red and
    // green. The length 18 takes in the zero that ends the signature.
    EXPECT_EQ(ReadFile("a.tga"), Bytes({0, 0, 2, 0, 0, 0, 0, 0, 0, 0, 0, 0, 2, 0, 2, 0, 24, 0}) +
                                     Bytes({255, 0, 0, 255, 255, 255, 0, 0, 255, 0, 255, 0}) +
                                     Bytes({0, 0, 0, 0, 0, 0, 0, 0}) + std::string("TRUEVISION-XFILE.", 18));
    ASSERT_TRUE(WriteTargaFile("b.tga", MakeImage(1, 1, NiRawImageData::FORMAT_RGBA)));
    EXPECT_EQ(ReadFile("b.tga")->substr(16, 6), Bytes({32, 0, 0, 0, 255, 1}));

    ASSERT_TRUE(WriteBitmapFile("a.bmp", MakeImage(3, 1)));
    // Three pixels take 9 bytes, padded to 12, which makes the file 54 + 12 = 66 bytes long.
    EXPECT_EQ(ReadFile("a.bmp"),
              "BM" + Bytes({66, 0, 0, 0, 0, 0, 0, 0, 54, 0, 0, 0}) +
                  Bytes({40, 0, 0, 0, 3, 0, 0, 0, 1, 0, 0, 0, 1, 0, 24, 0, 0, 0, 0, 0, 12, 0, 0, 0}) +
                  std::string(16, '\0') + Bytes({0, 0, 255, 0, 255, 0, 255, 0, 0, 0, 0, 0}));
}

TEST(ImageFile, FullDiskKeepsTheOldFile)
{
    const TestFolder folder;
    EXPECT_FALSE(WriteBitmapFile(nullptr, MakeImage(1, 1)));
    EXPECT_FALSE(WriteTargaFile("none.tga", nullptr));
    ReplaceFile("old.bmp", "old");
    {
        // The new bitmap would need 54 + 100 * 300 = 30054 bytes.
        const FullDisk disk(1000);
        EXPECT_FALSE(WriteBitmapFile("old.bmp", MakeImage(100, 100)));
    }
    EXPECT_EQ(ReadFile("old.bmp"), "old");
}
