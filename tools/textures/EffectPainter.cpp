// Paints the textures of weapons, effects and hull damage:  effectpainter <file>.tga
//
// Each texture is a function from texture coordinates to a colour. Most are white with the shape in their alpha,
// because the effects tint them. Sprites become transparent before their border, and beams repeat without a seam.

#include "engine/images/ImageFile.h"
#include "engine/images/NiRawImageData.h"
#include "engine/math/NiColor.h"
#include "engine/math/NiPoint2.h"

#include <algorithm>
#include <cstdio>
#include <filesystem>
#include <numbers>

// -- Building blocks --------------------------------------------------------------------------------------------------

// Goes smoothly from 0 at `from` to 1 at `to`.
static float Ramp(float from, float to, float x)
{
    const float t = std::clamp((x - from) / (to - from), 0.0f, 1.0f);
    return t * t * (3 - 2 * t);
}

static float Bell(float x, float width) { return std::exp(-x * x / (width * width)); }

// 0 to 1, always the same for the same arguments.
static float Hash(int x, int y, int seed)
{
    std::uint32_t h = static_cast<std::uint32_t>(x) * 0x8DA6B343u ^ static_cast<std::uint32_t>(y) * 0xD8163841u ^
                      static_cast<std::uint32_t>(seed) * 0xCB1AB31Fu;
    h = (h ^ h >> 15) * 0x2C1B3C6Du;
    h = (h ^ h >> 12) * 0x297A2D39u;
    return static_cast<float>((h ^ h >> 15) & 0xFFFF) / 0xFFFF;
}

// Value noise from 0 to 1, with so many cells across the texture. It tiles.
static float Noise(NiPoint2 uv, int columns, int rows, int seed)
{
    const float x = (uv.x - std::floor(uv.x)) * static_cast<float>(columns);
    const float y = (uv.y - std::floor(uv.y)) * static_cast<float>(rows);
    const auto corner = [&](int dx, int dy) {
        return Hash((static_cast<int>(x) + dx) % columns, (static_cast<int>(y) + dy) % rows, seed);
    };
    const float across = Ramp(0, 1, x - std::floor(x)), down = Ramp(0, 1, y - std::floor(y));
    return std::lerp(std::lerp(corner(0, 0), corner(1, 0), across), std::lerp(corner(0, 1), corner(1, 1), across),
                     down);
}

static float Clouds(NiPoint2 uv, int columns, int rows, int seed)
{
    return 0.55f * Noise(uv, columns, rows, seed) + 0.3f * Noise(uv, 2 * columns, 2 * rows, seed + 1) +
           0.15f * Noise(uv, 4 * columns, 4 * rows, seed + 2);
}

static NiPoint2 FromCenter(NiPoint2 uv) { return (uv - NiPoint2{0.5f, 0.5f}) * 2; }
static float Radius(NiPoint2 uv) { return FromCenter(uv).Length(); } // 1 at the middle of each border
static NiColorA White(float alpha) { return {1, 1, 1, alpha}; }
static NiColorA Sprite(NiPoint2 uv, float alpha)
{
    return White(std::min(alpha, 1.0f) * Ramp(0.96f, 0.7f, Radius(uv)));
}

// A bright core in a soft halo.
static NiColorA Lamp(NiPoint2 uv, float coreWidth, float haloWidth, float haloStrength)
{
    return Sprite(uv, Bell(Radius(uv), coreWidth) + haloStrength * Bell(Radius(uv), haloWidth));
}

// -- Textures ---------------------------------------------------------------------------------------------------------

// At most one drop in each cell of a grid, with a thin trail above it.
static float RainDrops(NiPoint2 uv, int columns, int seed)
{
    const NiPoint2 grid{uv.x * static_cast<float>(columns), uv.y * static_cast<float>(columns) / 3};
    const int column = static_cast<int>(grid.x);
    const float y = grid.y + Hash(column, 0, seed + 1);
    const int row = static_cast<int>(y);
    if (Hash(column, row, seed) < 0.45f)
        return 0;
    const float aside = grid.x - std::floor(grid.x) - 0.35f - 0.3f * Hash(column, row, seed + 2);
    const float below = (y - std::floor(y) - 0.85f) * 3;
    const float trail = below < 0 ? Bell(aside, 0.09f) * Ramp(-2.4f * Hash(column, row, seed + 3) - 0.1f, 0, below) : 0;
    return std::max(Bell(std::hypot(aside, below), 0.17f), 0.7f * trail);
}

