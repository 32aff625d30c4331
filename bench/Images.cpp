/*
 * Times the reading of Targa and PNG images and the writing of PNG. Each reading benchmark first
 * writes its own picture into the temporary directory, then hands the name to ReadImage, which
 * loads it again and again and deletes it at the end. The pictures take their pixels from the same
 * Color function, so the figures of the formats can be compared.
 */
#include "engine/images/NiImage.h"
#include "engine/images/NiRawImageData.h"
#include "platform/files/File.h"

#include "bench/Require.h"

#include <filesystem>

namespace {

constexpr int IMAGE_SIDE = 1024; // the images are squares

// Half of each row is plain, half never repeats: hulls are like that.
int Color(int x, int y) { return x < IMAGE_SIDE / 2 ? y / 64 : x * 7 ^ y * 13; }

std::string FileName(const char* name) { return (std::filesystem::temp_directory_path() / name).string(); }

// 24 bits a pixel; runs of 128 and packets of 128.
std::string WriteTarga(bool runLength)
{
    std::string file(18, '\0');
    file[2] = runLength ? 10 : 2;
    // These are the high bytes of width and height. The low bytes stay zero, so the side must be a
    // multiple of 256: 1024 >> 8 is 4, and 4 * 256 is 1024 again.
    file[13] = file[15] = IMAGE_SIDE >> 8;
    file[16] = 24;
    for (int y = 0; y < IMAGE_SIDE; ++y)
        for (int x = 0; x < IMAGE_SIDE; ++x) {
            const bool isRun = runLength && x < IMAGE_SIDE / 2;
            // A packet's head holds its length less one, and the top bit marks a run: 0xFF is a
            // run of 128, 0x7F is 128 separate pixels. Because 128 divides half a row, no packet
            // mixes the two halves.
            if (runLength && x % 128 == 0)
                file += static_cast<char>(isRun ? 0xFF : 0x7F);
            // A run stores its color once, at its first pixel, which works because Color does not
            // depend on x in the left half.
            if (!isRun || x % 128 == 0)
                file.append(3, static_cast<char>(Color(x, y)));
        }
    const std::string name = FileName(runLength ? "speed-packed.tga" : "speed.tga");
    ReplaceFile(name, file);
    return name;
}

void ReadImage(benchmark::State& state, const std::string& name)
{
    for (auto _ : state)
        Require(state, NiImage::Create(name) != nullptr, "the image cannot be read");
    // Counts the pixels at 4 bytes each, not the size of the file, so a packed file gains nothing
    // in this figure by being small.
    state.SetBytesProcessed(state.iterations() * IMAGE_SIDE * IMAGE_SIDE * 4);
    DeleteFile(name);
}
void ReadTarga(benchmark::State& state) { ReadImage(state, WriteTarga(false)); }
void ReadPackedTarga(benchmark::State& state) { ReadImage(state, WriteTarga(true)); }

NiPointer<NiRawImageData> PngPicture()
{
    NiPointer<NiRawImageData> picture = new NiRawImageData(NiRawImageData::FORMAT_RGB, IMAGE_SIDE, IMAGE_SIDE);
    // Fills the picture as one block from row 0, which needs rows without gaps and 4 bytes a
    // pixel. Byte 4100 belongs to pixel 1025, which is x = 1, y = 1.
    for (int i = 0; i < IMAGE_SIDE * IMAGE_SIDE * 4; ++i)
        picture->GetRow(0)[i] = static_cast<std::uint8_t>(Color(i / 4 % IMAGE_SIDE, i / 4 / IMAGE_SIDE));
    return picture;
}
void ReadPng(benchmark::State& state)
{
    const std::string name = FileName("speed.png");
    PngPicture()->WritePng(name);
    ReadImage(state, name);
}
void WritePng(benchmark::State& state)
{
    const std::string name = FileName("speed.png");
    const NiPointer<NiRawImageData> picture = PngPicture();
    for (auto _ : state)
        Require(state, picture->WritePng(name), "the image cannot be written");
    DeleteFile(name);
}

BENCHMARK(ReadTarga)->Unit(benchmark::kMillisecond);
BENCHMARK(ReadPackedTarga)->Unit(benchmark::kMillisecond);
BENCHMARK(ReadPng)->Unit(benchmark::kMillisecond);
BENCHMARK(WritePng)->Unit(benchmark::kMillisecond);

} // namespace
