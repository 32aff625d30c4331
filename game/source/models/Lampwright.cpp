/*
 * Models a ship as a field of distances, negative inside the solid, and paints its surface. Shape
 * joins the seven parts into one solid, PartAt tells which of them lies nearest to a spot, and
 * Skin picks a painter by that number before it adds the light that spills from lamps and engines.
 * In these coordinates y runs toward the bow, z upward and x to starboard. The painters find
 * windows, trenches and bores again by the same coordinates that the shapes use, so a part that is
 * moved or resized needs its paint moved with it.
 */
#include "tools/models/Brush.h"

// The Trimmers' cruiser, 240 long: a tapering hull that carries a great lamp in a fork at the bow, a lantern deck
// amidships and three warm engines.
namespace lampwright_source {

using namespace shape;

// The lamp's centre along the hull. Lamp, LampPaint, the fork's pivots and the spill in Skin
// follow it, but the arm outline in Fork and the bounds at the end are plain numbers and must be
// moved by hand.
constexpr float LAMP_Y = 106;

constexpr NiPoint2 halfWidth[] = {{-100, 12}, {-84, 16.5f}, {-40, 17.5f}, {5, 15.5f}, {45, 10.5f}, {78, 5.8f}, {90, 5}};
constexpr NiPoint2 halfHeight[] = {{-100, 10}, {-84, 13}, {-40, 14}, {5, 13}, {45, 9.6f}, {78, 6}, {90, 4.5f}};
constexpr NiPoint2 middleZ[] = {{-100, 1}, {-40, 0}, {10, -0.5f}, {90, -2}};

// The bare body; `swell` makes it fatter by so much.
static float Body(const NiPoint3& p, float swell = 0)
{
    const float w = Profile(p.y, halfWidth), h = Profile(p.y, halfHeight), z = p.z - Profile(p.y, middleZ);
    // narrower above than below, like a ship's tumblehome
    const float lean = 1 - 0.16f * std::clamp(z / h, -1.0f, 1.0f);
    const float flat = RoundBox2(p.x, z, w * lean, h, std::min(w, h) * 0.72f);
    // Ends the body at y = -98 and 86. The 0.95 makes up for the taper, which lets the distance
    // across the section come out longer than the true one.
    return Extrude((flat - swell) * 0.95f, p.y + 6, 92);
}

static float Hull(const NiPoint3& p)
{
    // Kept apart from d, because armour, hoops and trenches are all measured from the bare body:
    // body - 1.4 is the same form 1.4 thicker, and Common with p.y + 16 keeps only what lies aft
    // of y = -16.
    const float body = Body(p);
    float d = body;
    // armour over the after half, thinner plates before it
    d = Union(d, Common(body - 1.4f, p.y + 16), Common(body - 0.7f, std::abs(p.y + 4) - 12));
    // hoops round the fore part
    for (const float y : {24.0f, 46.0f, 66.0f})
        d = Union(d, Common(body - 1.1f, std::abs(p.y - y) - 1.5f));
    // keel
    d = Union(d, Extrude(RoundBox2(p.x, p.z + 13.5f, 1.8f, 3.5f, 0.8f), p.y + 8, 50));
    // The second term is negative only down to 2.4 under the bare skin, so the box, though it
    // reaches the middle of the ship, cuts a trench of that depth and leaves the core solid.
    // HullPaint looks for the same trench, z from -3 to 0 and y from -84 to 68.
    d = Cut(d, Common(Box({p.x - 22, p.y + 8, p.z + 1.5f}, {22, 76, 1.5f}), -(body + 2.4f)));
    d = Cut(d, Common(Box({p.x + 22, p.y + 8, p.z + 1.5f}, {22, 76, 1.5f}), -(body + 2.4f)));
    // torpedo tubes beside the stem
    const NiPoint3 q = MirrorX(p);
    d = Union(d, RodY({q.x - 3.6f, q.y - 74, q.z + 7}, 2.0f, 12));
    d = Cut(d, RodY({q.x - 3.6f, q.y - 86, q.z + 7}, 1.2f, 5));
    return d;
}

static float Lantern(const NiPoint3& p)
{
    const NiPoint3 q{p.x, p.y - 2, p.z};
    float d = RodZ({q.x, q.y, q.z - 23.5f}, 4.6f, 2.2f);
    d = Union(d, BandZ({q.x, q.y, q.z - 25.8f}, 0, 7, 0.8f, 0.3f));
    d = Union(d, RodZ({q.x, q.y, q.z - 28.4f}, 4.2f, 3));
    d = Union(d, BandZ({q.x, q.y, q.z - 31.5f}, 0, 5.6f, 0.7f, 0.3f));
    d = Union(d, Common(Sphere({q.x, q.y, q.z - 30}, 5), 31.5f - q.z));
    return Union(d, RodZ({q.x, q.y, q.z - 36}, 0.8f, 3));
}

static float Deck(const NiPoint3& p)
{
    const NiPoint3 q = MirrorX(p);
    // houses, stepped, with a bridge wing before the lantern
    float d = Box({p.x, p.y + 20, p.z - 13}, {8.5f, 36, 5.5f}, 1);
    d = Union(d, Box({p.x, p.y + 8, p.z - 18.5f}, {6.2f, 18, 4}, 0.8f));
    d = Union(d, Box({p.x, p.y - 9, p.z - 19.5f}, {9.5f, 2.6f, 1.6f}, 0.5f));
    // funnel and mast behind the lantern
    d = Union(d, RodZ({p.x, p.y + 16, p.z - 24}, 2.6f, 4.5f), RodZ({p.x, p.y + 16, p.z - 28}, 3.1f, 0.8f));
    d = Union(d, Limb(p, {0, -38, 17}, {0, -43, 34}, 1.3f, 0.7f), Limb(q, {0, -41.6f, 29}, {0, -50, 18}, 0.6f));
    d = Union(d, Sphere({p.x, p.y + 43, p.z - 34.5f}, 1.3f));
    // lifeboats in their cradles along the houses
    for (const float y : {-48.0f, -36.0f, -24.0f})
        d = Union(d, Limb(q, {10.6f, y, 15.2f}, {10.6f, y + 6, 15.2f}, 1.7f),
                  Box({q.x - 9.5f, q.y - y - 3, q.z - 13.8f}, {1.6f, 1, 1}));
    return Union(d, Lantern(p));
}

// The lens stands out in steps like those of a lighthouse's glass.
static float LensStep(float r) { return 3.4f - r * r * 0.022f - 0.55f * (r / 2.2f - std::floor(r / 2.2f)); }

static float Lamp(const NiPoint3& p)
{
    const NiPoint3 q{p.x, p.y - LAMP_Y, p.z + 2};
    const float r = Length(q.x, q.z);
    float d = BandY(q, 12.2f, 1.4f, 4.6f, 0.6f);
    d = Union(d, BandY({q.x, q.y - 3.6f, q.z}, 12.4f, 2.2f, 1.1f, 0.5f),
              BandY({q.x, q.y + 3.6f, q.z}, 12.4f, 2.0f, 1.0f, 0.4f));
    // The glass reaches from 2 behind the lamp's centre to LensStep(r) before it: 3.4 in the
    // middle, about 2.74 just inside r = 2.2 and 3.29 at 2.2, where the next step starts. Such
    // jumps make the distance inexact, and the 0.8 keeps it short.
    d = Union(d, Extrude(r - 11.6f, q.y - LensStep(r) * 0.5f + 1, LensStep(r) * 0.5f + 1) * 0.8f);
    // a drum with cooling ribs behind
    d = Union(d, Extrude(r - 9.5f - 0.35f * (q.y + 4), q.y + 5, 4) * 0.9f);
    for (const float y : {-6.0f, -8.4f})
        d = Union(d, RodY({q.x, q.y - y, q.z}, 9.4f, 0.65f));
    // visor
    return Union(d, Common(BandY({q.x, q.y - 6, q.z}, 13.6f, 0.7f, 4.5f, 0.2f), 5 - q.z));
}

static float Fork(const NiPoint3& p)
{
    // two flat arms that grow out of the hull's cheeks
    const NiPoint3 q = MirrorX(p);
    constexpr NiPoint2 arm[] = {{2, 60},      {8.5f, 60},  {9, 74}, {19, 92}, {19, 108},
                                {14.5f, 108}, {14.5f, 94}, {5, 80}, {2, 80}};
    float d = Extrude(Outline(q.x, q.y, arm) - 0.3f, q.z + 2, 2.8f);
    d = Union(d, RodX({q.x - 17, q.y - LAMP_Y, q.z + 2}, 4, 3.4f));
    return d;
}

static float Nacelle(const NiPoint3& p)
{
    const NiPoint3 q{std::abs(p.x) - 28, p.y + 72, p.z + 3};
    const float taper = Step(6, 42, q.y);
    const float flat = RoundBox2(q.x, q.z, 8.5f - 2.5f * taper, 8 - 2.2f * taper, 4.5f - taper);
    float d = Extrude(flat * 0.97f, q.y, 40);
    d = Union(d, Extrude((flat - 1.0f) * 0.97f, q.y + 12, 12), Extrude((flat - 0.9f) * 0.97f, q.y + 32, 3));
    d = Union(d, Extrude((flat - 0.8f) * 0.97f, q.y - 38, 2.4f));
    // air mouth
    d = Cut(d, Box({q.x, q.y - 42, q.z}, {3.8f, 9, 3.6f}, 0.8f));
    // slot along the outer side
    d = Cut(d, Box({q.x - 9, q.y - 8, q.z - 1}, {2.2f, 22, 1.1f}));
    const float r = Length(q.x, q.z);
    d = Union(d, Extrude(r - 7.2f - 0.12f * (q.y + 44), q.y + 42, 5) * 0.95f, RodY({q.x, q.y + 41.5f, q.z}, 8, 1));
    d = Cut(d, Extrude(r - 5.7f - 0.1f * (q.y + 44), q.y + 47, 5.5f) * 0.95f);
    // shoulders to the hull, one behind the other
    const NiPoint3 s{std::abs(p.x) - 17, p.y + 68, p.z + 2};
    d = SmoothUnion(d, Union(Box({s.x, s.y + 10, s.z}, {10, 12, 3}, 1), Box({s.x, s.y - 16, s.z}, {10, 6, 2.4f}, 1)),
                    2.5f);
    return d;
}

static float Engine(const NiPoint3& p)
{
    const NiPoint3 q{p.x, p.y + 102, p.z - 1};
    const float r = Length(q.x, q.z);
    float d = Union(Extrude(r - 10.2f - 0.14f * q.y, q.y, 7) * 0.95f, RodY({q.x, q.y - 1, q.z}, 11.8f, 1.2f));
    return Cut(d, Extrude(r - 8.4f - 0.12f * q.y, q.y + 5, 7) * 0.95f);
}

static float Fins(const NiPoint3& p)
{
    // two leaning fins above, one below, each with a lamp housing at its tip
    const NiPoint3 q = MirrorX(p);
    // After the turn t.x runs through the fin's thickness and t.y up along it from a root at x =
    // 9, z = 8. A tip 26 along the fin thus stands at z = 8 + 26 cos 0.5, about 30.8, above the 29
    // by which FinPaint knows it.
    const NiPoint2 t = Turn(q.x - 9, q.z - 8, 0.5f);
    constexpr NiPoint2 above[] = {{-97, 0}, {-46, 0}, {-58, 7}, {-76, 26}, {-97, 26}};
    float d = Extrude(Outline(q.y, t.y, above), t.x, 1.6f - 0.03f * t.y);
    d = Union(d, Limb({t.x, q.y, t.y}, {0, -99, 26}, {0, -74, 26}, 1.5f));
    constexpr NiPoint2 below[] = {{-82, -8}, {-34, -8}, {-54, -27}, {-74, -27}};
    d = Union(d, Extrude(Outline(q.y, q.z, below), q.x, 1.4f));
    return Union(d, Limb(q, {0, -76, -27.5f}, {0, -52, -27.5f}, 1.6f));
}

static float Shape(const NiPoint3& p)
{
    return Union(Hull(p), Deck(p), Nacelle(p), Engine(p), Fins(p), Fork(p), Lamp(p));
}

// Which part a spot belongs to decides its colours.
enum Part { HULL, DECK, NACELLE, ENGINE, FIN, FORK, LAMP };
// Nearest gives a place in this list, so the order must be that of the enum Part; otherwise the
// switch in Skin would paint one part with another's colours.
static int PartAt(const NiPoint3& p)
{
    return Nearest({Hull(p), Deck(p), Nacelle(p), Engine(p), Fins(p), Fork(p), Lamp(p)});
}

constexpr NiColor SLATE{0.40f, 0.42f, 0.45f}, TAR{0.17f, 0.18f, 0.21f}, ENAMEL{0.66f, 0.64f, 0.58f},
    AMBER{0.72f, 0.38f, 0.09f};
constexpr NiColor BRASS{0.58f, 0.42f, 0.19f}, SOOT{0.06f, 0.06f, 0.07f};
constexpr NiColor WARM{1.0f, 0.80f, 0.48f}, LAMPLIGHT{1.0f, 0.95f, 0.80f}, PORT{1.0f, 0.16f, 0.08f},
    STARBOARD{0.15f, 1.0f, 0.35f};

// Room for a window: no hoop, step or band of colour near this place along the hull, and none of the nacelles'
// shoulders.
static bool IsEven(float y)
{
    // Stretches of y given as start and end: -92.5 to -87.5, for example, holds the amber band
    // that HullPaint lays round y = -90, and 21.5 to 26.5 the hoop at 24. Move them when a hoop,
    // plate edge or band moves.
    constexpr NiPoint2 busy[] = {{-200, -94},    {-92.5f, -87.5f}, {-23.5f, -14.5f}, {6.8f, 9.2f},
                                 {21.5f, 26.5f}, {43.5f, 48.5f},   {58, 200}};
    return std::none_of(std::begin(busy), std::end(busy),
                        [&](const NiPoint2& part) { return y > part.x && y < part.y; });
}

// A trench with tall panes in its back wall; their light falls on its floor and ceiling. v is 0 in its middle.
static Paint Promenade(const Surface& s, float u, float v)
{
    if (std::abs(s.normal.x) < 0.6f) {
        Paint paint = brush::Steel(s, SLATE * 0.7f, u, s.place.x, {4, 1.5f, 13});
        brush::Shine(paint, WARM * 2.2f, 0.75f);
        return paint;
    }
    Paint paint{SOOT * 2, 0, 0.2f};
    brush::AddWindow(paint, brush::Windows(u, v, {2.2f, 1.75f, 2.1f, 0.9f, 0, 60 + (s.place.x > 0)}, s.texel));
    return paint;
}

static Paint HullPaint(const Surface& s)
{
    const NiPoint3& p = s.place;
    const float h = Profile(p.y, halfHeight), w = Profile(p.y, halfWidth), z = p.z - Profile(p.y, middleZ);
    if (std::abs(p.z + 1.5f) < 1.6f && std::abs(p.y + 8) < 76 && s.open < 0.85f)
        return Promenade(s, p.y, p.z + 1.5f);
    const float girth = std::atan2(p.x / w, z / h) * 14; // strakes narrow toward the bow
    NiColor ground = p.z < -3.0f ? TAR : SLATE;
    const float band = std::min(std::abs(p.y + 20.5f), std::abs(p.y + 90)) - 1.8f;
    if (band < 0 || std::abs(p.z + 3.6f) < 0.6f)
        ground = AMBER;
    Paint paint = brush::Steel(s, ground, p.y, girth, {15, 3.6f, 11});
    // decks: rows of windows, level as on any ship
    if (std::abs(s.normal.z) < 0.8f)
        for (const float deck : {6.8f, 3.6f, -5.8f}) {
            const brush::Window window =
                brush::Windows(p.y + deck * 3, p.z - deck,
                               {1.5f, 0.85f, 0.6f, 0.72f, 9, static_cast<int>(deck * 10) + (p.x > 0)}, s.texel);
            // The row is shifted by deck * 3 to stagger the decks, and the shift is taken off
            // again here: with deck 6.8 a middle of 30.4 stands at y = 10, which is even. Testing
            // the middle and not the spot keeps a window whole or leaves it out.
            if (IsEven(window.middle - deck * 3))
                brush::AddWindow(paint, window);
        }
    return paint;
}

static Paint DeckPaint(const Surface& s)
{
    const NiPoint3& p = s.place;
    const float r = Length(p.x, p.y - 2);
    if (p.z > 26.4f && p.z < 31 && r < 4.6f && std::abs(s.normal.z) < 0.5f) { // the lantern's panes
        const float a = std::atan2(p.x, p.y - 2) * 12 / 6.2831853f;
        // a is a whole number at each of the 12 bars, also at the seam where atan2 jumps between 6
        // and -6, so no bar breaks there. A twelfth of the way round a radius of 4.2 is 2.2, which
        // turns the fraction into a length.
        const float bar = brush::Line((a - std::round(a)) * 2.2f, 0.18f, s.texel);
        return {brush::Mix(LAMPLIGHT * 0.95f, BRASS * 0.4f, bar), 1 - bar, 0.8f};
    }
    // On its own surface a part's distance is about 0, so this asks whether the spot is on the
    // lantern at all. The panes must be tested first, for they would pass here too.
    if (Lantern(p) < 0.05f && p.z > 24.5f)
        return brush::Steel(s, BRASS, p.x, p.y, {4, 2, 5});
    if (p.y < -30 && p.z > 19)
        return brush::Steel(s, p.z > 33.5f ? PORT : BRASS * 0.8f, p.z, p.x, {4, 2, 5});
    if (Length(p.x, p.y + 16) < 3.3f && p.z > 22)
        return brush::Steel(s,
                            p.z > 27                       ? SOOT * 2
                            : std::abs(p.z - 25.5f) < 0.9f ? AMBER
                                                           : TAR * 1.4f,
                            p.x, p.z, {4, 2, 6});
    if (std::abs(p.x) > 9 && p.y < -15)
        return brush::Steel(s, p.z > 15.5f ? ENAMEL * 0.9f : AMBER, p.y, p.z, {9, 5, 7});
    const bool side = std::abs(s.normal.z) < 0.5f;
    const float u = std::abs(s.normal.x) > std::abs(s.normal.y) ? p.y : p.x;
    Paint paint =
        side ? brush::Steel(s, ENAMEL, u, p.z, {7, 2.4f, 3}) : brush::Steel(s, SLATE * 0.75f, p.y, p.x, {6, 2.5f, 4});
    if (side && s.edge < 0.3f)
        for (const float deck : {11.6f, 16.0f, 20.2f})
            brush::AddWindow(
                paint, brush::Windows(u, p.z - deck, {1.6f, 1.0f, 0.9f, 0.85f, 0, static_cast<int>(deck)}, s.texel));
    return paint;
}

static Paint NozzlePaint(const Surface& s, float r, float deep, float radius)
{
    // deep counts from the mouth inward. Heat is full at 9, the depth of the main engine's bore,
    // while the nacelles' bores end at 5.5 and stay redder; the first 0.3 is left as a steel rim.
    if (r < radius && deep > 0.3f) { // inside: hotter toward the bottom
        const float heat = shape::Step(0, 9, deep) * (1 - 0.25f * brush::Noise(s.place * 1.2f));
        return {brush::Mix({0.65f, 0.17f, 0.03f}, {1.0f, 0.80f, 0.42f}, heat), 0.4f + 0.6f * heat, 0};
    }
    return brush::Steel(s, TAR * 1.1f, std::atan2(s.place.x, s.place.z) * 10, s.place.y, {4, 3, 8});
}

static Paint NacellePaint(const Surface& s)
{
    const NiPoint3 q{std::abs(s.place.x) - 28, s.place.y + 72, s.place.z + 3};
    if (q.y < -40.2f)
        return NozzlePaint(s, Length(q.x, q.z), q.y + 47, 6.5f);
    if (q.y > 33 && std::abs(q.x) < 3.9f && std::abs(q.z) < 3.7f)
        return {SOOT, 0, 0};
    if (q.x > 5 && std::abs(q.z - 1) < 1.2f && std::abs(q.y - 8) < 22 && s.open < 0.85f)
        return Promenade(s, q.y, q.z - 1);
    const NiColor ground = q.y > 35.6f || std::abs(q.y + 2) < 1.6f ? AMBER : s.normal.z < -0.5f ? TAR : SLATE * 0.92f;
    const bool flat = std::abs(s.normal.z) > std::abs(s.normal.x);
    return brush::Steel(s, ground, s.place.y, flat ? s.place.x : s.place.z, {11, 3.2f, 21});
}

static Paint FinPaint(const Surface& s)
{
    const NiPoint3& p = s.place;
    const bool tip = p.z > 0 ? p.z > 29 : p.z < -26;
    if (tip && p.z > 0) { // sailing lights
        // Above, both ends of the housing shine, red to port and green to starboard; below, only
        // the end toward the bow.
        const bool lamp = s.normal.y > 0.3f || s.normal.y < -0.3f;
        return lamp ? Paint{p.x < 0 ? PORT : STARBOARD, 1, 0.5f} : brush::Steel(s, TAR * 1.3f, p.y, p.x, {6, 3, 41});
    }
    if (tip && s.normal.y > 0.3f)
        return {LAMPLIGHT, 1, 0.5f};
    const bool stripe = std::abs(p.y + 88) < 2.2f && p.z > 0;
    return brush::Steel(s, stripe ? AMBER : p.z > 0 ? SLATE : TAR, p.y, p.z, {9, 4.2f, 40});
}

static Paint LampPaint(const Surface& s)
{
    const NiPoint3 q{s.place.x, s.place.y - LAMP_Y, s.place.z + 2};
    const float r = Length(q.x, q.z);
    if (r < 11.3f && q.y > -2.5f && q.y < 4.1f) { // each step of the glass is brightest at its foot
        // The same steps of 2.2 as in LensStep, so the light follows the glass: where the fraction
        // is 0 the glass stands out furthest and the mix is all LAMPLIGHT, and just before the
        // next step it is down to a fifth.
        const float step = r / 2.2f - std::floor(r / 2.2f);
        return {brush::Mix({0.80f, 0.56f, 0.26f}, LAMPLIGHT, 1 - step * step * 0.8f) * (1 - 0.012f * r), 1, 0.6f};
    }
    return brush::Steel(s, q.y > -4.8f ? BRASS : TAR * 1.5f, std::atan2(q.x, q.z) * 13, r + q.y, {9, 4, 9});
}

static Paint Skin(const Surface& s)
{
    Paint paint;
    switch (s.part) {
    case HULL: paint = HullPaint(s); break;
    case DECK: paint = DeckPaint(s); break;
    case NACELLE: paint = NacellePaint(s); break;
    case ENGINE: paint = NozzlePaint(s, Length(s.place.x, s.place.z - 1), s.place.y + 109, 9.4f); break;
    case FIN: paint = FinPaint(s); break;
    case FORK: paint = brush::Steel(s, SLATE * 0.8f, s.place.y, s.place.x, {9, 4, 50}); break;
    case LAMP: paint = LampPaint(s); break;
    }
    brush::Shine(paint, WARM, brush::Spill(s, {0, LAMP_Y - 12, -2}, 9) + brush::Spill(s, {0, 2, 29}, 8) * 1.2f);
    const NiPoint3 q = MirrorX(s.place);
    // One light at x = 28 serves both nacelles. Place and normal are folded to the same side
    // together, since a port normal left as it was would face away from it. Each light hangs 3
    // behind its mouth: y = -112 for -109, and -122 for -119.
    brush::Shine(
        paint, {1.0f, 0.5f, 0.2f},
        0.5f * (brush::Spill(s, {0, -112, 1}, 6) +
                (q.x > 18 ? brush::Spill(
                                {q, {std::abs(s.normal.x), s.normal.y, s.normal.z}, s.texel, s.edge, s.open, s.part},
                                {28, -122, -3}, 5)
                          : 0)));
    return paint;
}

} // namespace lampwright_source

// The bounds must hold the whole shape: the nacelles' mouths reach y = -119 and the lantern's pole
// z = 39. Anything that grows past them needs them widened.
const HullSource lampwright{
    .bounds = {{-42, -122, -34}, {42, 120, 42}},
    .cell = 0.55f,
    .shade = 5,
    .shape = lampwright_source::Shape,
    .part = lampwright_source::PartAt,
    .paint = lampwright_source::Skin,
    .levels = {{14000, 2048}, {2800, 512}, {560, 128}},
};