static NiColorA Rain(NiPoint2 uv)
{
    const float drops = std::max({RainDrops(uv, 18, 10), 0.85f * RainDrops(uv, 30, 20), 0.6f * RainDrops(uv, 48, 30)});
    const float film = 0.2f + 0.3f * Clouds(uv, 8, 4, 40);
    return White(std::min(drops + film, 1.0f) * Ramp(0.94f, 0.3f, Radius(uv)));
}

// Sixteen frames, row by row, of a ball of fire that swells, churns and burns out in holes.
static NiColorA Fire(NiPoint2 sheet)
{
    const float column = std::floor(sheet.x * 4), row = std::floor(sheet.y * 4);
    const NiPoint2 uv{sheet.x * 4 - column, sheet.y * 4 - row};
    const float age = (row * 4 + column) / 15;
    const NiPoint2 swollen = FromCenter(uv) * (0.5f - 0.15f * age);
    const float churn = std::lerp(Clouds(swollen, 5, 5, 50), Clouds(swollen + NiPoint2{0, 0.1f * age}, 6, 6, 60), age);
    const float body = Ramp(0.9f, 0.15f, Radius(uv) + 0.7f * (0.5f - churn));
    const float heat = std::clamp(body * (0.5f + churn), 0.0f, 1.0f);
    const float alpha = Sprite(uv, body * Ramp(0.55f * age - 0.2f, 0.55f * age + 0.2f, churn)).a;
    return {0.7f + 0.3f * heat, 0.35f + 0.65f * heat, 0.2f + 0.8f * heat * heat, alpha};
}

static NiColorA Smoke(NiPoint2 uv)
{
    const float billows = Clouds(uv, 4, 4, 70);
    return Sprite(uv, Ramp(0.95f, 0, Radius(uv) + 0.4f * (0.5f - billows)) * (0.6f + 0.6f * billows));
}

static NiColorA Ring(NiPoint2 uv)
{
    const float outside = Radius(uv) - 0.72f;
    return Sprite(uv, Bell(outside, outside > 0 ? 0.03f : 0.1f) * (0.5f + 0.6f * Clouds(uv, 6, 6, 80)));
}

// A torn plate of a hull, whose edges still glow.
static NiColorA Debris(NiPoint2 uv)
{
    constexpr int sides = 5;

    const NiPoint2 point = FromCenter(uv);
    float inside = 1; // the distance to the nearest edge
    for (int side = 0; side < sides; ++side) {
        const float angle =
            (static_cast<float>(side) + 0.7f * Hash(side, 0, 400)) * 2 * std::numbers::pi_v<float> / sides;
        const float across = point.x * std::cos(angle) + point.y * std::sin(angle);
        inside = std::min(inside, 0.3f + 0.4f * Hash(side, 1, 400) - across);
    }
    inside += 0.15f * (Clouds(uv, 5, 5, 410) - 0.5f);
    const float shade = 0.25f + 0.35f * Clouds(uv, 4, 4, 420), heat = Ramp(0.16f, 0.02f, inside);
    return {std::lerp(shade, 1.0f, heat), std::lerp(shade, 0.75f, heat), std::lerp(shade, 0.5f, heat),
            Ramp(0, 0.06f, inside)};
}

// u runs around the ship and v from the bow to the end of the tail.
static NiColorA AirFlow(NiPoint2 uv)
{
    const float streaks = Ramp(0.3f, 0.8f, Clouds(uv, 14, 2, 90));
    return {1, 0.62f - 0.35f * uv.y, 0.3f - 0.22f * uv.y,
            0.4f * streaks * Ramp(0.02f, 0.3f, uv.y) * Ramp(0.97f, 0.4f, uv.y)};
}

// Bright at the pole only. Further out it is faint and streaked, or the corners of the cap's outline would show.
static NiColorA ShockCap(NiPoint2 uv)
{
    const float radius = Radius(uv);
    const float streaks = Ramp(0.25f, 0.75f, Clouds(FromCenter(uv) * (0.4f / (radius + 0.05f)), 9, 9, 100));
    return {1, 0.85f - 0.4f * radius, 0.6f - 0.5f * radius,
            0.3f * Bell(radius, 0.2f) + 0.2f * streaks * Ramp(0.9f, 0, radius)};
}

