#include "tools/models/Brush.h"

// What is seen behind the raiders' leader when he calls: sooty plates between ribs, lanterns that he has put out, and a
// pan of coals. A unit is 2.5 cm. He stands at the origin and looks toward +Y, where the camera is.
namespace raider_cabin_source {

using namespace shape;

constexpr float WALL = -42;
constexpr NiPoint3 COALS{30, -30, 56};
constexpr NiPoint3 lanterns[] = {{-38, -33, 78}, {-22, -34, 86}, {14, -34, 84}};

static float Wall(const NiPoint3& p)
{
    float d = Box({p.x, p.y - WALL + 6, p.z - 66}, {74, 6, 44});
    const float rib = p.x - std::round(p.x / 24) * 24; // each leans inward at the top, as a hull's does
    d = Union(d, Box({rib, p.y - WALL - 1 - 0.08f * std::max(p.z - 60, 0.0f), p.z - 66}, {2, 3, 44}) * 0.95f);
    return Union(d, Box({p.x, p.y - WALL, p.z - 98}, {74, 6, 3}), Box({p.x, p.y - WALL, p.z - 52}, {74, 2, 1.5f}));
}

static float Lanterns(const NiPoint3& p)
{
    float d = 1e30f;
    for (const NiPoint3& lantern : lanterns) {
        const NiPoint3 q = p - lantern;
        d = Union(d, RodZ(q, 3, 3.6f), RodZ({q.x, q.y, q.z - 4.4f}, 3.8f, 1), RodZ({q.x, q.y, q.z + 4}, 3.8f, 0.8f),
                  Limb(p, lantern, {lantern.x, lantern.y, 99}, 0.8f),
                  Limb(p, {lantern.x, lantern.y, 98}, {lantern.x, WALL, 98}, 1.2f));
    }
    return d;
}

static float Pan(const NiPoint3& p)
{
    const NiPoint3 q = p - COALS;
    const float bowl = std::max(Ellipsoid(q, {11, 8, 7}), q.z - 1);
    const float heap = Ellipsoid({q.x, q.y, q.z}, {9, 6.5f, 3.4f}) + 0.5f * std::sin(q.x * 1.3f) * std::sin(q.y * 1.5f);
    return Union(bowl * 0.8f, heap * 0.7f, Limb(p, {COALS.x, WALL - 1, 46}, {COALS.x, COALS.y, 50}, 1.6f));
}

static float Shape(const NiPoint3& p) { return Union(Wall(p), Lanterns(p), Pan(p)); }
static int PartAt(const NiPoint3& p) { return Nearest({Wall(p), Lanterns(p), Pan(p)}); }

constexpr NiColor IRON{0.17f, 0.16f, 0.17f}, RUST{0.26f, 0.11f, 0.06f}, EMBER{1.0f, 0.28f, 0.06f};

static Paint Skin(const Surface& s)
{
    const NiPoint3& p = s.place;
    if (s.part == 2 && p.z > COALS.z + 0.8f) {
        const float veins = 1 - std::abs(brush::Clouds(p * 0.7f) * 2 - 1) * 4;
        return {brush::Mix({0.14f, 0.04f, 0.03f}, EMBER, Clamp01(0.35f + veins)), 1, 0};
    }
    Paint paint = brush::Steel(s, s.part == 1 ? IRON * 1.8f : IRON, p.z, p.x, {22, 12, 5});
    const float rust = Step(0.5f, 0.75f, brush::Clouds({p.x * 0.12f, p.y * 0.2f, p.z * 0.04f}));
    paint.colour = brush::Mix(paint.colour, RUST, 0.6f * rust);
    brush::Shine(paint, EMBER, 0.7f * brush::Spill(s, COALS + NiPoint3(0, 4, 6), 22));
    return paint;
}

} // namespace raider_cabin_source

const HullSource raiderCabin{
    .bounds = {{-76, -56, 20}, {76, -18, 112}},
    .cell = 0.7f,
    .shade = 8,
    .shape = raider_cabin_source::Shape,
    .part = raider_cabin_source::PartAt,
    .paint = raider_cabin_source::Skin,
    .levels = {{5000, 2048}},
};
