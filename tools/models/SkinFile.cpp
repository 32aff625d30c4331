/*
 * Writes a square canvas as run-length packed Targa images, in one size or in three. The chosen
 * channels are first laid out as plain bytes, then packed behind an 18-byte header and handed over
 * as one string. The smaller sizes come from averaging texels before any channel is picked.
 */
#include "tools/models/SkinFile.h"

#include "platform/files/File.h"
#include "platform/files/Folder.h"

#include <cstring>

namespace skin_file {

using std::size_t;

// The pixels of the file: blue, green, red, alpha as far as it has them.
static std::string Pixels(const Canvas& canvas, Channels channels)
{
    std::string bytes;
    for (const Canvas::Texel& t : canvas.texels) {
        if (channels == Channels::GLOSS) {
            bytes += static_cast<char>(t.gloss);
            continue;
        }
        const int glow = t.glow;
        // Spreads the single glow value over a warm tint, in the file's order of blue, green, red:
        // 200 becomes 90, 150, 200.
        const std::uint8_t lamp[] = {static_cast<std::uint8_t>(glow * 9 / 20), static_cast<std::uint8_t>(glow * 3 / 4),
                                     t.glow};
        const std::uint8_t colour[] = {t.b, t.g, t.r};
        for (const std::uint8_t b : channels == Channels::LIGHTS ? lamp : colour)
            bytes += static_cast<char>(b);
        if (channels == Channels::COLOR_AND_GLOW)
            bytes += static_cast<char>(t.glow);
    }
    return bytes;
}

// Packets of up to 128 pixels, each a run of one colour or a row of different ones.
static void Pack(const std::string& pixels, size_t size, std::string& file)
{
    const size_t count = pixels.size() / size;
    const auto same = [&](size_t a, size_t b) { return std::memcmp(&pixels[a * size], &pixels[b * size], size) == 0; };
    for (size_t i = 0; i < count;) {
        size_t run = 1;
        // The packet's low seven bits hold the length less one, so 128 is the most that fits.
        while (run < 128 && i + run < count && same(i, i + run))
            ++run;
        if (run > 1) {
            // The top bit marks a run, whose pixel is stored once.
            file += static_cast<char>(0x80 | (run - 1));
            file.append(pixels, i * size, size);
            i += run;
            continue;
        }
        // Takes in a pixel only if it is the last or differs from the one after it, so that a
        // coming run gets its own packet. A B C C becomes a row of two and a run of two.
        while (run < 128 && i + run < count && (i + run + 1 == count || !same(i + run, i + run + 1)))
            ++run;
        file += static_cast<char>(run - 1);
        file.append(pixels, i * size, run * size);
        i += run;
    }
}

static bool Write(const Canvas& canvas, Channels channels, const std::string& name)
{
    const bool grey = channels == Channels::GLOSS, alpha = channels == Channels::COLOR_AND_GLOW;
    const size_t bytes = grey ? 1 : alpha ? 4 : 3;
    // Fields left at zero say that there is no name, no palette and no offset.
    std::string file(18, '\0');
    file[2] = grey ? 11 : 10; // run-length
    for (const size_t at : {12, 14}) {
        // Width and height, low byte first.
        file[at] = static_cast<char>(canvas.size & 255);
        file[at + 1] = static_cast<char>(canvas.size >> 8);
    }
    file[16] = static_cast<char>(bytes * 8);
    file[17] = static_cast<char>(0x20 | (alpha ? 8 : 0)); // top row first
    Pack(Pixels(canvas, channels), bytes, file);
    return ReplaceFile(name, file);
}

static Canvas Halve(const Canvas& canvas)
{
    Canvas half(canvas.size / 2);
    for (int y = 0; y < half.size; ++y)
        for (int x = 0; x < half.size; ++x) {
            // Starting at 2 rounds the mean to nearest: 1, 1, 0, 0 gives 1. Four times 255 still
            // gives 255, so the byte cannot overflow.
            int sum[5] = {2, 2, 2, 2, 2};
            for (int i = 0; i < 4; ++i) {
                const Canvas::Texel& t = canvas.At(x * 2 + (i & 1), y * 2 + (i >> 1));
                sum[0] += t.r, sum[1] += t.g, sum[2] += t.b, sum[3] += t.glow, sum[4] += t.gloss;
            }
            const auto mean = [&](int i) { return static_cast<std::uint8_t>(sum[i] / 4); };
            half.At(x, y) = {mean(0), mean(1), mean(2), mean(3), mean(4)};
        }
    return half;
}

} // namespace skin_file

bool SaveTarga(const Canvas& canvas, Channels channels, const std::string& file)
{
    return skin_file::Write(canvas, channels, file);
}

bool SaveSkin(const Canvas& canvas, Channels channels, const std::string& file)
{
    // Without a slash, `rfind` returns npos and adding 1 wraps to 0, so the whole string is the
    // file's name.
    const size_t slash = file.rfind('/') + 1;
    const Canvas medium = skin_file::Halve(canvas);
    const std::pair<const char*, Canvas> sizes[] = {
        {"High/", canvas}, {"Medium/", medium}, {"Low/", skin_file::Halve(medium)}};
    // Stops at the first failure and leaves the sizes already written in place.
    for (const auto& [folder, picture] : sizes)
        if (!CreateFolders(file.substr(0, slash) + folder) ||
            !SaveTarga(picture, channels, file.substr(0, slash) + folder + file.substr(slash)))
            return false;
    return true;
}
