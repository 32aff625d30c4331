// Paints the textures of skies:  skypainter DESCRIPTION PICTURE
//
// The description has a word and its numbers a line; what begins with "#" is a comment.
//   seed N        another one gives another sky
//   stars N       so many points of light, clear between them; the picture repeats without a seam
//   haze R G B    clouds of at most that colour, 0 to 255, all around the sky from pole to pole

#include "tools/Description.h"
#include "tools/models/SkinFile.h"

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <numbers>

constexpr int SIZE = 1024;

namespace {

struct Sky {
    std::uint32_t seed = 1;
    int stars = 0;
    float haze[3] = {};
};

} // namespace

static bool Read(const std::string& name, Sky& sky)
{
    return ReadDescription(name, [&](const std::string& word, std::istream& numbers) {
        if (word == "seed")
            numbers >> sky.seed;
        else if (word == "stars")
            numbers >> sky.stars;
        else if (word == "haze")
            numbers >> sky.haze[0] >> sky.haze[1] >> sky.haze[2];
        else
            return false;
        return true;
    });
}

// -- Stars ------------------------------------------------------------------------------------------------------------

static void PaintStar(Canvas& canvas, float x, float y, float brightness, const std::uint8_t (&color)[3])
{
    // Bright ones are a little larger and have a faint halo.
    const float radius = 0.75f + 0.55f * brightness;
    const int reach = 5;
    for (int dy = -reach; dy <= reach; ++dy)
        for (int dx = -reach; dx <= reach; ++dx) {
            const int left = static_cast<int>(x) + dx, top = static_cast<int>(y) + dy;
            const float fromX = static_cast<float>(left) + 0.5f - x, fromY = static_cast<float>(top) + 0.5f - y;
            const float distance = (fromX * fromX + fromY * fromY) / (radius * radius);
            const float halo = 0.12f * brightness * brightness * std::exp(-distance * 0.12f);
            const float light = brightness * std::exp(-distance) + halo;
            Canvas::Texel& texel = canvas.At((left + SIZE) % SIZE, (top + SIZE) % SIZE);
            const auto glow = static_cast<std::uint8_t>(std::min(light, 1.0f) * 255);
            if (glow > texel.glow)
                texel = {color[0], color[1], color[2], glow, 0};
        }
}

static void PaintStars(Canvas& canvas, const Sky& sky)
{
    constexpr std::uint8_t colors[][3] = {
        {255, 255, 255}, {214, 226, 255}, {255, 236, 206}, {255, 214, 176}, {190, 208, 255}};
    for (Canvas::Texel& texel : canvas.texels)
        texel = {235, 240, 255, 0, 0}; // seen only at the rims of stars
    for (int i = 0; i < sky.stars; ++i) {
        const auto draw = [&](std::uint32_t what) { return Noise(static_cast<std::uint32_t>(i), what, 0, sky.seed); };
        const float rank = draw(2); // few are bright
        const auto color = static_cast<std::size_t>(draw(3) * static_cast<float>(std::size(colors)));
        PaintStar(canvas, draw(0) * SIZE, draw(1) * SIZE, 0.24f + 0.76f * std::pow(rank, 9.0f), colors[color]);
    }
}

// -- Haze -------------------------------------------------------------------------------------------------------------

static float SmoothNoise(const float (&p)[3], float scale, std::uint32_t seed)
{
    std::uint32_t cell[3];
    float at[3];
    for (int i = 0; i < 3; ++i) {
        const float place = (p[i] + 2) * scale;
        cell[i] = static_cast<std::uint32_t>(place);
        const float part = place - static_cast<float>(cell[i]);
        at[i] = part * part * (3 - 2 * part);
    }
    float sum = 0;
    for (std::uint32_t corner = 0; corner < 8; ++corner) {
        float weight = 1;
        for (int i = 0; i < 3; ++i)
            weight *= corner >> i & 1 ? at[i] : 1 - at[i];
        sum += weight * Noise(cell[0] + (corner & 1), cell[1] + (corner >> 1 & 1), cell[2] + (corner >> 2), seed);
    }
    return sum;
}

static float Clouds(const float (&p)[3], std::uint32_t seed)
{
    float sum = 0, weight = 0.5f, scale = 1.6f;
    for (std::uint32_t octave = 0; octave < 6; ++octave, weight *= 0.5f, scale *= 2.1f)
        sum += weight * SmoothNoise(p, scale, seed + octave);
    return sum;
}

// Worked out for directions, not for texels: so there is no seam, and nothing is pinched at the poles.
static void PaintHaze(Canvas& canvas, const Sky& sky)
{
    constexpr float pi = std::numbers::pi_v<float>;
    for (int y = 0; y < SIZE; ++y)
        for (int x = 0; x < SIZE; ++x) {
            const float down = pi * (static_cast<float>(y) + 0.5f) / SIZE;
            const float around = 2 * pi * (static_cast<float>(x) + 0.5f) / SIZE;
            const float p[3] = {std::sin(around) * std::sin(down), std::cos(around) * std::sin(down), std::cos(down)};
            const float band = std::exp(-p[2] * p[2] * 3.5f); // thick in the middle, thin toward the poles
            const float cloud = std::clamp((Clouds(p, sky.seed) - 0.37f) * 2.6f, 0.0f, 1.0f);
            const float warm = SmoothNoise(p, 1.9f, sky.seed + 99);
            const float light = (0.05f + 0.95f * cloud * cloud) * (0.25f + 0.75f * band);
            const float tint[3] = {0.75f + 0.5f * warm, 0.9f, 1.15f - 0.3f * warm};
            std::uint8_t color[3];
            for (std::uint32_t i = 0; i < 3; ++i) {
                // A little dither, or the dark gradients would show bands.
                const float unrest = Noise(static_cast<std::uint32_t>(x), static_cast<std::uint32_t>(y), i, sky.seed);
                color[i] = static_cast<std::uint8_t>(std::clamp(sky.haze[i] * light * tint[i] + unrest, 0.0f, 255.0f));
            }
            canvas.At(x, y) = {color[0], color[1], color[2], 255, 0};
        }
}

int main(int count, char** words)
{
    Sky sky;
    if (count != 3 || !Read(words[1], sky)) {
        std::fputs("skypainter DESCRIPTION PICTURE\n", stderr);
        return 1;
    }
    Canvas canvas(SIZE);
    if (sky.stars > 0)
        PaintStars(canvas, sky);
    else
        PaintHaze(canvas, sky);
    if (SaveTarga(canvas, sky.stars > 0 ? Channels::COLOR_AND_GLOW : Channels::COLOR, words[2]))
        return 0;
    std::fprintf(stderr, "%s cannot be written\n", words[2]);
    return 1;
}