// Frames 0 to 7 grow from a spark to a star with a long upright ray. The sprite is twice as tall as it is wide.
template <int FRAME> static NiColorA WarpFlash(NiPoint2 uv)
{
    const float size = (FRAME + 1) / 8.0f;
    const NiPoint2 p = FromCenter(uv);
    const float distance = std::hypot(p.x, 2 * p.y);
    const float core = Bell(distance, 0.16f * size) + Bell(p.x, 0.025f) * Bell(p.y, 0.5f * size) +
                       0.7f * Bell(p.y, 0.01f) * Bell(p.x, 0.6f * size);
    const float white = std::min(core, 1.0f);
    const float alpha = Sprite(uv, size * (core + 0.5f * Bell(distance, 0.5f * size))).a;
    return {0.35f + 0.65f * white, 0.6f + 0.4f * white, 1, alpha};
}

// v runs along the streak.
static NiColorA WarpTrail(NiPoint2 uv)
{
    const NiPoint2 p = FromCenter(uv);
    return {0.8f, 0.9f, 1, Ramp(0.95f, 0.1f, std::abs(p.x)) * Ramp(0.97f, 0, std::abs(p.y))};
}

// The dark glass of the view screen, with a slanting reflection of the lamps.
static NiColorA ScreenOff(NiPoint2 uv)
{
    const float light = 0.5f * Ramp(1.3f, 0, Radius(uv)) + 0.5f * Bell(uv.x + 0.4f * uv.y - 0.45f, 0.12f);
    return {0.01f + 0.05f * light, 0.02f + 0.06f * light, 0.025f + 0.06f * light, 1};
}

// Grains that are drawn out along their lines, and lines of uneven brightness.
template <int FRAME> static NiColorA ScreenStatic(NiPoint2 uv)
{
    const float grey = Noise(uv, 128, 128, 200 + FRAME) * (0.55f + 0.45f * Noise(uv, 2, 48, 210 + FRAME));
    return {0.85f * grey, 0.95f * grey, grey, 1};
}

// From char through red and orange to yellow.
static NiColorA Incandescent(float heat, float alpha)
{
    return {0.05f + 0.95f * Ramp(0, 0.6f, heat), 0.04f + 0.8f * Ramp(0.2f, 1.05f, heat),
            0.04f + 0.4f * Ramp(0.65f, 1.1f, heat), alpha};
}

// The rim of a hole: hot metal, with dark slag on it and small gaps burnt through.
static NiColorA BurningRim(NiPoint2 uv)
{
    return Incandescent(0.15f + 0.85f * Ramp(0.2f, 0.8f, Clouds(uv, 36, 36, 110)),
                        Ramp(0.28f, 0.36f, Clouds(uv, 26, 26, 120)));
}

// The inside of a hole: black wreckage with glowing cracks. In the six frames of a loop each patch flares up once.
template <int FRAME> static NiColorA Embers(NiPoint2 uv)
{
    const float flare =
        0.5f + 0.5f * std::sin(2 * std::numbers::pi_v<float> * (FRAME / 6.0f + 2 * Noise(uv, 5, 5, 130)));
    const float cracks = Bell(Clouds(uv, 7, 7, 140) - 0.5f, 0.035f),
                patches = Ramp(0.35f, 0.75f, Clouds(uv, 3, 3, 150));
    return Incandescent(
        0.2f * Clouds(uv, 16, 16, 160) + 0.12f * patches + cracks * (0.2f + patches * (0.3f + 0.35f * flare)), 1);
}

// -- Suns, lens flares and nebulae ------------------------------------------------------------------------------------

// Clouds that other clouds have pulled into whirls. It tiles.
static float Whirls(NiPoint2 uv, int cells, float pull, int seed)
{
    const NiPoint2 bent = uv + NiPoint2{Clouds(uv, 3, 3, seed + 3) - 0.5f, Clouds(uv, 3, 3, seed + 6) - 0.5f} * pull;
    return 0.85f * Clouds(bent, cells, cells, seed) + 0.15f * Clouds(bent, 8 * cells, 8 * cells, seed + 9);
}

// The core shows the colour. The shells around it show only the few wisps in the alpha.
static NiColorA SunSurface(NiPoint2 uv)
{
    const float heat = Ramp(0.2f, 0.75f, 0.55f * Whirls(uv, 4, 0.2f, 200) + 0.45f * Whirls(uv, 14, 0.08f, 210));
    return {0.94f + 0.06f * heat, 0.45f + 0.5f * heat, 0.08f + 0.55f * heat * heat,
            0.09f * Ramp(0.55f, 0.85f, Clouds(uv, 3, 3, 220))};
}

