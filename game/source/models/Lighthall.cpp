/*
 * Models a station from five parts, each a distance that is negative inside the solid, and paints
 * it. Shape joins the parts, PartAt gives the number of the nearest one, and Skin uses that number
 * to pick a painter before it adds the light of the lamps. Sector folds the place round the axis,
 * so that one house, spoke, buttress or pier is written once and appears all the way round. The
 * heights in the constants serve shapes and painters alike; where a painter tests plain numbers
 * instead, they must be moved with the shape.
 */
#include "tools/models/Brush.h"

// The Trimmers' station, 600 high: a lighthouse on a rock, with a street of houses bent into a ring round the tower, a
// smaller ring above it and four piers for ships.
namespace lighthall_source {

using namespace shape;

constexpr float PIERS = -118, RING = 10, UPPER_RING = 108, GALLERY = 196;
constexpr NiPoint2 towerRadius[] = {{-190, 52}, {-140, 46}, {-60, 37}, {60, 30}, {196, 25}};

static float Rock(const NiPoint3& p)
{
    const NiPoint3 q{p.x, p.y, p.z + 216};
    float d = Ellipsoid(q, {104, 92, 84});
    // Far off, the planes and the noise are skipped. The planes can only raise d, and the 10 taken
    // off leaves room for the noise, which lowers it by at most 7 if the clouds run from 0 to 1.
    if (d > 30)
        return d - 10;
    // broken faces: the rock is cut by planes and worn by noise
    for (int i = 0; i < 14; ++i) {
        // The normals turn by about 2.4 radians from plane to plane while z falls from 0.75 to
        // -0.875. More planes would need smaller steps: at i = 15 z would be -1.125 and the root
        // that of a negative number.
        const float a = static_cast<float>(i) * 2.399963f, z = 0.75f - static_cast<float>(i) * 0.125f,
                    r = std::sqrt(1 - z * z);
        const NiPoint3 n{r * std::cos(a), r * std::sin(a), z};
        d = std::max(d, q.Dot(n) - 71 - 15 * brush::Chance(i, 3));
    }
    d += 9 * (brush::Clouds(q * 0.028f, 3) - 0.5f) + 5 * (brush::Clouds(q * 0.09f, 2) - 0.5f);
    return std::max(d, p.z + 152) * 0.8f;
}

static float Tower(const NiPoint3& p)
{
    const float r = Length(p.x, p.y), wide = Profile(p.z, towerRadius);
    float d = Extrude((r - wide) * 0.95f, p.z - 4, 192);
    for (const float z : {-140.0f, -60.0f, 60.0f, 150.0f})
        d = Union(d, Extrude(r - wide - 3, p.z - z, 3));
    // buttresses at the foot
    const NiPoint3 side = Sector(p, 8);
    // Points of distance from the axis and height. The inner edge at 30 lies inside the tower's
    // wall, which is at least 37 out here, so no gap opens behind a buttress.
    constexpr NiPoint2 buttress[] = {{30, -170}, {62, -170}, {60, -150}, {40, -90}, {30, -90}};
    return Union(d, Extrude(Outline(side.x, side.z, buttress), side.y, 4));
}

static float Lantern(const NiPoint3& p)
{
    const float r = Length(p.x, p.y);
    float d = BandZ({p.x, p.y, p.z - GALLERY}, 0, 42, 3.5f, 1);
    // The radius shrinks by 0.9 for each unit below the gallery, from 42 at z = 196 to about 20 at
    // 172, inside the tower's wall. On such a slope r overstates the distance by about a third,
    // which the 0.7 makes up for.
    d = Union(d, Extrude(r - 42 + 0.9f * (GALLERY - p.z), p.z - GALLERY + 12, 12) * 0.7f); // corbels under it
    d = Union(d, RoundBox2(r - 40, p.z - GALLERY - 7, 2.3f, 6, 0.6f));
    d = Union(d, RodZ({p.x, p.y, p.z - 218}, 23, 24), RodZ({p.x, p.y, p.z - 245}, 29, 3));
    d = Union(d, Common(Ellipsoid({p.x, p.y, p.z - 246}, {27, 27, 24}), 246 - p.z));
    return Union(d, RodZ({p.x, p.y, p.z - 274}, 6, 4), Limb(p, {0, 0, 270}, {0, 0, 296}, 3, 2.4f));
}

// A ring of houses: a keel below, a street of roofs above.
static float Rings(const NiPoint3& p)
{
    const float r = Length(p.x, p.y);
    float d = RoundBox2(r - 136, p.z - RING, 13, 11, 3);
    d = Union(d, RoundBox2(r - 136, p.z - RING + 14, 7, 6, 2));
    const NiPoint3 house = Sector(p, 24);
    d = Union(d, Box({house.x - 136, house.y, house.z - RING - 13}, {8, 10, 6}, 1));
    const NiPoint3 spoke = Sector(p, 6);
    d = Union(d, Box({spoke.x - 80, spoke.y, spoke.z - RING}, {52, 4, 5}, 1));
    d = Union(d, Box({spoke.x - 136, spoke.y, spoke.z - RING}, {17, 8, 15}, 2));
    d = Union(d, RoundBox2(r - 78, p.z - UPPER_RING, 7, 6, 2));
    // Turned by about 29 degrees, nearly half of the 60 between spokes, so that the three stays of
    // the upper ring stand over the gaps.
    const NiPoint2 turned = Turn(p.x, p.y, 0.5f);
    const NiPoint3 stay = Sector({turned.x, turned.y, p.z}, 3);
    return Union(d, Box({stay.x - 52, stay.y, stay.z - UPPER_RING}, {26, 3.6f, 3}, 0.5f));
}

static float Piers(const NiPoint3& p)
{
    const NiPoint3 q = Sector(p, 4);
    const float z = q.z - PIERS;
    float d = Box({q.x - 122, q.y, z}, {84, 9, 5}, 1);
    d = Union(d, Box({q.x - 122, q.y, z - 5}, {84, 4, 4}, 0.6f));
    for (const float x : {118.0f, 158.0f, 198.0f}) // berths to both sides
        d = Union(d, Box({q.x - x, q.y, z}, {5, 34, 3.4f}, 0.6f), Box({q.x - x, std::abs(q.y) - 33, z}, {8, 5, 6}, 1));
    // harbour cranes
    d = Union(d, RodZ({q.x - 138, q.y, z - 18}, 3, 16), Limb({q.x, q.y, z}, {128, 0, 34}, {168, 0, 40}, 3, 2.4f));
    d = Union(d, Box({q.x - 130, q.y, z - 33}, {6, 5, 4}, 1));
    return Union(d, Limb({q.x, q.y, z}, {50, 0, -42}, {120, 0, -4}, 5, 4));
}

static float Shape(const NiPoint3& p) { return Union(Rock(p), Tower(p), Lantern(p), Rings(p), Piers(p)); }

constexpr NiColor WHITEWASH{0.74f, 0.73f, 0.69f}, RED{0.50f, 0.13f, 0.09f}, STONE{0.33f, 0.31f, 0.29f},
    IRON{0.22f, 0.24f, 0.27f};
constexpr NiColor COPPER{0.28f, 0.46f, 0.40f}, LAMPLIGHT{1.0f, 0.95f, 0.80f}, WARM{1.0f, 0.78f, 0.45f};

static Paint TowerPaint(const Surface& s)
{
    const NiPoint3& p = s.place;
    const float round = std::atan2(p.y, p.x), r = Length(p.x, p.y);
    const bool band = std::abs(p.z + 20) < 22 || std::abs(p.z - 105) < 22;
    const bool cornice = r > Profile(p.z, towerRadius) + 1.5f;
    Paint paint = brush::Steel(s, cornice ? IRON * 1.5f : band ? RED : WHITEWASH, round * 40, p.z, {22, 9, 3});
    paint.gloss *= 0.6f;
    if (!cornice && s.open > 0.6f && std::abs(s.normal.z) < 0.4f && p.z > -130 && p.z < 185) {
        // floor, not a cast alone, because z goes below 0: at z = -5 the storey is -1 and its
        // middle -6.5. A cast would give 0 and make one storey of double height about z = 0.
        const int storey = static_cast<int>(std::floor(p.z / 13));
        // The pitch divides the circumference by a whole count, so no window is cut at the seam
        // where atan2 jumps; 1000 pitches more make the coordinate positive and leave the pattern
        // in place. At r = 30 with 24 windows the pitch is 7.85.
        const float count = p.z < 60 ? 24 : 16, pitch = 6.2831853f * r / count;
        brush::AddWindow(paint, brush::Windows(round * r + 1000 * pitch, p.z - (static_cast<float>(storey) + 0.5f) * 13,
                                               {pitch, 3.4f, 5.2f, 0.55f, 0, storey + 100}, s.texel));
    }
    return paint;
}

static Paint LanternPaint(const Surface& s)
{
    const NiPoint3& p = s.place;
    const float round = std::atan2(p.y, p.x), r = Length(p.x, p.y);
    if (p.z > 203 && p.z < 241.5f && r < 24 && std::abs(s.normal.z) < 0.5f) {
        const float column = round * 16 / 6.2831853f,
                    bar = std::max(brush::Line((column - std::round(column)) * 9, 0.7f, s.texel),
                                   brush::Line(std::abs(p.z - 222) - 9, 0.6f, s.texel));
        const float lens = std::exp(-(p.z - 222) * (p.z - 222) / 160);
        return {brush::Mix(brush::Mix({0.95f, 0.72f, 0.38f}, LAMPLIGHT, lens), IRON * 0.5f, bar), 1 - bar, 0.8f};
    }
    return brush::Steel(s, p.z > 241 ? COPPER : IRON * 1.4f, round * 25, p.z > 241 ? r : p.z, {12, 7, 4});
}

static Paint RingPaint(const Surface& s)
{
    const NiPoint3& p = s.place;
    // The angle is scaled by each ring's middle radius, 136 or 78, and not by r, so that places at
    // one angle share one value across the whole roof.
    const float r = Length(p.x, p.y), along = std::atan2(p.y, p.x) * (r > 100 ? 136 : 78),
                level = p.z - (r > 100 ? RING : UPPER_RING);
    const bool side = std::abs(s.normal.z) < 0.5f;
    const bool roof = r > 118 && level > 12;
    Paint paint = brush::Steel(s,
                               roof && side ? WHITEWASH * 0.9f
                               : roof       ? RED * 0.8f
                               : side       ? IRON * 1.7f
                                            : IRON * 1.3f,
                               along, side ? p.z : r, {18, 7, 6});
    if (side && s.edge < 0.4f && r > 60)
        for (const float deck : {-4.5f, 3.5f, 15.0f})
            if (std::abs(deck) < 5 || r > 100)
                brush::AddWindow(paint, brush::Windows(along + 1000, level - deck,
                                                       {5.2f, 3.2f, 3.4f, 0.75f, deck > 10 ? 0 : 7,
                                                        static_cast<int>(deck * 2) + (r > 100 ? 50 : 0)},
                                                       s.texel));
    return paint;
}

static Paint PierPaint(const Surface& s)
{
    const NiPoint3 q = Sector(s.place, 4);
    const float z = q.z - PIERS;
    const bool stripes =
        std::abs(q.y) > 27 && std::fmod(std::abs(q.x + z + q.y) + 100, 8.0f) < 4 && std::abs(s.normal.z) < 0.6f;
    Paint paint = brush::Steel(s,
                               z > 9     ? RED
                               : stripes ? NiColor{0.62f, 0.42f, 0.10f}
                                         : IRON * 1.5f,
                               q.x, q.y + z, {16, 6, 7});
    // lamps along the quays' edges
    const bool berth = std::abs(q.y) > 9;
    // Lamps stand 9 apart, and lamp is the way to the nearest one as a share of 9. Its square
    // times 81 is a squared length again, so a lamp is a disc with a radius of about 1.55.
    const float along = (berth ? q.y : q.x) / 9, lamp = along - std::round(along);
    if (std::abs(s.normal.z) < 0.5f && std::abs(z) < 2 && lamp * lamp * 81 + z * z < 2.4f) {
        paint.colour = LAMPLIGHT;
        paint.glow = 1;
    }
    brush::Shine(paint, WARM * 1.6f, (s.normal.z > 0.5f ? 0.55f : 0.3f) * std::exp(-lamp * lamp * 14));
    return paint;
}

static Paint RockPaint(const Surface& s)
{
    const NiPoint3& p = s.place;
    const float grain = brush::Clouds(p * 0.07f), fine = brush::Clouds(p * 0.35f, 3),
                layer = brush::Noise({p.x * 0.01f, p.y * 0.01f, p.z * 0.12f + grain * 2});
    Paint paint{STONE * (0.45f + 0.55f * grain + 0.35f * fine + 0.25f * layer) * (0.25f + 0.75f * s.open), 0, 0.05f};
    paint.colour = brush::Mix(paint.colour, brush::Grey(0.55f), s.edge * 0.25f);
    if (p.z > -160) // paved
        return brush::Steel(s, STONE * 1.2f, p.x, p.y, {10, 6, 8});
    // dwellings cut into the rock, in streets
    for (const float street : {-178.0f, -196.0f, -214.0f, -236.0f}) {
        const float along = std::atan2(p.y, p.x) * 85;
        if (std::abs(s.normal.z) < 0.75f && brush::Noise({along * 0.03f, street, 0}) > 0.42f)
            brush::AddWindow(paint,
                             brush::Windows(along + 1000, p.z - street - 3 * brush::Noise({along * 0.02f, street, 5}),
                                            {6.5f, 3, 3.4f, 0.8f, 5, static_cast<int>(-street)}, s.texel));
    }
    return paint;
}

static int PartAt(const NiPoint3& p) { return Nearest({Rock(p), Tower(p), Lantern(p), Rings(p), Piers(p)}); }

static Paint Skin(const Surface& s)
{
    const NiPoint3& p = s.place;
    // Indexed by the number from PartAt, so both lists must keep one order; a new part belongs in
    // Shape, in PartAt and here.
    constexpr Paint (*paints[])(const Surface&) = {RockPaint, TowerPaint, LanternPaint, RingPaint, PierPaint};
    Paint paint = paints[s.part](s);
    // the light above falls on the gallery, the lamps of the piers on the tower's foot
    brush::Shine(paint, LAMPLIGHT,
                 1.2f * brush::Spill(s, {0, 0, 226}, 18) +
                     (p.z > 240 ? 0 : 0.9f * std::exp(-std::abs(p.z - 206) / 7) * s.open * (Length(p.x, p.y) < 44)));
    // At z = -60 this light has faded to about 1.3 percent of its peak at -130, so the cut hardly
    // shows. The comparison with 66 counts as 0 or 1 and ends the light just outside the
    // buttresses, which reach 62.
    if (p.z < -60)
        brush::Shine(paint, WARM * 1.3f, 0.4f * std::exp(-std::abs(p.z + 130) / 16) * s.open * (Length(p.x, p.y) < 66));
    return paint;
}

} // namespace lighthall_source

// The bounds must hold everything: the topmost pole ends near z = 298.4, the rock's ellipsoid at
// -300, and the berths' corners lie about 210 from the axis. The mast is a thicker form round that
// pole, so move the two together.
const HullSource lighthall{
    .bounds = {{-218, -218, -306}, {218, 218, 304}},
    .cell = 2.1f,
    .shade = 22,
    .shape = lighthall_source::Shape,
    .part = lighthall_source::PartAt,
    .paint = lighthall_source::Skin,
    .levels = {{16000, 2048}, {3500, 512}, {800, 128}},
    .mast = [](const NiPoint3& p) { return shape::Limb(p, {0, 0, 280}, {0, 0, 299}, 7, 4); },
};
