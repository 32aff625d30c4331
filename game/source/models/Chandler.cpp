/*
 * Models a ship from five distance functions, with y along its length, the bow at positive y and z
 * up. Shape() joins the parts and PartAt() numbers the nearest. Skin() goes by that number,
 * passing load and house to their own painters, which work out from the position which drum, hoop
 * or deck they are on. Sizes in the painters therefore repeat those of the shapes and must change
 * with them.
 */
#include "tools/models/Brush.h"

// The freighter, 170 long: a lattice back with drums of lamp oil and wax slung on both sides, a blunt bow that pushes
// dust aside, and a tall house aft from which the crew looks over its load.
namespace chandler_source {

using namespace shape;

// 22 apart, with the hoops of Back() halfway between. LoadPaint() counts drums by the same
// spacing.
constexpr float DRUMS[] = {-22, 0, 22, 44}; // along the back
constexpr NiPoint2 bowRadius[] = {{58, 17}, {66, 17.5f}, {76, 14}, {83, 7}};

static float Back(const NiPoint3& p)
{
    const NiPoint3 q = MirrorX(p);
    float d = Box({p.x, p.y - 8, p.z}, {4, 60, 4}, 0.6f);
    d = Union(d, Box({p.x, p.y - 10, p.z - 9.5f}, {2, 54, 1.2f}, 0.3f));
    for (const float y : {-33.0f, -11.0f, 11.0f, 33.0f, 55.0f}) // hoops that hold the drums
        d = Union(d, Box({q.x - 10, q.y - y, q.z}, {12, 1.2f, 2.2f}, 0.3f),
                  Box({q.x, q.y - y, q.z}, {1.6f, 1.2f, 10}, 0.3f));
    return d;
}

static float Load(const NiPoint3& p)
{
    float d = 1000;
    for (const float y : DRUMS) {
        // Folding x at 14.5 makes one drum serve both sides.
        const NiPoint3 q{std::abs(p.x) - 14.5f, p.y - y, p.z};
        d = Union(d, RodY(q, 9.2f, 9.2f) - 0.4f);
        for (const float hoop : {-5.5f, 5.5f})
            d = Union(d, RodY({q.x, q.y - hoop, q.z}, 10, 0.7f));
    }
    return d;
}

static float Bow(const NiPoint3& p)
{
    // Stretching z flattens the bow: a radius of 17.5 is only about 15.2 high.
    const float r = Length(p.x, p.z * 1.15f);
    float d = Extrude((r - Profile(p.y, bowRadius)) * 0.8f, p.y - 70, 12);
    d = Union(d, Extrude((r - 18.6f) * 0.85f, p.y - 64, 1.6f));
    return Union(d, Limb(p, {0, 66, 13}, {0, 66, 25}, 0.9f, 0.6f));
}

static float House(const NiPoint3& p)
{
    const NiPoint3 q = MirrorX(p);
    float d = Box({p.x, p.y + 52, p.z - 1}, {15, 15, 13}, 2.5f);
    d = Union(d, Box({p.x, p.y + 51, p.z - 19}, {11, 9, 7}, 1), Box({p.x, p.y + 47, p.z - 28}, {17, 5, 3}, 1));
    d = Union(d, RodZ({q.x - 5, q.y + 59, q.z - 28}, 2.2f, 6), Limb(p, {0, -48, 30}, {0, -49, 42}, 0.9f, 0.5f));
    return Union(d, Box({q.x - 17, q.y + 54, q.z + 2}, {3, 9, 5}, 1));
}

static float Engines(const NiPoint3& p)
{
    const NiPoint3 q{std::abs(p.x) - 8.2f, p.y + 74, p.z};
    const float r = Length(q.x, q.z);
    // Widens aft: the radius is 5.64 at the front end and 7.56 at the rear.
    const float d = Union(Extrude(r - 6.6f + 0.12f * q.y, q.y, 8) * 0.95f, RodY({q.x, q.y - 4, q.z}, 7.6f, 1));
    // The bore is open at the rear and stops 1 in front of the engine's middle, so the front stays
    // closed.
    return Cut(d, Extrude(r - 5.4f + 0.1f * q.y, q.y + 5, 6) * 0.95f);
}

// The same order as the list in PartAt(), whose result Skin() compares with these.
enum Part { BACK, LOAD, BOW, HOUSE, ENGINES };
static float Shape(const NiPoint3& p) { return Union(Back(p), Load(p), Bow(p), House(p), Engines(p)); }
static int PartAt(const NiPoint3& p) { return Nearest({Back(p), Load(p), Bow(p), House(p), Engines(p)}); }

constexpr NiColor CREAM{0.66f, 0.60f, 0.46f}, GREEN{0.16f, 0.29f, 0.25f}, TALLOW{0.60f, 0.47f, 0.26f},
    IRON{0.22f, 0.23f, 0.25f};
constexpr NiColor WARM{1.0f, 0.80f, 0.48f};

static Paint LoadPaint(const Surface& s)
{
    const NiPoint3& p = s.place;
    // Numbers the drums 0 to 7, even on the left and odd on the right: y = 22 on the right gives 2
    // * 2 + 1 = 5.
    const int drum = static_cast<int>(std::floor((p.y + 33) / 22)) * 2 + (p.x > 0);
    const float x = std::abs(p.x) - 14.5f, round = std::atan2(x, p.z) * 9;
    // The drum's wall is at 9.6 and its hoops at 10, so 9.75 separates them.
    if (Length(x, p.z) > 9.75f)
        return brush::Steel(s, IRON, round, p.y, {6, 2, 31});
    const NiColor ground =
        brush::Mix(TALLOW, brush::Chance(drum, 5) < 0.4f ? GREEN : CREAM, brush::Chance(drum, 7) * 0.8f);
    return brush::Steel(s, ground, p.y, round, {9, 5, 30 + drum});
}

static Paint HousePaint(const Surface& s)
{
    const NiPoint3& p = s.place;
    const bool side = std::abs(s.normal.z) < 0.5f;
    const float u = std::abs(s.normal.x) > std::abs(s.normal.y) ? p.y : p.x;
    Paint paint = brush::Steel(s, p.z < 1 ? GREEN : CREAM, u, side ? p.z : p.y, {8, 3, 17});
    if (side && s.edge < 0.3f)
        for (const float deck : {5.0f, 9.5f, 16.5f, 21.0f, 28.3f})
            brush::AddWindow(paint,
                             brush::Windows(u, p.z - deck,
                                            {2.4f, 1.5f, deck > 28 ? 2.0f : 1.2f, 0.75f, 0, static_cast<int>(deck)},
                                            s.texel));
    return paint;
}

static Paint Skin(const Surface& s)
{
    const NiPoint3& p = s.place;
    if (s.part == LOAD)
        return LoadPaint(s);
    if (s.part == HOUSE)
        return HousePaint(s);
    const float round = std::atan2(p.x, p.z) * 14;
    if (s.part == BOW)
        return brush::Steel(s, std::abs(p.y - 71) < 1.6f ? CREAM : GREEN, round, p.y, {11, 4, 23});
    const float r = Length(std::abs(p.x) - 8.2f, p.z);
    // Only the bore glows: the radius leaves out the outer wall and the limit of -81.5 the rim at
    // -82. The glow is hottest deep inside.
    if (s.part == ENGINES && r < 6.2f && p.y < -68 && p.y > -81.5f) {
        const float heat = Step(-81, -70, p.y);
        return {brush::Mix({0.6f, 0.18f, 0.04f}, WARM, heat), 0.4f + 0.6f * heat, 0};
    }
    return brush::Steel(s, s.part == ENGINES ? IRON * 0.8f : IRON * 1.5f, p.y, p.x + p.z, {7, 3, 29});
}

} // namespace chandler_source

// The bounds leave room round the shape: the pole on the house ends at 42.5 below 46, and the
// engines at -82 within -86.
const HullSource chandler{
    .bounds = {{-28, -86, -22}, {28, 86, 46}},
    .cell = 0.5f,
    .shade = 5,
    .shape = chandler_source::Shape,
    .part = chandler_source::PartAt,
    .paint = chandler_source::Skin,
    .levels = {{9000, 2048}, {2000, 512}, {450, 128}},
    .mast = [](const NiPoint3& p) { return shape::Limb(p, {0, 65, 16}, {0, 66, 26}, 4, 1.5f); },
};