// Eight rows of eight frames. Two rows are one tongue of flame that flickers upward.
static NiColorA SunFlames(NiPoint2 sheet)
{
    const int column = static_cast<int>(sheet.x * 8), row = static_cast<int>(sheet.y * 8);
    const NiPoint2 uv{sheet.x * 8 - static_cast<float>(column), sheet.y * 8 - static_cast<float>(row)};
    const float age = static_cast<float>(row % 2 * 8 + column) / 15, height = 1 - uv.y;
    const int seed = 230 + 10 * (row / 2);
    const NiPoint2 rising{uv.x, 0.5f * uv.y + 0.4f * age};
    const float aside = FromCenter(uv).x + 1.1f * height * (Noise(rising, 1, 4, seed) - 0.5f);
    const float tongue = Bell(aside, 0.65f - 0.35f * height) * (0.3f + 1.5f * Clouds(rising, 6, 3, seed + 1));
    const float border =
        Ramp(0.95f, 0.6f, std::abs(FromCenter(uv).x)) * Ramp(0.03f, 0.14f, height) * Ramp(0.96f, 0.55f, height);
    return {1, 0.66f - 0.36f * height, 0.22f - 0.16f * height, tongue * border};
}

// The textures of a lens flare are one wedge of a disc, with the centre at the bottom and the rim at the top.
static float WedgeRadius(NiPoint2 uv) { return 1 - uv.y; }

static NiColorA FlareGlare(NiPoint2 uv)
{
    const float radius = WedgeRadius(uv), core = Bell(radius, 0.125f);
    return {1, 0.82f + 0.18f * core, 0.6f + 0.4f * core,
            (1.1f * core + 0.6f * std::exp(-4.5f * radius)) * Ramp(0.98f, 0.35f, radius)};
}

// A long ray between two short ones.
static NiColorA FlareRays(NiPoint2 uv)
{
    const float radius = WedgeRadius(uv), across = (uv.x - 0.5f) / radius; // -0.5 to 0.5 within the wedge
    const auto ray = [&](float position, float width, float length) {
        const float left = std::max(1 - radius / length, 0.0f);
        return Bell(across - position, width) * left * left;
    };
    const float rays = ray(0, 0.1f, 0.95f) + 0.7f * ray(-0.3f, 0.07f, 0.55f) + 0.6f * ray(0.27f, 0.08f, 0.7f);
    return {1, 0.9f, 0.74f, 0.19f * rays * Ramp(0.02f, 0.1f, radius)};
}

static NiColorA FlareDisc(NiPoint2 uv)
{
    const float radius = WedgeRadius(uv);
    return {1, 0.66f, 0.42f, (0.07f + 0.06f * radius) * Ramp(0.97f, 0.75f, radius)};
}

static NiColorA FlareRing(NiPoint2 uv)
{
    const float outside = WedgeRadius(uv) - 0.86f;
    return {0.5f + 1.5f * outside, 0.7f, 1, 0.1f * Bell(outside, outside > 0 ? 0.045f : 0.1f)};
}

// The outside of a nebula. The set's lights shade it.
static NiColorA NebulaCloud(NiPoint2 uv)
{
    const float billows = Ramp(0.2f, 0.8f, Whirls(uv, 3, 0.35f, 300)), tint = Clouds(uv, 2, 2, 320);
    const float brightness = 0.55f + 0.45f * billows;
    return {(0.36f + 0.14f * tint) * brightness, 0.72f * brightness, (0.62f + 0.24f * tint) * brightness,
            0.45f + 0.55f * billows};
}

// It multiplies the nebula's colour, so the wisps are dark.
static NiColorA NebulaWisps(NiPoint2 uv)
{
    const float wisps = Ramp(0.3f, 0.74f, Whirls(uv, 4, 0.45f, 330));
    const float shade = 0.62f - 0.3f * wisps;
    return {shade, shade, shade, 0.8f * wisps};
}

namespace {

struct Texture {
    const char* name;
    int size; // texels down, and across unless a width is given
    NiColorA (*paint)(NiPoint2 uv);
    int width = size;
};

} // namespace

