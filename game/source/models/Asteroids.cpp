/*
 * Makes four rocks that differ only by a seed. Rock() stores the seed in a closure, Shape() slices
 * facets and craters out of an ellipsoid and roughens the rest with noise, and Skin() colours the
 * surface. Skin() knows no seed: its pattern follows from the place and from what the surface
 * reports.
 */
#include "tools/models/Brush.h"

// Rocks of the Gravel, about 150 long: shards with broken faces, ridges and craters.
namespace asteroids_source {

using namespace shape;

static NiPoint3 Stretch(const NiPoint3& p, const NiPoint3& by) { return {p.x * by.x, p.y * by.y, p.z * by.z}; }

static float Shape(const NiPoint3& p, int seed)
{
    const auto chance = [&](int i) { return brush::Chance(i, seed); };
    const NiPoint3 radii[] = {{92, 58, 46}, {84, 80, 44}, {78, 70, 64}, {92, 50, 56}};
    // Seeds 1, 2 and 3 take the rows after the first, and seed 4 wraps round to it.
    const NiPoint3& size = radii[seed % 4];
    float d = Ellipsoid(p, size);
    // Far out the cuts and the noise are skipped. At 40 this gives 24, the same as the factor 0.6
    // below.
    if (d > 40)
        return d - 16;
    for (int i = 0; i < 16; ++i) {
        // Steps by the golden angle spread 16 directions over the sphere. z runs from 0.94 to
        // -0.935, so the root stays real.
        const float z = 0.94f - static_cast<float>(i) * 0.125f, r = std::sqrt(1 - z * z),
                    a = static_cast<float>(i) * 2.399963f + 6 * chance(4);
        const NiPoint3 face{r * std::cos(a), r * std::sin(a), z};
        // The length is how far the ellipsoid reaches along the face, so a fraction of it sets the
        // plane inside.
        d = SmoothCut(d, Stretch(face, size).Length() * (0.6f + 0.34f * chance(10 + i)) - p.Dot(face), 2);
    }
    for (int i = 0; i < 9; ++i) {
        const NiPoint3 way = NiPoint3(chance(30 + i) - 0.5f, chance(40 + i) - 0.5f, chance(50 + i) - 0.5f).Unitized();
        const float crater = 8 + 18 * chance(60 + i) * chance(70 + i);
        d = SmoothCut(d, Sphere(p - Stretch(way, size) * 0.86f - way * (crater * 0.4f), crater), 6);
    }
    // A shift of 100 per seed gives each rock its own stretch of noise.
    const NiPoint3 q = p + NiPoint3(static_cast<float>(seed) * 100, 0, 0);
    const float ridges = std::abs(brush::Clouds(q * 0.03f, 3) - 0.5f);
    return (d + 17 * ridges + 5 * (brush::Clouds(q * 0.1f, 2) - 0.5f)) * 0.6f;
}

static Paint Skin(const Surface& s)
{
    const float grain = brush::Clouds(s.place * 0.05f), fine = brush::Clouds(s.place * 0.35f, 4),
                vein = std::abs(brush::Clouds(s.place * 0.045f + NiPoint3(9, 9, 9), 6) - 0.5f);
    NiColor c = brush::Mix({0.27f, 0.25f, 0.24f}, {0.5f, 0.42f, 0.33f}, grain * 1.4f - 0.2f) * (0.45f + 1.1f * fine);
    c = brush::Mix(c, {0.12f, 0.10f, 0.09f}, Step(0.012f, 0.002f, vein) * 0.6f);
    c = brush::Mix(c, brush::Grey(0.5f), s.edge * 0.3f);
    return {c * (0.3f + 0.7f * s.open), 0, 0.05f};
}

static HullSource Rock(int seed)
{
    return {
        .bounds = {{-98, -98, -98}, {98, 98, 98}},
        .cell = 2.5f,
        .shade = 14,
        .shape = [seed](const NiPoint3& p) { return Shape(p, seed); },
        .part = nullptr,
        .paint = Skin,
        .levels = {{2600, 1024}, {600, 256}, {150, 128}},
        .lights = Lights::NONE,
    };
}

} // namespace asteroids_source

const HullSource asteroids[4] = {asteroids_source::Rock(1), asteroids_source::Rock(2), asteroids_source::Rock(3),
                                 asteroids_source::Rock(4)};
