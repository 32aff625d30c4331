/*
 * Models the lighthouse as a distance field, the union of five parts, and paints each surface
 * point by the part it belongs to. Shape and PartAt call the same five functions in the same
 * order, and Skin picks a paint by that index. The flag dark alters the geometry in Leaves alone;
 * elsewhere it changes only paint. All helpers work in the tower's own coordinates, and Light
 * shifts them so that LAMP becomes the origin.
 */
#include "tools/models/Brush.h"

// The great light of Quenchwater, 1100 high: a tower on a moored rock, and on it a lens as large as a ship's hull in a
// calyx of mirrors. It is made twice, burning and put out by raiders, who broke some of the mirrors.
namespace great_light_source {

using namespace shape;

constexpr NiPoint3 LAMP{0, 0, 235};
constexpr float GALLERY = 126, ROOF = 332, PAVEMENT = -345;
// Pairs of height and radius, in rising height: 72 at the foot, 33 at z 60, 35 under the gallery.
// TowerPaint reads the same table to tell houses and cornices from the wall, so paint follows a
// change made here.
constexpr NiPoint2 towerRadius[] = {{-352, 72}, {-300, 55}, {-150, 42}, {60, 33}, {118, 35}};

static float Rock(const NiPoint3& p)
{
    const NiPoint3 q{p.x, p.y, p.z + 425};
    float d = Ellipsoid(q, {158, 140, 118});
    // Far from the stone the faces and the noise are skipped. The 14 taken off is more than the 7
    // and 3 that the noise can remove while Clouds stays within 0 to 1.
    if (d > 40)
        return d - 14;
    for (int i = 0; i < 14; ++i) { // broken faces
        // Each i gives a unit normal, spiralling down from z 0.75 to -0.875 at i = 13. The count
        // can't grow freely: at i = 15 z would be -1.125 and the square root no longer a number.
        const float a = static_cast<float>(i) * 2.399963f, z = 0.75f - static_cast<float>(i) * 0.125f,
                    r = std::sqrt(1 - z * z);
        d = std::max(d, q.Dot({r * std::cos(a), r * std::sin(a), z}) - 98 - 22 * brush::Chance(i, 9));
    }
    d += 14 * (brush::Clouds(q * 0.02f, 3) - 0.5f) + 6 * (brush::Clouds(q * 0.07f, 2) - 0.5f);
    // The maximum cuts the rock flat at the pavement. Noise steepens the field, so it is scaled
    // down to keep from overstating distances.
    return std::max(d, p.z - PAVEMENT) * 0.8f;
}

// Three chains hold the rock. Their links touch, for a hull must be in one piece.
static float Moorings(const NiPoint3& p)
{
    // The pitch comes to 91.5. The end bar of one link is centred at 25 + 33 = 58, that of the
    // next at 91.5 - 58 = 33.5. They are 24.5 apart while two bar radii make 27, so the links bite
    // 2.5 into each other. Without the added 2.5 they would barely meet.
    constexpr float half = 25, bend = 33, thick = 13.5f, pitch = 2 * (half + bend - thick) + 2.5f;
    const NiPoint3 q = Sector(p, 3);
    const NiPoint2 along = Turn(q.x - 72, q.z + 455, 0.96f); // x runs down the chain
    const float link = std::clamp(std::round(along.x / pitch), 0.0f, 2.0f);
    float d = 1e30f;
    for (const float n : {link - 1, link, link + 1}) {
        if (n < 0 || n > 2)
            continue;
        // Every other link is turned a quarter round the chain by swapping y and z.
        const bool flat = static_cast<int>(n) % 2 == 0;
        const float x = along.x - n * pitch, y = flat ? q.y : along.y, z = flat ? along.y : q.y;
        d = Union(d, Length(Length(std::max(std::abs(x) - half, 0.0f), y) - bend, z) - thick);
    }
    return d;
}

static float Tower(const NiPoint3& p)
{
    const float r = Length(p.x, p.y), wide = Profile(p.z, towerRadius);
    // The shaft runs from -353 to 119, so its foot is sunk 8 into the pavement and the two fuse.
    float d = Extrude((r - wide) * 0.95f, p.z + 117, 236);
    for (const float z : {-335.0f, -150.0f, 30.0f})
        d = Union(d, Extrude(r - wide - 5, p.z - z, 5));
    const NiPoint3 side = Sector(p, 6); // the keepers' houses stand against its foot
    d = Union(d, Box({side.x - 78, side.y, side.z + 332}, {26, 20, 16}, 1.5f));
    constexpr NiPoint2 roof[] = {{-24, -317}, {24, -317}, {0, -297}};
    return Union(d, Extrude(Outline(side.y, side.z, roof), side.x - 78, 29) * 0.9f);
}

static float Lantern(const NiPoint3& p)
{
    const float r = Length(p.x, p.y), up = p.z - LAMP.z;
    float d = Extrude(r - 76, p.z - GALLERY, 6);
    // The cone is 72 wide at the gallery and 72 - 1.3 * 28 = 35.6 at its foot, close to the
    // tower's radius there, so it grows out of the wall without a step.
    d = Union(d, Extrude(r - 72 + 1.3f * (GALLERY - p.z), p.z - GALLERY + 14, 14) * 0.6f); // corbels under it
    d = Union(d, RodZ({p.x, p.y, p.z - 100}, 42, 22)); // the collar that the leaves grow out of
    d = Union(d, Extrude((r - 44 - 16 * std::cos(up * 0.0137f)) * 0.95f, up, 100)); // the lens
    const NiPoint3 bar = Sector(p, 8);
    d = Union(d, Limb(bar, {69, 0, GALLERY}, {69, 0, ROOF}, 4.2f), BandZ({p.x, p.y, up}, 69, 4, 4, 1));
    d = Union(d, RodZ({p.x, p.y, p.z - ROOF}, 82, 6),
              Common(Ellipsoid({p.x, p.y, p.z - ROOF}, {75, 75, 66}), ROOF - p.z));
    return Union(d, Limb(p, {0, 0, 380}, {0, 0, 448}, 7, 4.5f), Sphere({p.x, p.y, p.z - 415}, 11));
}

// Eight mirrors like the leaves of a calyx.
constexpr int LEAVES = 8;
static int LeafAt(const NiPoint3& p)
{
    // Rounding gives -4 to 4; adding LEAVES before the remainder keeps the index from going
    // negative. A point at -45 degrees gives -1 + 8 = 7, and both -4 and 4 give 4.
    return static_cast<int>(std::round(std::atan2(p.y, p.x) / 6.2831853f * LEAVES) + LEAVES) % LEAVES;
}
static float Leaves(const NiPoint3& p, bool broken)
{
    constexpr NiPoint2 wayOut[] = {{84, 34}, {122, 92}, {156, 142}, {192, 178}, {232, 198}};
    constexpr NiPoint2 halfWidth[] = {{84, 18}, {140, 52}, {180, 62}, {212, 42}, {232, 8}};
    const NiPoint3 leaf = Sector(p, LEAVES);
    // The leaf leans out steeply, 58 over the first 38 of height, so a horizontal distance
    // overstates the true one there by about 1 / 0.55. Scaling first and then taking off 4 makes 4
    // the half thickness on that stretch.
    float d = std::max({std::abs(leaf.x - Profile(p.z, wayOut)) * 0.55f - 4,
                        (std::abs(leaf.y) - Profile(p.z, halfWidth)) * 0.8f, 84 - p.z, p.z - 232});
    if (broken) {
        // Heights at which the mirrors break off, by LeafAt's index. 300 lies far enough above the
        // leaf's tip at 232 that slant and noise can't reach it, so those mirrors stay whole; 1, 4
        // and 5 are snapped.
        constexpr float left[LEAVES] = {300, 158, 300, 300, 188, 138, 300, 300};
        const float height = left[LeafAt(p)] + 0.35f * leaf.y + 16 * (brush::Clouds(p * 0.03f, 2) - 0.5f);
        d = std::max(d, (p.z - height) * 0.7f);
    }
    return d;
}

// The order must match the lists in Shape and PartAt, since Nearest yields a position in its list
// and Skin compares it with these names.
enum Part { ROCK, MOORING, TOWER, LANTERN, LEAF };
template <bool dark> static float Shape(const NiPoint3& p)
{
    return Union(Rock(p), Moorings(p), Tower(p), Lantern(p), Leaves(p, dark));
}
template <bool dark> static int PartAt(const NiPoint3& p)
{
    return Nearest({Rock(p), Moorings(p), Tower(p), Lantern(p), Leaves(p, dark)});
}

constexpr NiColor WHITEWASH{0.76f, 0.74f, 0.68f}, RED{0.52f, 0.13f, 0.08f}, STONE{0.34f, 0.32f, 0.30f},
    IRON{0.22f, 0.24f, 0.27f}, COPPER{0.28f, 0.46f, 0.40f}, MIRROR{0.62f, 0.60f, 0.54f}, BRASS{0.58f, 0.42f, 0.19f},
    LAMPLIGHT{1.0f, 0.93f, 0.74f}, WARM{1.0f, 0.78f, 0.45f};

static Paint RockPaint(const Surface& s)
{
    const NiPoint3& p = s.place;
    if (p.z > PAVEMENT - 4)
        return brush::Steel(s, STONE * 1.2f, p.x, p.y, {18, 11, 8});
    const float grain = brush::Clouds(p * 0.05f), fine = brush::Clouds(p * 0.25f, 3);
    const Paint paint{STONE * (0.4f + 0.6f * grain + 0.4f * fine) * (0.3f + 0.7f * s.open), 0, 0.05f};
    return {brush::Mix(paint.colour, brush::Grey(0.55f), s.edge * 0.25f), 0, 0.05f};
}

// A red band winds up the white tower.
static Paint TowerPaint(const Surface& s, bool dark)
{
    const NiPoint3& p = s.place;
    // The band climbs one turn in 170 of height. Where atan2 jumps by a full circle, turn jumps by
    // exactly 1 and its fraction stays the same, so the band shows no seam.
    const float round = std::atan2(p.y, p.x), r = Length(p.x, p.y), turn = round / 6.2831853f + p.z / 170;
    const bool house = p.z < -295 && r > Profile(p.z, towerRadius) + 3;
    const bool cornice = !house && r > Profile(p.z, towerRadius) + 2;
    const bool red = house ? p.z > -317 : turn - std::floor(turn) < 0.42f;
    Paint paint = brush::Steel(s, cornice ? IRON * 1.5f : red ? RED : WHITEWASH, round * 45, p.z, {26, 11, 3});
    paint.gloss *= 0.6f;
    // Twelve windows go round at any radius. Adding 1000 whole pitches keeps the coordinate
    // positive without moving the pattern, and the height is taken from the middle of each storey:
    // z 30 is in storey 1, whose middle is 33, so it becomes -3.
    const float storey = std::floor(p.z / 22), pitch = 6.2831853f * r / 12;
    if (!cornice && s.open > 0.5f && std::abs(s.normal.z) < 0.4f)
        brush::AddWindow(
            paint, brush::Windows(
                       house ? p.x + p.y + 1000 : round * r + 1000 * pitch, p.z - (house ? -331 : (storey + 0.5f) * 22),
                       {house ? 11 : pitch, 5.5f, 8.5f, dark ? 0 : 0.7f, 0, static_cast<int>(storey) + 100}, s.texel));
    return paint;
}

// The lens is ground in rings, each brightest at its foot.
static Paint LensPaint(const Surface& s, bool dark)
{
    const NiPoint3& p = s.place;
    // ring rises from 0 at the foot of each 9 high ring to nearly 1 at its top. The factor 22
    // turns a fraction of a pane into roughly its width on the glass, so that joints can be given
    // in units.
    const float up = p.z - LAMP.z, ring = up / 9 - std::floor(up / 9), pane = std::atan2(p.y, p.x) / 6.2831853f * 16,
                joint = std::max(brush::Line((pane - std::round(pane)) * 22, 0.8f, s.texel),
                                 brush::Line(std::abs(up) - 34, 1.2f, s.texel));
    if (dark) {
        // Cracks follow the thin lines where the noise passes through 0.5.
        const float crack = std::abs(brush::Clouds(p * 0.05f, 3) - 0.5f);
        const NiColor glass = NiColor{0.07f, 0.10f, 0.12f} * (0.7f + 0.9f * ring);
        return {brush::Mix(brush::Mix(glass, brush::Grey(0.4f), Step(0.012f, 0.002f, crack)), IRON * 0.6f, joint), 0,
                1};
    }
    const float core = std::exp(-up * up / 2600);
    // At lamp height and a ring's foot this is 0.35 + 0.8, clamped to full lamplight; 90 away the
    // core has faded to 0.04 and the light is mostly amber.
    const NiColor light = brush::Mix({1.0f, 0.70f, 0.34f}, LAMPLIGHT, Clamp01(0.35f + 0.8f * core - 0.35f * ring));
    return {brush::Mix(light, BRASS * 0.8f, 0.7f * joint), 1 - 0.5f * joint, 0.5f};
}

static Paint LanternPaint(const Surface& s, bool dark)
{
    const NiPoint3& p = s.place;
    const float r = Length(p.x, p.y);
    // The lens is at most 60 in radius and the bars begin at 69 - 4.2 = 64.8, so 62 parts them.
    // The test on the normal leaves out level faces.
    if (r < 62 && p.z > GALLERY + 7 && p.z < ROOF - 6 && std::abs(s.normal.z) < 0.8f)
        return LensPaint(s, dark);
    const bool roof = p.z > ROOF + 5;
    return brush::Steel(s,
                        p.z > 400 ? BRASS
                        : roof    ? COPPER
                                  : IRON * 1.5f,
                        std::atan2(p.y, p.x) * 40, roof ? r : p.z, {20, 10, 4});
}

static Paint LeafPaint(const Surface& s, bool dark)
{
    const NiPoint3 leaf = Sector(s.place, LEAVES);
    // A face turned toward the lamp is the mirror side; the other is the brass back.
    const bool inner = s.normal.Dot(LAMP - s.place) > 0;
    Paint paint = brush::Steel(s, inner ? MIRROR : BRASS * 0.9f, s.place.z, leaf.y, {24, 13, 6 + LeafAt(s.place)});
    const float vein = brush::Line(leaf.y, 2.2f, s.texel);
    paint.colour = brush::Mix(paint.colour, BRASS, vein);
    paint.gloss = 1;
    if (!dark && !inner) // thin as they are, they let some light through
        brush::Shine(paint, WARM * 1.4f, 0.6f * std::exp(-(LAMP - s.place).Length() / 130));
    return paint;
}

template <bool dark> static Paint Skin(const Surface& s)
{
    const NiPoint3& p = s.place;
    Paint paint = s.part == ROCK      ? RockPaint(s)
                  : s.part == MOORING ? brush::Steel(s, IRON * 1.7f, p.x + p.y, p.z, {14, 8, 5})
                  : s.part == TOWER   ? TowerPaint(s, dark)
                  : s.part == LANTERN ? LanternPaint(s, dark)
                                      : LeafPaint(s, dark);
    if (dark) { // what burned has left soot
        // Soot grows from none at -260 to its full share at 140. Noise below about 0.2 leaves the
        // paint bare, and above about 0.59 the cover stops at 0.85, so some colour shows through.
        const float soot = brush::Clouds(p * 0.014f, 3) * Step(-260, 140, p.z);
        paint.colour = brush::Mix(paint.colour, IRON * 0.2f, std::clamp(soot * 2.2f - 0.45f, 0.0f, 0.85f));
        return paint;
    }
    // The lens lights what it sees.
    const NiPoint3 way = LAMP - p;
    // Faces turned away get nothing, the outside of the lens among them, as its normals point away
    // from the lamp. The 0.35 keeps the falloff finite close by.
    const float facing = std::max(s.normal.Dot(way.Unitized()), 0.0f), near = way.Length() / 190;
    brush::Shine(paint, LAMPLIGHT * 1.3f, s.open * facing / (0.35f + near * near));
    // Warm light from the houses lies on the ground round z -338; the comparison counts as 0 or 1
    // and ends it at radius 125.
    if (p.z < -270)
        brush::Shine(paint, WARM * 1.2f, 0.35f * std::exp(-std::abs(p.z + 338) / 12) * (Length(p.x, p.y) < 125));
    return paint;
}

// The model's origin is the lamp, from where its light comes.
template <bool dark> static HullSource Light()
{
    // Bounds are moved by -LAMP while shape, part and paint add LAMP back. All four must use the
    // same shift, or the model is clipped or painted out of place.
    return {
        .bounds = {NiPoint3(-240, -240, -690) - LAMP, NiPoint3(240, 240, 462) - LAMP},
        .cell = 2.9f,
        .shade = 26,
        .shape = [](const NiPoint3& p) { return Shape<dark>(p + LAMP); },
        .part = [](const NiPoint3& p) { return PartAt<dark>(p + LAMP); },
        .paint =
            [](Surface s) {
                s.place = s.place + LAMP;
                return Skin<dark>(s);
            },
        .levels = {{16000, 2048}, {3500, 512}, {800, 128}},
    };
}

} // namespace great_light_source

const HullSource greatLight = great_light_source::Light<false>(), darkGreatLight = great_light_source::Light<true>();
