#include "tools/models/Brush.h"

// A lane light, 92 high: a buoy with a ballast weight below and a lantern on top, in a cage against drifting rock. This
// one is dead: its lens is dark and soot has crept over the cage.
namespace beacon_source {

using namespace shape;

constexpr float LAMP = 27; // middle of the lantern
constexpr NiPoint2 hullRadius[] = {{-20, 5}, {-15, 13}, {-6, 17}, {3, 16}, {10, 9}, {14, 7}};

static float Buoy(const NiPoint3& p)
{
    const float r = Length(p.x, p.y);
    float d = Extrude((r - Profile(p.z, hullRadius)) * 0.9f, p.z + 3, 16);
    for (const float z : {-8.0f, 2.0f})
        d = Union(d, Extrude(r - Profile(z, hullRadius) - 1.2f, p.z - z, 0.9f));
    const NiPoint3 lug = Sector(p, 4);
    return Union(d, Box({lug.x - 18, lug.y, lug.z + 3}, {3, 1.6f, 3}, 0.4f));
}

static float Ballast(const NiPoint3& p)
{
    const float d = Union(Limb(p, {0, 0, -18}, {0, 0, -36}, 1.6f, 1.6f), Ellipsoid({p.x, p.y, p.z + 40}, {6, 6, 5}));
    return Union(d, BandZ({p.x, p.y, p.z + 40}, 6, 1, 1.2f, 0.3f));
}

static float Lantern(const NiPoint3& p)
{
    float d = BandZ({p.x, p.y, p.z - 13.5f}, 0, 11, 1.6f, 0.4f);
    d = Union(d, RodZ({p.x, p.y, p.z - LAMP}, 6.5f, 11));
    const float roof = Common(Ellipsoid({p.x, p.y, p.z - 38}, {10, 10, 7}), 38 - p.z);
    return Union(d, roof, Limb(p, {0, 0, 44}, {0, 0, 52}, 0.9f, 0.7f));
}

// Bars from the buoy's deck over the lantern.
static float Cage(const NiPoint3& p)
{
    const NiPoint3 q = Sector(p, 6);
    const float d =
        Union(Limb(q, {11, 0, 13}, {13, 0, LAMP}, 0.8f, 0.8f), Limb(q, {13, 0, LAMP}, {8, 0, 40}, 0.8f, 0.8f));
    return Union(d, BandZ({p.x, p.y, p.z - LAMP}, 13, 0.7f, 0.8f, 0.3f));
}

// A chain that hangs down from z = 0. Its links touch, since a hull must be in one piece.
static float Chain(const NiPoint3& p, int links)
{
    constexpr float half = 5, bend = 5, thick = 2.1f, pitch = 2 * (half + bend - thick) + 0.7f;
    const float nearest = std::round(-p.z / pitch - 0.5f);
    float d = 1e30f;
    for (const float n : {nearest - 1, nearest, nearest + 1}) {
        if (n < 0 || n >= static_cast<float>(links))
            continue;
        const bool turned = static_cast<int>(n) % 2 == 1;
        const float z = p.z + (n + 0.5f) * pitch, across = turned ? p.y : p.x, deep = turned ? p.x : p.y;
        d = Union(d, Length(Length(across, std::max(std::abs(z) - half, 0.0f)) - bend, deep) - thick);
    }
    return d;
}
// What the storm has left of it, below the ballast. The last link is torn open. It is just so long that the middle of
// the whole hull lies in the ballast, for that is where a tractor beam aims.
static float TornChain(const NiPoint3& p)
{
    const float down = std::max(-43 - p.z, 0.0f);
    const NiPoint3 q{p.x - 13 * (1 - std::cos(down / 40)), p.y - 7 * std::sin(down / 34), p.z + 43};
    return Cut(Chain(q, 5), Box({q.x - 5, q.y, q.z + 79}, {4, 5, 5})) * 0.85f;
}

static float Shape(const NiPoint3& p) { return Union(Buoy(p), Ballast(p), Lantern(p), Cage(p)); }
static float DriftingShape(const NiPoint3& p) { return Union(Shape(p), TornChain(p)); }
static float ChainShape(const NiPoint3& p) { return Chain({p.x, p.y, p.z - 140}, 17); }
static int PartAt(const NiPoint3& p) { return Nearest({Buoy(p), Ballast(p), Lantern(p), Cage(p)}); }

constexpr NiColor RED{0.46f, 0.12f, 0.08f}, WHITEWASH{0.66f, 0.64f, 0.59f}, IRON{0.20f, 0.21f, 0.23f},
    COPPER{0.24f, 0.38f, 0.33f};

static Paint Skin(const Surface& s)
{
    const NiPoint3& p = s.place;
    const float round = std::atan2(p.y, p.x), r = Length(p.x, p.y);
    if (s.part == 2 && std::abs(p.z - LAMP) < 8.5f && r < 7.2f && std::abs(s.normal.z) < 0.5f) { // cold glass
        const float column = round * 10 / 6.2831853f;
        const float bar = std::max(brush::Line((column - std::round(column)) * 4, 0.35f, s.texel),
                                   brush::Line(std::abs(p.z - LAMP) - 4, 0.3f, s.texel));
        return {brush::Mix({0.06f, 0.08f, 0.09f}, IRON, bar), 0, 0.9f};
    }
    const bool stripe = s.part == 0 && p.z > -9 && p.z < 3;
    const NiColor tone = s.part == 0 ? (stripe ? WHITEWASH : RED) : s.part == 2 && p.z > 37 ? COPPER : IRON * 1.5f;
    Paint paint = brush::Steel(s, tone, round * 15, p.z, {7, 4, 3});
    const float soot = brush::Clouds(p * 0.09f, 3) * std::clamp((p.z + 10) / 40, 0.0f, 1.0f);
    paint.colour = brush::Mix(paint.colour, IRON * 0.25f, std::clamp(soot * 1.6f - 0.35f, 0.0f, 0.9f));
    return paint;
}

static Paint ChainSkin(const Surface& s)
{
    constexpr NiColor WORN{0.52f, 0.52f, 0.54f}, RUST{0.46f, 0.22f, 0.10f};
    Paint paint = brush::Steel(s, WORN, s.place.z, s.place.x + s.place.y, {9, 5, 4});
    paint.colour = brush::Mix(paint.colour, RUST, 0.75f * Step(0.42f, 0.68f, brush::Clouds(s.place * 0.16f)));
    return paint;
}
static Paint DriftingSkin(const Surface& s) { return TornChain(s.place) < 0.3f ? ChainSkin(s) : Skin(s); }

} // namespace beacon_source

const HullSource beacon{
    .bounds = {{-25, -25, -50}, {25, 25, 56}},
    .cell = 0.42f,
    .shade = 5,
    .shape = beacon_source::Shape,
    .part = beacon_source::PartAt,
    .paint = beacon_source::Skin,
    .levels = {{6000, 1024}, {1800, 256}, {500, 64}},
};
// The same light after a storm, with a piece of its chain.
const HullSource driftingLight{
    .bounds = {{-25, -25, -135}, {30, 25, 56}},
    .cell = 0.42f,
    .shade = 5,
    .shape = beacon_source::DriftingShape,
    .part = beacon_source::PartAt,
    .paint = beacon_source::DriftingSkin,
    .levels = {{9000, 1024}, {2600, 256}, {900, 128}},
};
// A whole chain, 280 long, between a light and its stone.
const HullSource chain{
    .bounds = {{-12, -12, -150}, {12, 12, 144}},
    .cell = 0.5f,
    .shade = 3,
    .shape = beacon_source::ChainShape,
    .part = nullptr,
    .paint = beacon_source::ChainSkin,
    .levels = {{9000, 512}, {3000, 256}, {1000, 128}},
};
