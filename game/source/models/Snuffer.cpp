/*
 * Builds two ships from shared distance functions, negative inside the metal. The plain one joins
 * six parts in Shape, bores the engines, and is painted by Skin, which picks a treatment by the
 * nearest part and then by place. The leader's ship adds a wick and vanes to the same Shape; its
 * paint calls Skin for the rest of the hull and drains the colour and glow from the result. A
 * change to a part or to Skin therefore reaches both. The bow points along +y.
 */
#include "tools/models/Brush.h"

// The raiders' ship, 110 long, after the tool that puts out candles: a sooty bell that opens forward with a coal
// glowing inside, a ringed handle, and a finger ring that holds the engines.
namespace snuffer_source {

using namespace shape;

constexpr NiPoint2 bellOutside[] = {{-4, 4.5f}, {2, 9}, {10, 14}, {24, 17.5f}, {40, 20.5f}, {50, 24}, {55, 25}};
constexpr NiPoint3 COAL{0, 19, 0};

static float Around(const NiPoint3& p) { return Length(p.x, p.z); }

static float Bell(const NiPoint3& p)
{
    const float r = Around(p), out = Profile(p.y, bellOutside);
    const NiPoint3 side = Sector({p.x, p.z, p.y}, 8); // x outward, y along the rim, z along the ship
    // Where the bell widens, the radial gap is longer than the true distance, so it is scaled
    // down. From y = 2 to 10 the radius grows 5 in 8, which makes the true distance about 0.85 of
    // the gap.
    float d = Extrude((r - out) * 0.85f, p.y - 25.5f, 28.5f);
    // hoops: the last is the lip
    for (const float y : {6.0f, 30.0f})
        d = Union(d, Extrude((r - out - 0.9f) * 0.85f, p.y - y, 1.2f));
    d = Union(d, Extrude((r - out - 1.1f) * 0.85f, p.y - 51, 2.6f));
    // ribs from shoulder to lip
    d = Union(d, Common((r - out - 0.9f) * 0.85f, Common(std::abs(side.y) - 0.9f, std::abs(p.y - 29) - 24)));
    // Hoops and ribs were added as solid slices through the whole bell, so the hollow has to come
    // after them. It leaves a wall 2.4 thick from y = 8 on; behind that the bell stays solid.
    d = Cut(d, Extrude((r - out + 2.4f) * 0.85f, p.y - 40, 32));
    // slits that let the coal shine out, between the ribs
    const NiPoint2 turned = Turn(p.x, p.z, 3.14159265f / 8);
    // The turn is half of one of the eight sectors, so these sectors centre between the ribs.
    const NiPoint3 gap = Sector({turned.x, turned.y, p.y}, 8);
    d = Cut(d, Box({gap.x - 15, gap.y, gap.z - 19}, {8, 1.3f, 7}, 1));
    // the lip is bitten by years of fire
    return Cut(d, Length(gap.y, gap.z - 59) - 6.2f);
}

static float Coal(const NiPoint3& p)
{
    const NiPoint3 q = p - COAL;
    float d = Sphere(q, 7.2f) + 0.9f * std::sin(q.x * 0.9f) * std::sin(q.y * 1.0f + 1) * std::sin(q.z * 0.8f + 2);
    return d * 0.8f;
}
static float Grate(const NiPoint3& p)
{
    // Four claws: each rises from the solid base at y = 6, bends outward to 8.4 at y = 15 and
    // closes round the coal.
    const NiPoint3 side = Sector({p.x, p.z, p.y}, 4);
    float d = Limb({side.x, side.y, side.z}, {1, 0, 6}, {8.4f, 0, 15}, 1.5f, 1.1f);
    d = Union(d, Limb({side.x, side.y, side.z}, {8.4f, 0, 15}, {7.2f, 0, 25}, 1.1f, 0.8f));
    return d;
}

static float Handle(const NiPoint3& p)
{
    constexpr NiPoint2 turned[] = {{-42, 3.4f}, {-36, 2.6f}, {-30, 4.4f}, {-24, 3.0f},
                                   {-16, 5.2f}, {-8, 3.4f},  {0, 5.5f}};
    const float r = Around(p);
    float d = Extrude((r - Profile(p.y, turned)) * 0.8f, p.y + 20, 23);
    for (const float y : {-36.0f, -24.0f, -8.0f})
        d = Union(d, BandY({p.x, p.y - y, p.z}, 2.5f, 3.3f, 0.9f, 0.3f));
    // bolt throwers on both sides, ahead of the handle
    const NiPoint3 q = MirrorX(p);
    d = Union(d, RodY({q.x - 8.5f, q.y + 10, q.z}, 1.8f, 11), Box({q.x - 6, q.y + 14, q.z}, {3.4f, 3, 1.5f}, 0.4f));
    d = Union(d, RodY({q.x - 8.5f, q.y + 18, q.z}, 2.6f, 3.4f));
    return Cut(d, RodY({q.x - 8.5f, q.y - 2, q.z}, 0.9f, 5));
}

// The finger ring lies level behind the handle; its two engines point aft.
static float Finger(const NiPoint3& p)
{
    const NiPoint3 q{p.x, p.y + 45, p.z};
    const float r = Length(q.x, q.y);
    // The ring's centre is at y = -45 and its radius 9.2; Skin uses the same centre for the ring's
    // angle.
    float d = RoundBox2(r - 9.2f, q.z, 2.3f, 3.0f, 1.1f);
    // thumb piece above
    constexpr NiPoint2 thumb[] = {{-50, 2}, {-34, 2}, {-37, 5}, {-46, 14}, {-54, 15}, {-52, 9}};
    return Union(d, Extrude(Outline(p.y, p.z, thumb) - 0.2f, p.x, 1.1f));
}
static float Engines(const NiPoint3& p)
{
    const NiPoint3 q{std::abs(p.x) - 11.5f, p.y + 47, p.z};
    const float r = Around(q);
    float d = Union(Extrude((r - 4.2f + 0.06f * q.y) * 0.95f, q.y, 7.2f), RodY({q.x, q.y - 1, q.z}, 4.9f, 1),
                    RodY({q.x, q.y + 5.8f, q.z}, 5.2f, 0.8f));
    d = Union(d, Extrude((r - 3.6f + 0.25f * (q.y - 7)) * 0.9f, q.y - 9, 2.4f));
    return d;
}
static float Shape(const NiPoint3& p)
{
    const float d = Union(Bell(p), Coal(p), Grate(p), Handle(p), Finger(p), Engines(p));
    // Bored after the union, because the finger ring reaches into the bore: at y = -50 it extends
    // to x = 10.4, and the bore starts at 8. The bore's floor is at y = -50.
    return Cut(d, RodY({std::abs(p.x) - 11.5f, p.y + 55, p.z}, 3.5f, 5));
}

constexpr NiColor IRON{0.32f, 0.31f, 0.31f}, RUST{0.36f, 0.15f, 0.08f}, PEWTER{0.5f, 0.47f, 0.44f},
    EMBER{1.0f, 0.30f, 0.06f};

// Dull red, with veins where it burns and a crust of ash.
static Paint Burning(const NiPoint3& p, float heat)
{
    // Veins run where the noise is near 0.5: there the value is 1, and it falls to 0 at about 0.39
    // and 0.61.
    const float veins = 1 - std::abs(brush::Clouds(p * 0.55f, 4) * 2 - 1) * 4.5f;
    const float burn = Clamp01(heat * 0.55f + std::max(0.0f, veins) * 0.75f);
    return {brush::Mix({0.16f, 0.05f, 0.04f}, brush::Mix(EMBER, {1.0f, 0.74f, 0.34f}, burn * burn), burn),
            0.25f + 0.75f * burn, 0};
}

// The order must match the list in PartAt, whose index is the part; Skin also relies on BELL,
// COALS and GRATE coming before HANDLE.
enum Part { BELL, COALS, GRATE, HANDLE, FINGER, ENGINE };
static int PartAt(const NiPoint3& p) { return Nearest({Bell(p), Coal(p), Grate(p), Handle(p), Finger(p), Engines(p)}); }

static Paint Skin(const Surface& s)
{
    const NiPoint3& p = s.place;
    const float r = Around(p), round = std::atan2(p.x, p.z);
    if (s.part == COALS)
        return Burning(p, 0.55f);
    Paint paint;
    if (s.part == BELL) {
        // Hoops stand out 0.9 or more, so 0.3 tells them apart; the ribs pass as well and become
        // pewter too.
        const bool hoop = r > Profile(p.y, bellOutside) + 0.3f;
        paint = brush::Steel(s,
                             hoop                        ? PEWTER
                             : std::abs(p.y - 43) < 1.6f ? RUST * 1.25f
                                                         : IRON,
                             p.y, round * 15, {9, 4.4f, 5});
        // soot thickens toward the lip, rust runs back from the hoops
        const float soot = Step(26, 56, p.y + 16 * (brush::Clouds(p * 0.16f) - 0.5f));
        paint.colour = brush::Mix(paint.colour, brush::Grey(0.12f), soot * 0.75f);
        const float rust = Step(0.52f, 0.75f, brush::Clouds({p.x * 0.35f, p.y * 0.09f, p.z * 0.35f}));
        paint.colour = brush::Mix(paint.colour, RUST * (0.5f + 0.5f * s.open), rust * 0.55f);
        paint.gloss *= 1 - 0.8f * soot;
    } else if (p.y < -49.5f && p.y > -54.2f && Length(std::abs(p.x) - 11.5f, p.z) < 3.6f) {
        // Heat is 1.1 at the bore's floor, y = -50, and falls to 0.3 at -54, so the depth burns
        // brightest.
        return Burning(p * 1.2f, 1.1f + 0.2f * (p.y + 50));
    } else {
        const bool ring = s.part == HANDLE && r > 4.9f;
        paint = brush::Steel(s,
                             s.part == GRATE            ? IRON * 0.6f
                             : ring || s.part == ENGINE ? PEWTER * 0.9f
                                                        : IRON * 1.25f,
                             p.y, s.part == FINGER ? std::atan2(p.x, p.y + 45) * 9 : round * 5, {6, 2.6f, 7});
        const float rust = Step(0.5f, 0.72f, brush::Clouds(p * 0.3f));
        paint.colour = brush::Mix(paint.colour, RUST * (0.5f + 0.5f * s.open), rust * 0.5f);
    }
    // what the coal lights: the inside of the bell, and the rims of the slits
    if (s.part < HANDLE) {
        // The edges are given in falling order: the factor is 1 from 1.6 inside the profile, which
        // takes in the inner wall at 2.4, and 0 from 0.3 inside it outward. Slit rims fall
        // between.
        const float far = (p - COAL).Length(), inside = Step(0.3f, -1.0f, r - Profile(p.y, bellOutside) + 0.6f);
        paint.colour = brush::Mix(paint.colour, brush::Grey(0.22f), inside * 0.5f);
        brush::Shine(paint, EMBER * 2.6f, inside * 1.3f * std::exp(-std::max(0.0f, far - 8) / 17));
    }
    // low lamps behind slots in the handle
    if (s.part == HANDLE && r < 5.6f && std::abs(p.x) < 5.6f && s.edge < 0.5f)
        for (const float y : {-30.0f, -16.0f}) {
            // The angle times 5 unrolls the handle, about 5 in radius, into the flat strip the
            // slots are laid on.
            const brush::Window slot =
                brush::Windows(round * 5, p.y - y, {1.9f, 0.7f, 2.0f, 0.7f, 0, static_cast<int>(-y)}, s.texel);
            paint.colour =
                brush::Mix(paint.colour, slot.light > 0 ? EMBER * slot.light : brush::Grey(0.03f), slot.pane);
            paint.glow = std::max(paint.glow, slot.light > 0 ? slot.pane : 0);
        }
    return paint;
}

// -- The leader's ship: an old wick sticks out of the bell, vanes steady her, and nothing on her shines
// -----------------

static float Wick(const NiPoint3& p)
{
    return Union(Limb(p, {0, 16, 0}, {0, 60, 1}, 2.6f, 1.9f), Limb(p, {0, 60, 1}, {2.5f, 73, 6}, 1.9f, 1.1f));
}
static float Vanes(const NiPoint3& p)
{
    const NiPoint2 turned = Turn(p.x, p.z, 0.78539816f);
    const NiPoint3 q = Sector({turned.x, turned.y, p.y}, 4);
    return Box({q.x - 13, q.y, q.z + 19 + 0.35f * q.x}, {12, 0.9f, 5}, 0.3f) * 0.9f;
}
static float ColdWickShape(const NiPoint3& p) { return Union(Shape(p), Wick(p), Vanes(p)); }

static Paint ColdWickSkin(const Surface& s)
{
    constexpr NiColor BONE{0.62f, 0.60f, 0.54f}, SOOT{0.12f, 0.12f, 0.14f};
    const NiPoint3& p = s.place;
    // PartAt knows neither wick nor vanes, so they are found by their own distance before Skin is
    // asked.
    const bool isWick = Wick(p) < 0.4f, isVane = Vanes(p) < 0.4f;
    Paint paint = isWick || isVane ? brush::Steel(s, brush::Grey(0.3f), p.y, p.x + p.z, {7, 4, 9}) : Skin(s);
    const float grey = (paint.colour.r + paint.colour.g + paint.colour.b) / 3;
    const bool band = !isWick && (isVane ? Length(p.x, p.z) > 19 : std::abs(p.y - 43) < 4.5f || std::abs(p.y - 12) < 2);
    const float worn = brush::Clouds(p * 0.25f);
    paint.colour = brush::Mix(brush::Grey(std::min(grey, 0.5f) * 0.8f), band ? BONE : SOOT, band ? worn : 0.4f * worn);
    // Puts out coal, engines and slots, all of which Skin may have lit.
    paint.glow = 0;
    return paint;
}

} // namespace snuffer_source

const HullSource snuffer{
    .bounds = {{-28, -58, -28}, {28, 57, 28}},
    .cell = 0.36f,
    .shade = 5,
    .shape = snuffer_source::Shape,
    .part = snuffer_source::PartAt,
    .paint = snuffer_source::Skin,
    .levels = {{8000, 2048}, {1600, 512}, {400, 128}},
};
// The bounds reach 20 further forward, since the wick ends near y = 74.
const HullSource coldWick{
    .bounds = {{-28, -58, -28}, {28, 77, 28}},
    .cell = 0.36f,
    .shade = 5,
    .shape = snuffer_source::ColdWickShape,
    .part = snuffer_source::PartAt,
    .paint = snuffer_source::ColdWickSkin,
    .levels = {{8000, 2048}, {1600, 512}, {400, 128}},
};
