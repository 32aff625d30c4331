#include "tools/models/Brush.h"

// Rocks of the Gravel, about 150 across: broken faces, worn by dust, with a crater or two.
namespace asteroids_source {

using namespace shape;

float Shape(const NiPoint3& p, int seed)
{
    const auto chance = [&](int i) { return brush::Chance(i, seed); };
    float d = Ellipsoid(p, {62 + 24 * chance(1), 62 + 24 * chance(2), 50 + 20 * chance(3)});
    if (d > 40)
        return d - 16;
    for (int i = 0; i < 16; ++i) {
        const float z = 0.94f - static_cast<float>(i) * 0.125f, r = std::sqrt(1 - z * z),
                    a = static_cast<float>(i) * 2.399963f + 6 * chance(4);
        d = SmoothCut(d, 44 + 26 * chance(10 + i) - p.Dot({r * std::cos(a), r * std::sin(a), z}), 5);
    }
    for (int i = 0; i < 3; ++i) {
        const NiPoint3 way = NiPoint3(chance(30 + i) - 0.5f, chance(40 + i) - 0.5f, chance(50 + i) - 0.5f).Unitized();
        const float size = 12 + 16 * chance(60 + i);
        d = SmoothCut(d, Sphere(p - way * (54 + size * 0.4f), size), 7);
    }
    const NiPoint3 q = p + NiPoint3(static_cast<float>(seed) * 100, 0, 0);
    return (d + 9 * (brush::Clouds(q * 0.035f, 4) - 0.5f)) * 0.8f;
}

Paint Skin(const Surface& s)
{
    const float grain = brush::Clouds(s.place * 0.05f), fine = brush::Clouds(s.place * 0.3f, 3),
                vein = std::abs(brush::Clouds(s.place * 0.03f + NiPoint3(9, 9, 9)) - 0.5f);
    NiColor c = brush::Mix({0.30f, 0.26f, 0.22f}, {0.42f, 0.37f, 0.31f}, grain * 1.4f - 0.2f) * (0.65f + 0.7f * fine);
    c = brush::Mix(c, {0.24f, 0.17f, 0.12f}, Step(0.03f, 0.005f, vein) * 0.5f);
    c = brush::Mix(c, brush::Grey(0.5f), s.edge * 0.3f);
    return {c * (0.3f + 0.7f * s.open), 0, 0.05f};
}

HullSource Rock(int seed)
{
    return {
        .bounds = {{-98, -98, -98}, {98, 98, 98}},
        .cell = 2.5f,
        .shade = 14,
        .shape = [seed](const NiPoint3& p) { return Shape(p, seed); },
        .part = nullptr,
        .paint = Skin,
        .levels = {{700, 512}},
        .lights = Lights::NONE,
    };
}

} // namespace asteroids_source

const HullSource asteroids[4] = {asteroids_source::Rock(1), asteroids_source::Rock(2), asteroids_source::Rock(3),
                                 asteroids_source::Rock(4)};
