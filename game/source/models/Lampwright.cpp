#include "tools/models/Brush.h"

// The Trimmers' cruiser, 240 long: a tapering hull that carries a great lamp in a fork at the bow, a lantern deck
// amidships and three warm engines.
namespace lampwright_source {

using namespace shape;

constexpr float LAMP_Y = 106;

constexpr NiPoint2 halfWidth[] = {{-100, 12}, {-84, 16.5f}, {-40, 17.5f}, {5, 15.5f}, {45, 10.5f}, {78, 5.8f}, {90, 5}};
constexpr NiPoint2 halfHeight[] = {{-100, 10}, {-84, 13}, {-40, 14}, {5, 13}, {45, 9.6f}, {78, 6}, {90, 4.5f}};
constexpr NiPoint2 middleZ[] = {{-100, 1}, {-40, 0}, {10, -0.5f}, {90, -2}};

// The bare body; `swell` makes it fatter by so much.
float Body(const NiPoint3& p, float swell = 0)
{
    const float w = Profile(p.y, halfWidth), h = Profile(p.y, halfHeight), z = p.z - Profile(p.y, middleZ);
    // narrower above than below, like a ship's tumblehome
    const float lean = 1 - 0.16f * std::clamp(z / h, -1.0f, 1.0f);
    const float flat = RoundBox2(p.x, z, w * lean, h, std::min(w, h) * 0.72f);
    return Extrude((flat - swell) * 0.95f, p.y + 6, 92);
}

float Hull(const NiPoint3& p)
{
    const float body = Body(p);
    float d = body;
    // armour over the after half, with a bevelled front
    d = Union(d, Common(body - 1.3f, Box({p.x, p.y + 55, p.z}, {40, 39, 40}) + 0.0f));
    // hoops round the fore part
    for (const float y : {8.0f, 30.0f, 52.0f, 72.0f})
        d = Union(d, Common(body - 1.0f, std::abs(p.y - y) - 1.6f));
    // belt trench along the sides
    const float trench = Box({p.x - 20, p.y + 10, p.z + 1.5f}, {20, 74, 1.5f});
    d = Cut(d, Common(trench, -(body + 2.2f)));
    return d;
}

float Deck(const NiPoint3& p)
{
    // long house, stepped
    float d = Box({p.x, p.y + 18, p.z - 13}, {8.5f, 34, 5.5f}, 1.5f);
    d = Union(d, Box({p.x, p.y + 8, p.z - 18.5f}, {6, 17, 4}, 1.2f));
    // the lantern: plinth, gallery, glazed drum, cap, finial
    const NiPoint3 q{p.x, p.y - 2, p.z};
    d = Union(d, RodZ({q.x, q.y, q.z - 23.5f}, 4.6f, 2));
    d = Union(d, BandZ({q.x, q.y, q.z - 25.8f}, 0, 6.6f, 0.7f, 0.3f));
    d = Union(d, RodZ({q.x, q.y, q.z - 28}, 4.0f, 2.6f));
    d = Union(d, BandZ({q.x, q.y, q.z - 30.9f}, 0, 5.2f, 0.6f, 0.3f));
    d = Union(d, Common(Sphere({q.x, q.y, q.z - 29.5f}, 4.8f), 31 - q.z));
    d = Union(d, RodZ({q.x, q.y, q.z - 35}, 0.8f, 2.6f));
    return d;
}

float Lamp(const NiPoint3& p)
{
    const NiPoint3 q{p.x, p.y - LAMP_Y, p.z + 2};
    // housing ring and the lens: steps like those of a lighthouse's glass
    float d = BandY(q, 12.2f, 2.2f, 4.0f, 1.2f);
    const float r = Length(q.x, q.z);
    const float bulge = 2.6f - r * r * 0.02f + 0.35f * std::sin(r * 2.4f);
    d = Union(d, Extrude(r - 11.5f, q.y, std::max(bulge, 0.9f)) * 0.8f);
    // back: a ribbed cone
    d = Union(d, Common(Length(q.x, q.z) * 0.8f + (-q.y - 9) * 0.6f, Common(q.y, -q.y - 8)));
    return d;
}

float Fork(const NiPoint3& p)
{
    const NiPoint3 q = MirrorX(p);
    float d = Limb(q, {4, 76, -2}, {15.5f, 92, -2}, 3.2f, 2.4f);
    d = SmoothUnion(d, Limb(q, {15.5f, 92, -2}, {16, LAMP_Y, -2}, 2.4f, 2.2f), 2);
    d = Common(d, std::abs(q.z + 2) - 2.2f);
    d = Union(d, RodX({q.x - 15.5f, q.y - LAMP_Y, q.z + 2}, 3.4f, 2.6f));
    return d;
}

float Nacelle(const NiPoint3& p)
{
    const NiPoint3 q{std::abs(p.x) - 27, p.y + 72, p.z + 3};
    const float taper = Step(10, 42, q.y);
    const float flat = RoundBox2(q.x, q.z, 8.5f - 2.5f * taper, 8 - 2.2f * taper, 4.5f - 1 * taper);
    float d = Extrude(flat * 0.97f, q.y, 40);
    for (const float y : {-30.0f, -22.0f, 14.0f})
        d = Union(d, Common(Extrude((flat - 0.9f) * 0.97f, q.y - y, 2.2f), 100));
    // air mouth in front
    d = Cut(d, Box({q.x, q.y - 42, q.z}, {3.6f, 8, 3.4f}, 0.8f));
    // nozzle
    d = Union(d, Extrude(Length(q.x, q.z) - 7.0f - 0.12f * (q.y + 44), q.y + 42, 4.5f) * 0.95f);
    d = Cut(d, Extrude(Length(q.x, q.z) - 5.6f - 0.1f * (q.y + 44), q.y + 46, 5) * 0.95f);
    // shoulder to the hull
    const NiPoint3 s{std::abs(p.x) - 17, p.y + 68, p.z + 2};
    d = SmoothUnion(d, Box(s, {10, 24, 2.6f}, 1), 3);
    return d;
}

float Engine(const NiPoint3& p)
{
    const NiPoint3 q{p.x, p.y + 102, p.z - 1};
    float d = Extrude(Length(q.x, q.z) - 10.0f - 0.12f * q.y, q.y, 6.5f) * 0.95f;
    d = Cut(d, Extrude(Length(q.x, q.z) - 8.3f - 0.1f * q.y, q.y + 5, 6.5f) * 0.95f);
    return d;
}

float Fins(const NiPoint3& p)
{
    const NiPoint3 q = MirrorX(p);
    // two leaning fins above, one keel fin below
    const NiPoint2 t = Turn(q.x - 9, q.z - 8, 0.5f);
    constexpr NiPoint2 above[] = {{-96, 0}, {-50, 0}, {-74, 26}, {-96, 26}};
    float d = Extrude(Outline(q.y, t.y, above), t.x, 0.9f);
    constexpr NiPoint2 below[] = {{-78, -8}, {-34, -8}, {-52, -29}, {-70, -29}};
    d = Union(d, Extrude(Outline(q.y, q.z, below), q.x, 0.9f));
    return d;
}

float Shape(const NiPoint3& p)
{
    float d = Union(Hull(p), Deck(p), Nacelle(p), Engine(p), Fins(p));
    return Union(d, Fork(p), Lamp(p));
}

// Which part a spot belongs to decides its colours.
enum class Part { HULL, DECK, NACELLE, ENGINE, FIN, FORK, LAMP };
Part PartAt(const NiPoint3& p)
{
    const float distances[] = {Hull(p), Deck(p), Nacelle(p), Engine(p), Fins(p), Fork(p), Lamp(p)};
    return static_cast<Part>(std::min_element(std::begin(distances), std::end(distances)) - std::begin(distances));
}

constexpr NiColor SLATE{0.40f, 0.42f, 0.45f}, TAR{0.19f, 0.20f, 0.23f}, ENAMEL{0.70f, 0.68f, 0.62f}, AMBER{0.72f, 0.40f, 0.10f};
constexpr NiColor BRASS{0.62f, 0.46f, 0.22f}, WARM{1.0f, 0.82f, 0.50f}, LAMPLIGHT{1.0f, 0.95f, 0.80f}, SOOT{0.08f, 0.08f, 0.09f};

// Plates, dirt, wear and shade over a ground colour: what all painted steel has.
Paint Steel(const Surface& s, NiColor ground, float u, float v, float length, float width, int seed)
{
    const brush::Plate large = brush::Plates(u, v, length, width, s.texel, seed);
    const brush::Plate small = brush::Plates(u * 1.3f + 5, v, length * 0.37f, width * 0.5f, s.texel, seed + 17);
    const float dirt = brush::Clouds({s.place.x * 0.12f, s.place.y * 0.05f, s.place.z * 0.12f});
    const float grime = brush::Clouds(s.place * 0.9f, 3);
    const bool fine = brush::Chance(large.number, seed, 4) < 0.3f; // some plates are made of small ones
    float tone = 1 + 0.13f * large.tone + (fine ? 0.07f * small.tone : 0) + (dirt - 0.5f) * 0.5f + (grime - 0.5f) * 0.12f;
    tone *= 1 - 0.55f * std::max(large.seam, fine ? small.seam * 0.7f : 0);
    tone += 0.06f * large.rim;
    Paint paint{ground * tone, 0, 0.25f + 0.18f * large.tone + 0.3f * (1 - dirt) - 0.2f * large.seam};
    const float worn = s.edge * shape::Step(0.35f, 0.65f, grime * 0.6f + dirt * 0.4f);
    paint.colour = brush::Mix(paint.colour, {0.66f, 0.65f, 0.62f}, worn * 0.6f);
    paint.gloss += worn * 0.3f;
    return paint;
}

void AddWindow(Paint& paint, const brush::Window& w)
{
    paint.colour = brush::Mix(paint.colour, SOOT, w.frame * 0.6f);
    const NiColor light = brush::Mix({1.0f, 0.70f, 0.34f}, {1.0f, 0.92f, 0.70f}, w.light * 2 - 1) * (0.4f + 0.6f * w.light);
    paint.colour = brush::Mix(paint.colour, w.light > 0 ? light : NiColor{0.05f, 0.06f, 0.08f}, w.pane);
    paint.glow = std::max(paint.glow * (1 - w.pane), w.light > 0 ? w.pane : 0);
    paint.gloss = shape::Mix(paint.gloss, 0.8f, w.pane);
}

// Light that a lamp throws on what stands near it.
float Spill(const Surface& s, const NiPoint3& lamp, float reach)
{
    NiPoint3 way = lamp - s.place;
    const float far = way.Unitize();
    return std::max(0.0f, way.Dot(s.normal) * 0.8f + 0.2f) * std::exp(-far / reach) * s.open;
}

Paint HullPaint(const Surface& s)
{
    const NiPoint3& p = s.place;
    const float h = Profile(p.y, halfHeight), w = Profile(p.y, halfWidth), z = p.z - Profile(p.y, middleZ);
    const float girth = std::atan2(p.x / w, z / h) * 14; // strakes narrow toward the bow
    NiColor ground = z < -0.32f * h ? TAR : SLATE;
    const float band = std::min(std::abs(p.y + 17.5f), std::abs(p.y + 90)) - 1.7f;
    if (band < 0)
        ground = AMBER;
    if (std::abs(z + 0.32f * h) < 0.45f && p.y < 84)
        ground = AMBER;
    Paint paint = Steel(s, ground, p.y, girth, 15, 3.6f, 11);
    // decks: rows of windows, level as on any ship
    if (std::abs(s.normal.z) < 0.8f && s.edge < 0.2f && s.open > 0.75f && band > 1)
        for (const float deck : {7.4f, 4.4f, -3.6f})
            AddWindow(paint, brush::Windows(p.y + deck * 3, p.z - deck, {1.5f, 0.85f, 0.6f, 0.72f, 9, static_cast<int>(deck * 10) + (p.x > 0)}, s.texel));
    return paint;
}

Paint DeckPaint(const Surface& s)
{
    const NiPoint3& p = s.place;
    const float r = Length(p.x, p.y - 2);
    if (p.z > 25.2f && p.z < 30.6f && r < 4.4f && std::abs(s.normal.z) < 0.5f) { // the lantern's panes
        const float a = std::atan2(p.x, p.y - 2) * 12 / 6.2831853f;
        const float bar = brush::Line((a - std::round(a)) * 2.1f, 0.16f, s.texel);
        return {brush::Mix(LAMPLIGHT, BRASS * 0.4f, bar), 1 - bar, 0.8f};
    }
    if (r < 7 && p.z > 24.8f)
        return Steel(s, BRASS, p.x, p.y, 4, 2, 5);
    const bool side = std::abs(s.normal.z) < 0.5f;
    const float u = std::abs(s.normal.x) > std::abs(s.normal.y) ? p.y : p.x;
    Paint paint = side ? Steel(s, ENAMEL, u, p.z, 7, 2.4f, 3) : Steel(s, SLATE * 0.8f, p.y, p.x, 6, 2.5f, 4);
    if (side && s.edge < 0.3f)
        for (const float deck : {15.8f, 20.0f})
            AddWindow(paint, brush::Windows(u, p.z - deck, {1.6f, 1.0f, 0.9f, 0.85f, 0, static_cast<int>(deck)}, s.texel));
    return paint;
}

Paint NozzlePaint(const Surface& s, float r, float deep, float radius)
{
    if (r < radius && s.normal.Dot({0, -1, 0}) > -0.5f && deep > 0.5f) { // inside: hotter toward the bottom
        const float heat = shape::Step(0, 8, deep) * (1 - 0.25f * brush::Noise(s.place * 1.2f));
        return {brush::Mix({0.75f, 0.22f, 0.04f}, {1.0f, 0.86f, 0.48f}, heat), 0.5f + 0.5f * heat, 0};
    }
    Paint paint = Steel(s, TAR * 1.2f, std::atan2(s.place.x, s.place.z) * 10, s.place.y, 4, 3, 8);
    return paint;
}

Paint NacellePaint(const Surface& s)
{
    const NiPoint3 q{std::abs(s.place.x) - 27, s.place.y + 72, s.place.z + 3};
    const float r = Length(q.x, q.z);
    if (q.y < -39.5f)
        return NozzlePaint(s, r, q.y + 46.5f, 6.4f);
    NiColor ground = SLATE * 0.9f;
    if (q.y > 38 || std::abs(q.y - 14) < 2.3f)
        ground = AMBER;
    if (q.y > 33 && std::abs(q.x) < 3.7f && std::abs(q.z) < 3.5f)
        return {SOOT, 0, 0};
    const bool flat = std::abs(s.normal.z) > std::abs(s.normal.x);
    Paint paint = Steel(s, ground, s.place.y, flat ? s.place.x : s.place.z, 11, 3.2f, 21);
    if (!flat && s.edge < 0.2f && s.open > 0.8f && q.y < 10 && q.y > -18)
        AddWindow(paint, brush::Windows(q.y, q.z - 1, {1.5f, 0.85f, 0.6f, 0.6f, 5, 33}, s.texel));
    return paint;
}

Paint LampPaint(const Surface& s)
{
    const NiPoint3 q{s.place.x, s.place.y - LAMP_Y, s.place.z + 2};
    const float r = Length(q.x, q.z);
    if (r < 10.2f && s.normal.y > 0.1f) {
        const float ring = 0.5f + 0.5f * std::sin(r * 2.4f);
        return {brush::Mix({1.0f, 0.84f, 0.52f}, LAMPLIGHT, 0.35f + 0.65f * ring) * (1 - 0.18f * r / 10), 1, 0.6f};
    }
    return Steel(s, BRASS, std::atan2(q.x, q.z) * 13, r + q.y, 7, 3.1f, 9);
}

Paint Skin(const Surface& s)
{
    const Part part = PartAt(s.place);
    Paint paint;
    switch (part) {
    case Part::HULL: paint = HullPaint(s); break;
    case Part::DECK: paint = DeckPaint(s); break;
    case Part::NACELLE: paint = NacellePaint(s); break;
    case Part::ENGINE: paint = NozzlePaint(s, Length(s.place.x, s.place.z - 1), s.place.y + 108.6f, 9.2f); break;
    case Part::FIN: {
        const float stripe = std::abs(s.place.y + 86 - 0.0f * s.place.z) - 2;
        paint = Steel(s, stripe < 0 ? AMBER : SLATE * 0.95f, s.place.y, s.place.z, 8, 4, 40);
        break;
    }
    case Part::FORK: paint = Steel(s, SLATE * 0.8f, s.place.y, s.place.x + s.place.z, 6, 2.5f, 50); break;
    case Part::LAMP: paint = LampPaint(s); break;
    }
    if (paint.glow < 0.3f) {
        const float light = Spill(s, {0, LAMP_Y, -2}, 9) * 0.9f + Spill(s, {0, 2, 28}, 5) * 1.1f;
        paint.colour = brush::Mix(paint.colour * (0.25f + 0.75f * s.open), paint.colour * WARM * 1.5f, shape::Clamp01(light));
        paint.glow = std::max(paint.glow, shape::Clamp01(light));
    }
    return paint;
}

} // namespace lampwright_source

const HullSource lampwright{
    .name = "Lampwright",
    .room = {{-42, -122, -34}, {42, 118, 42}},
    .cell = 0.6f,
    .shade = 5,
    .shape = lampwright_source::Shape,
    .paint = lampwright_source::Skin,
    .levels = {{14000, 2048}, {2800, 512}, {560, 128}},
};