static const Texture TEXTURES[] = {
    {"White", 8, [](NiPoint2) { return NiColorA{1, 1, 1, 1}; }},
    {"phaser", 128, [](NiPoint2 uv) { return White(0.7f + 0.3f * Clouds(uv, 3, 6, 1)); }},
    {"TractorBeam", 128, [](NiPoint2 uv) { return NiColorA{1, 1, 0.8f, 0.3f + 0.6f * Clouds(uv, 3, 10, 5)}; }},
    {"PhaserLights", 128, [](NiPoint2 uv) { return Lamp(uv, 0.14f, 0.45f, 0.3f); }},
    {"TorpedoCore", 64, [](NiPoint2 uv) { return Lamp(uv, 0.4f, 0.6f, 0.5f); }},
    {"TorpedoGlow", 64, [](NiPoint2 uv) { return Lamp(uv, 0.25f, 0.55f, 0.5f); }},
    {"RunningLight", 64, [](NiPoint2 uv) { return Lamp(uv, 0.25f, 0.55f, 0.4f); }},
    {"Spark", 32, [](NiPoint2 uv) { return Lamp(uv, 0.35f, 0.6f, 0.3f); }},
    {"Flash", 256, [](NiPoint2 uv) { return Lamp(uv, 0.2f, 0.48f, 0.55f); }},
    {"WarpFlash0", 128, WarpFlash<0>},
    {"WarpFlash1", 128, WarpFlash<1>},
    {"WarpFlash2", 128, WarpFlash<2>},
    {"WarpFlash3", 128, WarpFlash<3>},
    {"WarpFlash4", 128, WarpFlash<4>},
    {"WarpFlash5", 128, WarpFlash<5>},
    {"WarpFlash6", 128, WarpFlash<6>},
    {"WarpFlash7", 128, WarpFlash<7>},
    // A trail is some two pixels wide. With more texels across, the mip level for that width has lost its soft ends.
    {"WarpTrail", 32, WarpTrail, 8},
    {"ScreenOff", 128, ScreenOff},
    {"Static0", 256, ScreenStatic<0>},
    {"Static1", 256, ScreenStatic<1>},
    {"Static2", 256, ScreenStatic<2>},
    {"Static3", 256, ScreenStatic<3>},
    {"SunBase", 256, SunSurface},
    {"SunFlaresOrange", 512, SunFlames},
    {"FlareGlare", 256, FlareGlare},
    {"FlareRays", 256, FlareRays},
    {"FlareDisc", 64, FlareDisc},
    {"FlareRing", 128, FlareRing},
    {"NebulaCloud", 512, NebulaCloud},
    {"NebulaWisps", 512, NebulaWisps},
    {"Ring", 256, Ring},
    {"Smoke", 64, Smoke},
    {"Debris", 64, Debris},
    {"Fire", 512, Fire},
    {"sphere", 512, Rain},
    {"AtmosphereEffect", 256, AirFlow},
    {"AtmosphereEffectShockWave", 128, ShockCap},
    {"Damage", 512, BurningRim},
    {"Damage1", 256, [](NiPoint2 uv) { return Embers<0>(uv * 3); }},
    {"Embers0", 128, Embers<0>},
    {"Embers1", 128, Embers<1>},
    {"Embers2", 128, Embers<2>},
    {"Embers3", 128, Embers<3>},
    {"Embers4", 128, Embers<4>},
    {"Embers5", 128, Embers<5>},
};

static bool Write(const Texture& texture, const char* file)
{
    NiRawImageData image(NiRawImageData::FORMAT_RGBA, texture.width, texture.size);
    const auto center = [](int texel, int size) {
        return (static_cast<float>(texel) + 0.5f) / static_cast<float>(size);
    };
    for (int y = 0; y < texture.size; ++y) {
        std::uint8_t* byte = image.GetRow(y);
        for (int x = 0; x < texture.width; ++x) {
            const NiColorA color = texture.paint({center(x, texture.width), center(y, texture.size)});
            for (const float channel : {color.r, color.g, color.b, color.a})
                *byte++ = static_cast<std::uint8_t>(std::lround(std::clamp(channel, 0.0f, 1.0f) * 255));
        }
    }
    return WriteTargaFile(file, &image);
}

int main(int argc, char** argv)
{
    const std::string name = argc == 2 ? std::filesystem::path(argv[1]).stem().string() : "";
    const Texture* const texture = std::ranges::find(TEXTURES, name, &Texture::name);
    if (texture == std::end(TEXTURES)) {
        std::fprintf(stderr, "Usage: effectpainter <file>.tga, named after one of the textures in EffectPainter.cpp\n");
        return 2;
    }
    if (!Write(*texture, argv[1])) {
        std::fprintf(stderr, "%s could not be written.\n", argv[1]);
        return 1;
    }
    return 0;
}
