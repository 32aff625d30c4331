/*
 * Describes a room as data that Wheelhouse gathers at the end: the air inside, solid pieces with
 * their paint, lamps, displays and window glass. Shapes are distance functions, negative inside.
 * The pieces carry no part numbers; the paint finds out from the position what it is colouring, so
 * a measure moved in a shape must be moved in its paint. Desks, lamps and panes are also placed a
 * second time as displays, lights and glass, and those figures have to agree too.
 */
#include "tools/models/Brush.h"
#include "tools/models/PropSource.h"
#include "tools/models/RoomSource.h"

// The bridge of a Lampwright, 440 wide; a unit is 2.5 cm. The view screen hangs in the front wall, toward -Y, between
// tall panes. The helm stands in a well below it, so that nobody's head is in the way; a glass dome is overhead.
//
// The captain stands at (0, 95, 0) with the eyes at 66, and the door is at (150, 164, 0). The crew's places are in the
// script Bridge.Characters.CommonAnimations.
namespace wheelhouse_source {

using namespace shape;

// SCREEN_MIDDLE is halfway between the low and high edges, 44 and 130. Front writes half their
// distance, 43, as a plain number, so that changes with them.
constexpr float CEILING = 140, FRONT = -190, SCREEN_HALF = 76, SCREEN_LOW = 44, SCREEN_HIGH = 130, SCREEN_MIDDLE = 87,
                DRUM = 88;

constexpr NiColor WALNUT{0.34f, 0.19f, 0.11f}, MAHOGANY{0.46f, 0.22f, 0.12f}, OAK{0.62f, 0.43f, 0.25f},
    BRASS{0.86f, 0.64f, 0.30f};
constexpr NiColor ENAMEL{0.88f, 0.84f, 0.72f}, BOTTLE{0.16f, 0.29f, 0.24f}, LEATHER{0.30f, 0.10f, 0.07f},
    LAMPLIGHT{1.0f, 0.82f, 0.52f};

// -- The room itself --------------------------------------------------------------------------------------------------

// The corner walls are turned a little from 45 degrees. One that faces x and y alike would get its texture in scraps,
// with visible seams.
constexpr float SLANT = 0.7954f; // radians
static float Plan(const NiPoint3& p)
{
    // The greatest of three distances: side walls at x = 220, end walls at y = -190 and 170, and
    // corners through (196, 156) measured from the middle of the plan. 0.7141 and 0.7 are the sine
    // and cosine of SLANT and must follow it.
    return std::max({std::abs(p.x) - 220, std::abs(p.y + 10) - 180,
                     0.7141f * (std::abs(p.x) - 196) + 0.7f * (std::abs(p.y + 10) - 156)});
}
static float WellPlan(const NiPoint3& p)
{
    // An octagon about (0, -98): a square of 50 each way, with corners cut where the two offsets
    // add up to 84. The factor turns that sum into a true distance.
    return std::max(
        {std::abs(p.x) - 50, std::abs(p.y + 98) - 50, (std::abs(p.x) + std::abs(p.y + 98) - 84) * 0.70710678f});
}

static float Well(const NiPoint3& p)
{
    // This is empty space, not wood: Floor has it cut out and Inside adds it to the room. The
    // well's bottom is at -20.
    float d = Extrude(WellPlan(p), p.z - 10, 30);
    // Two steps lead down at the back, with treads at -7 and -13.5, between the floor at 0 and the
    // bottom at -20.
    d = Union(d, Box({p.x, p.y + 42, p.z - 13}, {24, 8, 26.5f}));
    return Union(d, Box({p.x, p.y + 34, p.z - 13}, {24, 8, 20}));
}
static float Dome(const NiPoint3& p)
{
    // Also empty space. The drum starts at 128, below the ceiling's 140, so that its air joins the
    // room's without a skin between them.
    return Union(RodZ({p.x, p.y, p.z - 150}, DRUM, 22), Ellipsoid({p.x, p.y, p.z - 171}, {DRUM - 3, DRUM - 3, 56}));
}
static float Inside(const NiPoint3& p)
{
    return Union(Extrude(Plan(p), p.z - CEILING / 2, CEILING / 2), Well(p), Dome(p));
}

static float Floor(const NiPoint3& p) { return Cut(Extrude(Plan(p) - 5, p.z + 16, 16), Well(p)); }

// The flat part of the front has two panes on each side of the screen, each slanting corner one.
static NiPoint3 PaneAt(const NiPoint3& p, int pane) // x across, y into the room, z up, from the pane's middle
{
    const NiPoint3 q = MirrorX(p);
    if (pane < 2)
        return {q.x - (pane == 0 ? 106.0f : 142.0f), q.y - FRONT, q.z - 80};
    // The corner pane is centred on (196, -166), the point that Plan's slanting wall runs through;
    // the turn lays the wall along x.
    const NiPoint2 turned = Turn(q.x - 196, q.y + 166, -SLANT);
    return {turned.x, turned.y, q.z - 80};
}
static float Pane(const NiPoint3& q) { return Box2(q.x, q.z, 14, 46); }

static float Front(const NiPoint3& p)
{
    const float plan = Plan(p);
    // A shell 12 thick that starts at the plan and ends at y = -139, where Walls takes over with
    // an overlap of 2.
    float d = std::max({plan - 12, -plan, p.y + 139, std::abs(p.z - 69) - 74});
    for (int i = 0; i < 3; ++i) {
        const NiPoint3 q = PaneAt(p, i);
        const float pane = Pane(q);
        d = Union(d, Extrude(std::abs(pane - 2) - 2, q.y - 1, 2.2f));  // casing
        d = Union(d, Box({q.x, q.y - 2, q.z + 52}, {20, 6, 2}, 0.6f)); // sill
        // The opening is cut before the bars are added, or it would take them away too.
        d = Cut(d, Extrude(pane, q.y, 14));
        const float bars =
            std::min(std::abs(std::abs(q.x) - 4.7f), std::abs(q.z - std::round(q.z / 18.4f) * 18.4f)) - 1;
        d = Union(d, std::max({bars, pane - 1, std::abs(q.y + 3) - 2}));
    }
    // the screen's opening in its brass frame, corners cut
    const float screen = std::max(Box2(p.x, p.z - SCREEN_MIDDLE, SCREEN_HALF, 43),
                                  (std::abs(p.x) + std::abs(p.z - SCREEN_MIDDLE) - SCREEN_HALF - 37) * 0.70710678f);
    // Taking the absolute value of a distance makes a band around an outline: the first frame
    // covers 0 to 7 outside the opening, the second is a narrow lip about 8.
    d = Union(d, Extrude(std::abs(screen - 3.5f) - 3.5f, p.y - FRONT - 1, 4),
              Extrude(std::abs(screen - 8) - 1.2f, p.y - FRONT - 1, 2.4f));
    d = Cut(d, Extrude(screen, p.y - FRONT, 30));
    return Union(d, Box({p.x, p.y - FRONT - 2, p.z - 34}, {84, 5, 2}, 0.6f)); // shelf below it
}

static float Walls(const NiPoint3& p)
{
    const float plan = Plan(p);
    // These walls stand out a little, because they overlap the front: two surfaces in one place would flicker.
    float d = std::max({plan - 12, -plan - 0.5f, -p.y - 141, std::abs(p.z - 69) - 74});
    // A band that stands 4 into the room along the walls; the heights below cut skirting, rail and
    // cornice from it. WallPaint knows the three by nearly the same heights.
    const float low = std::max(std::abs(plan + 1.5f) - 2.5f, -p.y - 141);
    d = Union(d, std::max(low, std::abs(p.z - 5) - 6), std::max(low, std::abs(p.z - 46) - 2),
              std::max(low, std::abs(p.z - 132) - 4)); // skirting, rail, cornice
    const float bay = std::abs(p.x) > 180 ? p.y : p.x;
    const float along = bay - std::round(bay / 62) * 62;
    // Pilasters.
    d = Union(d, std::max({std::abs(plan + 1.5f) - 2.4f, std::abs(along) - 4, std::abs(p.z - 70) - 70, -p.y - 136}));
    // the door in the back wall, and shelves beside it
    d = Cut(d, Box({p.x - 150, p.y - 170, p.z - 44}, {19, 5, 46})); // to below the floor, which shows there
    // A solid block first; the loop then hollows two columns of four shelves out of it, each 20
    // high and 24 apart.
    d = Union(d, Box({p.x + 40, p.y - 164, p.z - 70}, {88, 7, 52}, 0.5f));
    for (int i = 0; i < 4; ++i)
        d = Cut(d, Box({std::abs(p.x + 40) - 43, p.y - 156, p.z - 34 - static_cast<float>(i) * 24}, {39, 8, 10}));
    return d;
}

static float Ceiling(const NiPoint3& p)
{
    const float r = Length(p.x, p.y);
    float d = Extrude(Plan(p) - 8, p.z - 190, 50);
    d = Cut(d, Dome(p));
    const NiPoint3 beam = Sector(p, 12);
    // A beam is narrower below, or the lamps that hang from it would throw ragged shadows beside it.
    const float half = 3.5f - 0.15f * (140 - p.z);
    // Twelve beams from radius 92 to 2 beyond the wall line. They reach from 142 down to 132,
    // where the half width has shrunk from 3.8 to 2.3.
    d = Union(d, std::max({std::abs(beam.y) - half, std::abs(p.z - 137) - 5, DRUM + 4 - r, Plan(p) - 2}));
    return Union(d, RoundBox2(r - DRUM - 3, p.z - 136, 6, 6, 1));
}
// The dome stands on the ring, whose top closes the joint. Beside it the ceiling is thicker, so that its upper side
// counts as hidden and takes no room in the texture.
constexpr float DOME_FOOT = 142;
static float LowCeiling(const NiPoint3& p)
{
    // Up to 142 everything stays; from there to 148 only what lies beyond a radius of 92.
    // HighCeiling takes the drum from 142 up.
    return std::max({Ceiling(p), p.z - 148, std::min(p.z - DOME_FOOT, DRUM + 4 - Length(p.x, p.y))});
}
// Below the dome stands a ring of panes.
constexpr int DRUM_PANES = 24;
constexpr float DRUM_MIDDLE = 157, DRUM_TOP = 171;
static float HighCeiling(const NiPoint3& p)
{
    const float r = Length(p.x, p.y);
    const NiPoint3 pane = Sector(p, DRUM_PANES);
    return Cut(std::max({Ceiling(p), DOME_FOOT - p.z, p.z - DRUM_TOP, r - DRUM - 4}),
               Box({pane.x - DRUM, pane.y, pane.z - DRUM_MIDDLE}, {10, 10.2f, 10}));
}
// The frame of the dome. At red alert it goes dark before the sky.
constexpr int RIBS = 16;
static float Ribs(const NiPoint3& p)
{
    const float dome = Ellipsoid({p.x, p.y, p.z - 171}, {DRUM - 3, DRUM - 3, 56});
    const NiPoint3 rib = Sector(p, RIBS);
    // The hoop at 199 is where DomePanes has a row of corners, and RIBS also counts the panes
    // round the dome there, so frame and glass meet.
    const float ring = RoundBox2(Length(p.x, p.y) - DRUM, p.z - DRUM_TOP, 3, 2.5f, 0.6f),
                bars = std::min(std::abs(rib.y) - 1.7f, std::abs(p.z - 199) - 1.5f),
                frame = std::max({std::abs(dome + 1) - 2, bars, DRUM_TOP - p.z});
    return Union(Union(ring, frame), RodZ({p.x, p.y, p.z - 224}, 9, 4)); // with a boss where the ribs meet
}

// -- Furniture --------------------------------------------------------------------------------------------------------

// A desk 64 wide; who works at it stands on its +y side and looks down on the displays in its slope.
static float Desk(const NiPoint3& q)
{
    // The side view as pairs of y and z. The slope from (15, 37) to (-5, 50) has the direction
    // (-0.8384, 0.545) and its middle at (5, 43.5); frames, paint and AddDesk repeat these
    // numbers.
    constexpr NiPoint2 side[] = {{-15, 2}, {10, 2}, {10, 32}, {15, 34}, {15, 37}, {-5, 50}, {-5, 60}, {-15, 60}};
    float d = Extrude(Outline(q.y, q.z, side) - 0.3f, q.x, 32);
    // Knee room, open on the worker's side. The plinth is added afterwards and so runs on beneath
    // it.
    d = Cut(d, Box({q.x, q.y - 8, q.z - 14}, {20, 14, 17}));
    d = Union(d, Box({q.x, q.y + 2, q.z - 2}, {33, 14, 2.2f}, 0.5f),
              Box({q.x, q.y + 10, q.z - 61}, {33.5f, 6.5f, 1.2f}, 0.4f));
    // The first coordinate runs across, the second up the slope, and the height is measured at
    // right angles to it. The frames overlap the displays' edges, 12 by 8 from their middles, by a
    // few tenths.
    for (int i = 0; i < 2; ++i) // frames of the displays
        d = Union(
            d, Extrude(std::abs(Box2(std::abs(q.x) - 15, (q.y - 5) * -0.8384f + (q.z - 43.5f) * 0.545f, 12.9f, 9.0f)) -
                           1.3f,
                       (q.y - 5) * 0.545f + (q.z - 43.5f) * 0.8384f, 1.7f));
    return d;
}
static NiPoint3 GunsDesk(const NiPoint3& p) { return {p.x + 118, p.y + 136, p.z}; }
static NiPoint3 GlassDesk(const NiPoint3& p) { return {p.x - 118, p.y + 136, p.z}; }
// A quarter turn: the desk's +y becomes the room's +x. The minus sign keeps it a turn; without it
// the desk would be a mirror image.
static NiPoint3 WorksDesk(const NiPoint3& p) { return {-(p.y - 44), p.x + 200, p.z}; } // against the wall at -x
static NiPoint3 FromTelegraph(const NiPoint3& p) { return {p.x + 72, p.y + 52, p.z}; }
static float Telegraph(const NiPoint3& p) // by which the helm calls the engines
{
    const NiPoint3 t = FromTelegraph(p);
    const float d = Union(Extrude(Length(t.x, t.y) - 3.4f + 0.03f * t.z, t.z - 20, 20) * 0.98f,
                          RodZ({t.x, t.y, t.z - 1}, 7, 1.4f), RodY({t.x, t.y, t.z - 44}, 10, 4.2f));
    return Union(d, RodY({t.x, t.y, t.z - 44}, 1.6f, 6), Limb(t, {0, 5.4f, 44}, {-7, 5.4f, 55}, 0.8f),
                 Sphere(t - NiPoint3(-7.6f, 5.4f, 56), 1.7f));
}
static float Desks(const NiPoint3& p)
{
    return Union(Desk(GunsDesk(p)), Desk(GlassDesk(p)), Desk(WorksDesk(p)), Telegraph(p));
}

static float Helm(const NiPoint3& p)
{
    // The middle of the wheel. Its spokes reach 26 from here, down to -14, and so clear the well's
    // bottom at -20.
    const NiPoint3 q{p.x, p.y + 104, p.z - 12};
    // y and z change places because the wheel turns about y, while the folding works in the first
    // two coordinates.
    const NiPoint3 spoke = Sector({q.x, q.z, q.y}, 8); // x outward, z along the axle
    float d = BandY(q, 17, 1.7f, 1.7f, 0.8f);
    d = Union(d, Limb(spoke, {3, 0, 0}, {19, 0, 0}, 1.1f), Limb(spoke, {19, 0, 0}, {24.5f, 0, 0}, 1.1f, 1.5f),
              RodY(q, 4.6f, 2.4f));
    // the stand, and the binnacle with its two compensating balls
    d = Union(d, RodY({q.x, q.y + 5, q.z}, 2.2f, 6), Box({p.x, p.y + 114, p.z - 1}, {7, 4, 21}, 1),
              Box({p.x, p.y + 114, p.z + 18}, {10, 7, 2.2f}, 0.5f));
    const NiPoint3 b{p.x, p.y + 126, p.z};
    d = Union(d, Extrude(Length(b.x, b.y) - 6.5f + 0.06f * b.z, b.z - 2, 22) * 0.98f,
              RodZ({b.x, b.y, b.z - 25}, 9, 2.5f));
    d = Union(d, Sphere({std::abs(b.x) - 12.5f, b.y, b.z - 18}, 3.4f), RodX({b.x, b.y, b.z - 18}, 1.1f, 12));
    // hand rails on both sides of the well
    const NiPoint3 r = MirrorX(p);
    d = Union(d, Box({r.x - 57, r.y + 98, r.z - 31}, {2, 46, 1.5f}, 0.7f),
              Box({r.x - 57, r.y + 98, r.z - 12}, {1.1f, 44, 1.1f}, 0.5f));
    for (const float y : {-142.0f, -112.0f, -83.0f, -54.0f})
        d = Union(d, Extrude(Length(r.x - 57, r.y - y) - 1.5f - 0.4f * std::sin(r.z * 0.42f), r.z - 15, 15) * 0.9f);
    return d;
}

static float ChartTable(const NiPoint3& p)
{
    const NiPoint3 q{p.x - 104, p.y + 18, p.z};
    // Folding both axes makes one leg into four, at 22 and 32 from the middle.
    const NiPoint3 leg{std::abs(q.x) - 22, std::abs(q.y) - 32, q.z};
    float d = Box({q.x, q.y, q.z - 35}, {28, 40, 2}, 0.6f);
    d = Union(d, Box({q.x, q.y, q.z - 29}, {24, 36, 5}, 0.4f),
              Extrude(Length(leg.x, leg.y) - 2.6f - 0.6f * std::sin(q.z * 0.35f), q.z - 16, 16) * 0.9f);
    d = Union(d, Box({q.x, q.y, q.z - 6}, {23, 33, 1.3f}, 0.3f)); // shelf below, with rolled charts
    for (int i = 0; i < 5; ++i)
        d = Union(d, RodY({q.x + 16 - static_cast<float>(i) * 8, q.y + static_cast<float>(i * 5 % 7) - 3, q.z - 10.4f},
                          3, 24 + static_cast<float>(i * 3 % 5)));
    return Union(d, Extrude(std::abs(Box2(q.x, q.y, 21, 32)) - 1, q.z - 37, 1.2f));
}

// What stands about: benches along the walls, stools, a ship's bell.
static float Props(const NiPoint3& p)
{
    // PropPaint tells bench, stools and bell apart by position alone: the bench is all that stands
    // beyond x = 180, and the bell beyond y = -150.
    const NiPoint3 bench{p.x - 203, p.y - 40, p.z};
    float d = Box({bench.x, bench.y, bench.z - 17}, {14, 46, 2.6f}, 1.4f);
    d = Union(d, Box({bench.x - 2, std::abs(bench.y) - 38, bench.z - 7}, {10, 2.5f, 8}, 0.4f),
              Box({bench.x - 14, bench.y, bench.z - 30}, {2, 46, 11}, 1.2f));
    for (const NiPoint2 at : {NiPoint2{-92, -92}, NiPoint2{146, -96}, NiPoint2{-166, 84}, NiPoint2{120, 40}}) {
        const NiPoint3 s{p.x - at.x, p.y - at.y, p.z};
        d = Union(d, RodZ({s.x, s.y, s.z - 21}, 7.5f, 1.6f), RodZ({s.x, s.y, s.z - 10}, 1.5f, 10),
                  RodZ({s.x, s.y, s.z - 1}, 6, 1.1f));
    }
    const NiPoint3 bell{p.x - 84, p.y + 172, p.z - 122};
    return Union(d, Extrude(Length(bell.x, bell.y) - 4.2f + 0.28f * bell.z, bell.z, 5) * 0.9f,
                 RodZ({bell.x, bell.y, bell.z - 12}, 1, 8));
}

// HangingLamps builds the fittings here and AllLamps puts the lights here. LampPaint has the
// height, 108, as a number of its own.
constexpr NiPoint3 lampPlaces[] = {{72, -124, 108},  {-72, -124, 108}, {128, -30, 108},
                                   {-128, -30, 108}, {128, 96, 108},   {-128, 96, 108}};
static float HangingLamps(const NiPoint3& p)
{
    float d = 1e30f;
    for (const NiPoint3& lamp : lampPlaces) {
        const NiPoint3 q = p - lamp;
        d = Union(d, Ellipsoid(q, {5, 5, 6}), RodZ({q.x, q.y, q.z - 7}, 4.4f, 1.2f),
                  RodZ({q.x, q.y, q.z + 6}, 2.4f, 1.1f));
        d = Union(d, RodZ({q.x, q.y, q.z - 20}, 0.95f, 14),
                  Extrude(Length(q.x, q.y) - 9 + 0.7f * (q.z - 5), q.z - 8, 1.1f) * 0.8f);
    }
    return d;
}
// Round the drum's foot, a ring of small ones.
static float Chandelier(const NiPoint3& p)
{
    const NiPoint3 q = Sector(p, 12);
    return Union(Sphere({q.x - 80, q.y, q.z - 139}, 3.4f), RodZ({q.x - 80, q.y, q.z - 144}, 2, 3),
                 RodX({q.x - 84, q.y, q.z - 146}, 1.2f, 5));
}

static float Alarms(const NiPoint3& p)
{
    const NiPoint3 q{std::abs(p.x) - 54, p.y - FRONT - 5, p.z - 134};
    return Ellipsoid(q, {5.2f, 3.8f, 3.6f});
}
// Gauges in a row above the desk of the works.
static float Gauges(const NiPoint3& p)
{
    // Rounding picks the nearest gauge, 21 apart about y = 44, and the clamp stops at two on
    // either side, which makes five. Without it the row would go on.
    const NiPoint3 q{p.x + 217, p.y - 44 - std::clamp(std::round((p.y - 44) / 21), -2.0f, 2.0f) * 21, p.z - 84};
    return RodX(q, 8.6f, 3);
}

// -- Paint ------------------------------------------------------------------------------------------------------------

// Planks or a veneer: u along the grain. `plank` 0 = one piece.
static Paint Wood(const Surface& s, const NiColor& ground, float u, float v, float length, float plank, int seed)
{
    float tone = 1, seam = 0;
    if (plank > 0) {
        const brush::Plate board = brush::Plates(u, v, length, plank, s.texel, seed);
        // Each board gets its own tone, and the shift below moves it to another place in the
        // noise, so the grain does not run on across a seam.
        tone += 0.14f * board.tone, seam = board.seam;
        u += 40 * board.tone, v += 17 * board.tone;
    }
    const float wave = brush::Noise({u * 0.02f, v * 0.12f, static_cast<float>(seed)}) * 9;
    const float grain = brush::Noise({u * 0.07f, v * 1.1f + wave, static_cast<float>(seed)}),
                pores = brush::Noise({u * 0.35f, v * 5, static_cast<float>(seed)});
    tone *= 0.78f + 0.3f * grain + 0.16f * pores;
    Paint paint{ground * (tone * (1 - 0.6f * seam)), 0, 0.4f};
    paint.colour = brush::Mix(paint.colour, ground * 1.9f, s.edge * 0.4f);
    return paint;
}
static Paint Metal(const Surface& s, const NiColor& ground)
{
    const float stain = brush::Clouds(s.place * 0.25f, 3),
                scratch = brush::Noise({s.place.x * 3, s.place.y * 3, s.place.z * 0.4f});
    Paint paint{ground * (0.62f + 0.5f * stain + 0.1f * scratch), 0, 0.8f};
    paint.colour = brush::Mix(paint.colour, {1.0f, 0.86f, 0.56f}, s.edge * 0.45f);
    return paint;
}
// A raised panel between rails: light on the bevels that face up, dark on the others.
static float Panel(float u, float v, float width, float height, float texel)
{
    // u repeats and v does not; both count from the middle of a panel, and the caller has to shift
    // them. The result is a factor for the colour, 1 on the flat.
    const float x = std::abs(u - std::round(u / width) * width), y = v;
    const float in = std::min(width * 0.5f - 4 - x, height * 0.5f - 4 - std::abs(y));
    // A bevel belongs to the edge it is nearest to: below the middle it lightens to as much as
    // 1.4, above it darkens to 0.6, and the upright sides gain 0.1.
    const float bevel = brush::Line(in - 1.2f, 1.2f, texel),
                side = height * 0.5f - 4 - std::abs(y) < width * 0.5f - 4 - x ? (y > 0 ? -1.0f : 1.0f) : 0.25f;
    return 1 + bevel * side * 0.4f - brush::Line(in, 0.3f, texel) * 0.45f;
}

static Paint FloorPaint(const Surface& s)
{
    const NiPoint3& p = s.place;
    if (s.normal.z < 0.5f)
        return Wood(s, WALNUT, p.x + p.y, p.z, 60, 0, 3);
    const float well = WellPlan(p);
    if (p.z > -1 && std::abs(well - 2) < 2)
        return Metal(s, BRASS);
    Paint paint = Wood(s, p.z < -1 ? WALNUT : OAK * 0.62f, p.y, p.x, 90, 7.2f, 1);
    // a wind rose, laid in brass and pale wood before the captain's place
    const NiPoint3 q{p.x, p.y - 40, 0};
    // The rose's centre, (0, 40), is 55 before the captain, and with a radius of 50 it stays clear
    // of the steps, which end at y = -26.
    const float r = Length(q.x, q.y);
    if (r < 50) {
        const NiPoint3 star = Sector(q, 4),
                       half = Sector({Turn(q.x, q.y, 0.78539816f).x, Turn(q.x, q.y, 0.78539816f).y, 0}, 4);
        // Points taper with distance: a large one is 9.2 to either side at the middle and ends at
        // 42, a small one ends at 27. The large are asked first below, so they lie on top.
        const bool large = std::abs(star.y) < (42 - star.x) * 0.22f, small = std::abs(half.y) < (27 - half.x) * 0.3f;
        const bool light = large ? star.y > 0 : half.y > 0;
        const float ring = std::min(std::abs(r - 47), std::abs(r - 43.4f)) - 0.7f;
        if (large || small)
            paint = Wood(s, light ? OAK * 1.25f : WALNUT * 0.7f, r, std::atan2(q.y, q.x) * 20, 50, 0, 7);
        else if (ring < 0)
            paint = Metal(s, BRASS);
        else
            paint.colour = paint.colour * 0.72f;
    }
    return paint;
}

static Paint FrontPaint(const Surface& s)
{
    const NiPoint3& p = s.place;
    for (int i = 0; i < 3; ++i) {
        const NiPoint3 q = PaneAt(p, i);
        const float pane = Pane(q);
        // Bars are tested before the casing, whose wider limits would take them in as well.
        if (pane < 0.6f && q.y < 0)
            return Metal(s, BRASS * 0.75f);
        if (pane < 5 && std::abs(q.y) < 5)
            return Wood(s, MAHOGANY, q.z, q.x, 90, 0, 11 + i);
    }
    if (std::abs(p.x) < 88 && p.z > 37 && p.z < 137)
        return Metal(s, BRASS * (p.y > FRONT + 3.6f ? 1.0f : 0.7f));
    Paint paint = Wood(s, WALNUT, p.z, p.x + p.y, 90, 0, 12);
    if (p.z < 30)
        paint.colour = paint.colour * Panel(p.x, p.z - 16, 42, 30, s.texel);
    return paint;
}

static Paint WallPaint(const Surface& s)
{
    const NiPoint3& p = s.place;
    // The way along the wall, by the way it faces. On the slanting corners x has 0.7141 of the
    // normal and y 0.7, so the choice is the same all over them.
    const float u = std::abs(s.normal.x) > std::abs(s.normal.y) ? p.y : p.x;
    if (std::abs(p.x - 150) < 18.5f && p.y > 172 && p.z < 90) { // the door: enamelled, with a round light
        const float light = Length(p.x - 150, p.z - 66);
        if (light < 8)
            return light < 6.5f ? Paint{{0.95f, 0.75f, 0.42f}, 0, 1} : Metal(s, BRASS);
        Paint paint{BOTTLE * (0.9f + 0.2f * brush::Clouds(p * 0.3f)), 0, 0.6f};
        paint.colour = paint.colour * Panel(p.x - 150, p.z - 28, 36, 48, s.texel);
        return paint;
    }
    // These are the backs of the shelves, at y = 164; the boards' front edges, at 157, are left
    // out by the first limit.
    if (p.y > 158 && p.y < 170.5f && std::abs(p.x + 40) < 83 && std::abs(p.z - 70) < 47 && s.open < 0.95f &&
        s.normal.y < -0.5f) { // books, ledgers and signal flags
        // Shelves count from 0 at the lowest, each 24 above the last; a book is 3.1 wide, counted
        // from x = -200 so that the number stays positive.
        const int shelf = static_cast<int>(std::floor((p.z - 22) / 24)),
                  book = static_cast<int>(std::floor((p.x + 200) / 3.1f));
        const float kind = brush::Chance(book, shelf, 1), top = 11 + 7 * brush::Chance(book / 3, shelf, 2),
                    height = p.z - 24 - static_cast<float>(shelf) * 24;
        if (height > top)
            return {WALNUT * 0.25f, 0, 0.1f};
        const NiColor covers[] = {LEATHER, BOTTLE, {0.12f, 0.14f, 0.24f}, OAK * 0.6f, {0.42f, 0.33f, 0.2f}};
        const float round = (p.x + 200) / 3.1f - static_cast<float>(book) - 0.5f;
        // 4.99 instead of 5 keeps the index at 4 when the chance comes to 1. Brightness falls from
        // 1.15 in the middle of a spine to 0.5 at its edges, which makes it look round.
        Paint paint{covers[static_cast<int>(kind * 4.99f)] * (1.15f - 2.6f * round * round), 0, 0.3f};
        if (std::abs(height - top + 4) < 0.5f)
            paint.colour = BRASS * 0.8f;
        return paint;
    }
    if (p.z > 127 || (p.z > 43 && p.z < 49) || p.z < 12)
        return Wood(s, MAHOGANY, u, p.z, 90, 0, 21);
    if (p.z < 44) {
        Paint paint = Wood(s, WALNUT, p.z, u, 90, 0, 22);
        // Panels 31 wide, shifted by half, fit twice between pilasters that stand 62 apart.
        paint.colour = paint.colour * Panel(u - 15.5f, p.z - 28, 31, 32, s.texel);
        return paint;
    }
    // Pilasters stand nearly 4 out from the plan and the wall itself 0.5, so 2 separates them.
    const bool pilaster = Plan(p) < -2;
    return pilaster ? Wood(s, MAHOGANY, p.z, u, 90, 0, 23) : Wood(s, BOTTLE * 1.5f, p.z, u, 200, 7.75f, 24);
}

static Paint CeilingPaint(const Surface& s)
{
    // Three pieces use this paint, both parts of the ceiling and the ribs, so height and radius
    // decide which is meant.
    const NiPoint3& p = s.place;
    const float r = Length(p.x, p.y), round = std::atan2(p.y, p.x);
    if (p.z > DOME_FOOT && r > DRUM - 4)
        return Metal(s, BRASS * (p.z < DRUM_TOP - 3 ? 0.8f : 1.0f));
    if (p.z > DRUM_TOP)
        return Metal(s, BRASS);
    if (p.z < 139.5f || s.normal.z > -0.5f) // beams, and the ring below the dome
        return Wood(s, MAHOGANY, r, round * 90, 90, 0, 32);
    Paint boards = Wood(s, ENAMEL * 0.9f, r, Sector(p, 12).y, 300, 8, 33); // under several coats of paint
    boards.colour = brush::Mix(boards.colour, ENAMEL * 0.95f, 0.65f);
    return boards;
}

// The speeds stand round the dial, ahead on one side and astern on the other.
static Paint TelegraphPaint(const Surface& s)
{
    const NiPoint3 t = FromTelegraph(s.place);
    // The angle counts from the top in steps of 36 degrees, ten round the dial, negative toward
    // -x. Straight to +x is 2.5.
    const float r = Length(t.x, t.z - 44), angle = std::atan2(t.x, t.z - 44) / 0.62831853f;
    if (s.normal.y < 0.8f || t.y < 3.5f || t.y > 4.6f || r > 8.6f)
        return Metal(s, BRASS);
    const float border = std::min(std::abs(angle - std::round(angle)) * r * 0.63f, std::abs(r - 4));
    const bool stop = std::abs(angle) < 1;
    const NiColor field = r < 4       ? BRASS * 0.8f
                          : stop      ? NiColor{0.62f, 0.13f, 0.08f}
                          : angle < 0 ? ENAMEL
                                      : BOTTLE * 1.7f;
    return {brush::Mix(field, {0.06f, 0.05f, 0.04f}, brush::Line(border, 0.22f, s.texel)), 0, 0.6f};
}

static Paint DeskPaint(const Surface& s)
{
    const NiPoint3& p = s.place;
    // The telegraph is part of the same piece, so it has to be ruled out before a desk is chosen.
    if (const NiPoint3 t = FromTelegraph(p); Length(t.x, t.y) < 16)
        return TelegraphPaint(s);
    const NiPoint3 q = p.x < -180 ? WorksDesk(p) : p.x < 0 ? GunsDesk(p) : GlassDesk(p);
    const float slope = (q.y - 5) * 0.545f + (q.z - 43.5f) * 0.8384f;
    if (slope > 0.25f && q.z > 36 && q.z < 51 && q.y > -5)
        return Metal(s, BRASS);
    // The pigeon-holes are only painted on the upright face: cells of 7.5, dark or, by chance,
    // pale up to 56.
    if (q.z > 52 && q.z < 59 && q.y > -5.6f && std::abs(q.x) < 30) { // pigeon-holes
        const float hole = q.x / 7.5f - std::floor(q.x / 7.5f) - 0.5f;
        if (std::abs(hole) < 0.42f)
            return {brush::Chance(static_cast<int>(std::floor(q.x / 7.5f)), 4) < 0.5f && q.z < 56 ? OAK * 1.3f
                                                                                                  : WALNUT * 0.2f,
                    0, 0.1f};
    }
    if (q.z > 60)
        return Metal(s, BRASS);
    Paint paint = Wood(s, MAHOGANY, std::abs(s.normal.z) > 0.5f ? q.x : q.z, q.x + q.y, 90, 0, 41);
    if (q.z < 33 && std::abs(q.x) > 20)
        paint.colour = paint.colour * Panel(std::abs(q.x) - 26, q.z - 18, 12, 26, s.texel);
    return paint;
}

static Paint HelmPaint(const Surface& s)
{
    const NiPoint3& p = s.place;
    const NiPoint3 q{p.x, p.y + 104, p.z - 12};
    const float r = Length(q.x, q.z);
    if (std::abs(q.y) < 2.6f && r < 27)
        return r < 5 || std::abs(r - 17) < 0.5f ? Metal(s, BRASS)
                                                : Wood(s, MAHOGANY * 1.15f, r, std::atan2(q.x, q.z) * 17, 50, 0, 51);
    // Beyond 7.6 from the binnacle's axis are the two balls, red toward -x and green toward +x;
    // the limit of 22 leaves out the cap, which is wide too.
    if (p.y < -117 && std::abs(p.x) < 20)
        return Length(p.x, p.y + 126) > 7.6f && p.z < 22
                   ? (p.x < 0 ? Metal(s, {0.45f, 0.09f, 0.06f}) : Metal(s, {0.08f, 0.34f, 0.17f}))
                   : Metal(s, BRASS);
    return p.z > 27 || std::abs(p.x) < 20 ? Wood(s, MAHOGANY, p.y, p.x, 90, 0, 52) : Metal(s, BRASS);
}

static Paint TablePaint(const Surface& s)
{
    const NiPoint3 q{s.place.x - 104, s.place.y + 18, s.place.z};
    if (q.z > 36 && std::abs(Box2(q.x, q.y, 21, 32)) < 1.3f)
        return Metal(s, BRASS);
    if (q.z > 7.3f && q.z < 14 && std::abs(q.x) < 21 && std::abs(q.y) < 31)
        return {OAK * (1.35f + 0.3f * brush::Clouds(s.place * 0.4f)), 0, 0.1f};
    return Wood(s, q.z > 33 ? MAHOGANY : WALNUT * 1.2f, q.z > 24 ? q.y : q.z, q.x, 90, 0, 61);
}

static Paint PropPaint(const Surface& s)
{
    const NiPoint3& p = s.place;
    if (p.x > 180)
        return p.z > 14 ? Paint{LEATHER * (0.8f + 0.5f * brush::Clouds(p * 0.3f)), 0, 0.4f}
                        : Wood(s, WALNUT, p.y, p.x, 60, 0, 71);
    if (p.y < -150)
        return Metal(s, BRASS);
    return p.z > 19 ? Paint{LEATHER * (0.8f + 0.5f * brush::Clouds(p * 0.3f)), 0, 0.4f} : Metal(s, BRASS * 0.8f);
}

// While a lamp shines, its glass is twice as bright as it is painted.
static Paint LampPaint(const Surface& s)
{
    // Measured from the height in lampPlaces, 108, so a lamp hung at another height would get its
    // glass in the wrong place.
    const float up = s.place.z - 108;
    return std::abs(up) < 5.2f ? Paint{{0.62f, 0.53f - 0.006f * std::abs(up), 0.36f}, 1, 0.5f} : Metal(s, BRASS);
}
static Paint ChandelierPaint(const Surface& s)
{
    const bool bulb = s.place.z < 141.8f && std::abs(Length(s.place.x, s.place.y) - 80) < 4;
    return bulb ? Paint{{0.55f, 0.45f, 0.29f}, 1, 0.5f} : Metal(s, BRASS * 0.7f);
}
static Paint AlarmPaint(const Surface&) { return {{0.85f, 0.07f, 0.04f}, 1, 0.5f}; }

static Paint GaugePaint(const Surface& s)
{
    const NiPoint3& p = s.place;
    // The same rounding as in Gauges, so the dial's middle is the gauge's; the number also gives
    // each hand its own place by chance.
    const int dial = static_cast<int>(std::clamp(std::round((p.y - 44) / 21), -2.0f, 2.0f));
    const float u = p.y - 44 - static_cast<float>(dial) * 21, v = p.z - 84, r = Length(u, v);
    if (r > 7 || s.normal.x < 0.5f)
        return Metal(s, BRASS);
    const float angle = std::atan2(u, v), hand = 1.9f * (brush::Chance(dial, 8) - 0.4f);
    const float tick = angle / 0.3f,
                mark = std::abs(angle) < 2.3f && r > 5.2f && std::abs(tick - std::round(tick)) < 0.12f;
    // Instead of the needle, the point is turned, so that the needle can be tested as an upright
    // strip.
    const NiPoint2 needle = Turn(u, v, hand);
    if (mark || (std::abs(needle.x) < 0.35f && needle.y > -1 && needle.y < 5.4f) || r < 0.9f)
        return {{0.05f, 0.04f, 0.04f}, 0, 0.5f};
    return {angle > 1.5f && angle < 2.3f && r > 5 ? NiColor{0.75f, 0.16f, 0.08f} : NiColor{0.95f, 0.85f, 0.60f}, 0.5f,
            0.8f};
}

// -- Displays: lines of amber and sea-green light in dark glass -------------------------------------------------------

constexpr NiColor INK{0.012f, 0.030f, 0.034f}, AMBER{0.95f, 0.62f, 0.18f}, SEA{0.24f, 0.74f, 0.56f},
    RUST{0.85f, 0.27f, 0.12f};

// x and y run from 0 to 1 across the display. Each stroke is mixed over what is there already, so
// later ones cover earlier ones, and the border comes last.
static Paint DisplayPaint(int picture, float x, float y, float texel)
{
    NiColor c = INK * (0.8f + 0.6f * y);
    const auto line = [&](float distance, float half, const NiColor& colour, float strength = 1) {
        c = brush::Mix(c, colour, strength * brush::Line(distance, half, texel));
    };
    const auto rectangle = [&](float left, float right, float low, float high) {
        return Box2(x - (left + right) * 0.5f, y - (low + high) * 0.5f, (right - left) * 0.5f, (high - low) * 0.5f);
    };
    const float u = x - 0.5f, v = y - 0.5f, r = Length(u, v), round = std::atan2(v, u);
    // Displays hands out the numbers: 0 and 1 to the desk at x = -118, 2 and 3 to the one at 118,
    // 4 and 5 to the works, where 5 takes the default, and 7 to the chart table.
    switch (picture) {
    case 0: // bearings round the ship
    case 6:
        for (const float ring : {0.14f, 0.28f, 0.42f})
            line(r - ring, 0.003f, AMBER, 0.5f);
        if (r < 0.42f) {
            line(u, 0.002f, AMBER, 0.35f), line(v, 0.002f, AMBER, 0.35f);
            // The fraction of a turn, from 0 to 1; cubed, it leaves a short bright front and a
            // long fading tail: at half a turn only an eighth is left.
            const float sweep = round / 6.2831853f - 0.13f - std::floor(round / 6.2831853f - 0.13f);
            c = c + SEA * (0.35f * sweep * sweep * sweep);
        } else if (r < 0.46f) {
            const float tick = round / 0.2617994f;
            line((tick - std::round(tick)) * 0.11f, 0.004f, AMBER);
        }
        // A mark's place depends on its number and the picture alone, not on x or y, or the marks
        // would not hold together.
        for (int i = 0; i < 5; ++i)
            line(Length(u - 0.7f * (brush::Chance(i, picture, 1) - 0.5f),
                        v - 0.7f * (brush::Chance(i, picture, 2) - 0.5f)),
                 0.012f, i == 0 ? RUST : SEA);
        break;
    case 1: // tubes and their load
    case 4: // batteries
        for (int i = 0; i < 6; ++i) {
            const float left = 0.09f + 0.14f * static_cast<float>(i),
                        full = 0.15f + 0.6f * brush::Chance(i, picture, 3);
            line(rectangle(left, left + 0.09f, 0.15f, 0.85f), 0.004f, AMBER, 0.6f);
            // The remainder leaves a dark gap of 0.012 in every 0.05, so the filling reads as
            // stacked bars; below 0.3 it turns red.
            if (rectangle(left + 0.015f, left + 0.075f, 0.17f, 0.17f + full) < 0 && std::fmod(y, 0.05f) > 0.012f)
                c = full < 0.3f ? RUST : picture == 1 ? AMBER : SEA;
        }
        line(y - 0.08f, 0.003f, AMBER), line(y - 0.92f, 0.003f, AMBER);
        break;
    case 2: { // a spectrum
        const float wave = 0.3f + 0.34f * brush::Noise({x * 17, 1, 1}) * brush::Noise({x * 5, 2, 2}) +
                           0.35f * std::exp(-std::abs(x - 0.62f) * 30);
        if (y < wave && y > 0.12f)
            c = brush::Mix(c, SEA, 0.25f);
        // Where the curve is steep, its height difference overstates the distance; 0.4 keeps the
        // line from thinning out.
        line((y - wave) * 0.4f, 0.004f, SEA);
        for (int i = 1; i < 8; ++i)
            line(x - 0.125f * static_cast<float>(i), 0.0015f, AMBER, 0.4f);
        line(y - 0.12f, 0.003f, AMBER);
        break;
    }
    case 3: // stars and lanes
    case 7: // the chart on the table
        for (int i = 0; i < 9; ++i) {
            const auto star = [&](int n) {
                return NiPoint2{0.1f + 0.8f * brush::Chance(n, 5), 0.1f + 0.8f * brush::Chance(n, 6)};
            };
            // star(i + 1) is star(i) of the next round, so the lanes join into one chain.
            const NiPoint2 a = star(i), b = star(i + 1);
            line(Limb({x, y, 0}, {a.x, a.y, 0}, {b.x, b.y, 0}, 0), 0.002f, SEA, 0.6f);
            line(Length(x - a.x, y - a.y), 0.012f, AMBER), line(Length(x - a.x, y - a.y) - 0.03f, 0.002f, AMBER, 0.6f);
        }
        line(std::fmod(x, 0.125f) - 0.06f, 0.0015f, AMBER, 0.25f),
            line(std::fmod(y, 0.125f) - 0.06f, 0.0015f, AMBER, 0.25f);
        if (picture == 7)
            for (int i = 1; i < 6; ++i) { // soundings: the Dimfold's depths
                // Lines are drawn where the noise, times 10, passes 3.6, 4.6 and so on to 7.6, as
                // contours on a chart.
                const float depth = brush::Clouds({x * 3.2f, y * 3.2f, 4}, 3) * 10;
                line((depth - 2.6f - static_cast<float>(i)) * 0.03f, 0.0016f, SEA, 0.45f);
            }
        break;
    default: { // the ship from above, by its works
        const float half = y > 0.86f ? 0.05f : y < 0.2f ? 0.11f : 0.11f - 0.07f * (y - 0.2f) / 0.66f;
        line((std::abs(u) - half) * (y > 0.1f && y < 0.93f), 0.004f, AMBER);
        line(rectangle(0.26f, 0.34f, 0.1f, 0.42f), 0.004f, AMBER),
            line(rectangle(0.66f, 0.74f, 0.1f, 0.42f), 0.004f, AMBER);
        for (const NiPoint2 at :
             {NiPoint2{0.30f, 0.16f}, NiPoint2{0.70f, 0.16f}, NiPoint2{0.5f, 0.16f}, NiPoint2{0.5f, 0.5f}})
            line(Length(x - at.x, y - at.y), 0.022f, SEA);
        break;
    }
    }
    line(rectangle(0.02f, 0.98f, 0.02f, 0.98f), 0.005f, AMBER, 0.8f);
    return {c, 1, 0};
}

// Two displays lie in each desk's slope. `at` is the desk's middle on the floor, `right` the way to the right of who
// works there.
static void AddDesk(std::vector<Display>& displays, const NiPoint3& at, const NiPoint3& right, int first)
{
    // With right along -x, back comes out along -y, away from who works there; for the works,
    // right is +y and back is -x. up climbs Desk's slope and out stands off it, with the same
    // 0.8384 and 0.545.
    const NiPoint3 back = NiPoint3::UNIT_Z.Cross(right), up = back * 0.8384f + NiPoint3(0, 0, 0.545f),
                   out = back * -0.545f + NiPoint3(0, 0, 0.8384f);
    // Desk's slope has its middle 5 toward the worker and 43.5 up; the last 0.55 lifts the display
    // clear of the wood.
    const NiPoint3 middle = at + back * -5 + NiPoint3(0, 0, 43.5f) + out * 0.55f;
    for (const int side : {-1, 1})
        displays.push_back({middle + right * (15.0f * static_cast<float>(side) - 12) - up * 8, right * 24, up * 16,
                            first + (side > 0)});
}
static std::vector<Display> Displays()
{
    std::vector<Display> displays;
    // These places repeat the offsets in GunsDesk, GlassDesk and WorksDesk; moving a desk means
    // changing both.
    AddDesk(displays, {-118, -136, 0}, {-1, 0, 0}, 0);
    AddDesk(displays, {118, -136, 0}, {-1, 0, 0}, 2);
    AddDesk(displays, {-200, 44, 0}, {0, 1, 0}, 4);
    // Starts at one corner and spans 64 by 42, which centres it on the table at (104, -18), 0.3
    // above the top.
    displays.push_back({{125, -50, 37.3f}, {0, 64, 0}, {-42, 0, 0}, 7});
    return displays;
}

static std::vector<GlassPane> SidePanes(float side)
{
    std::vector<GlassPane> panes;
    const auto add = [&panes](const NiPoint3& middle, const NiPoint3& right) {
        const NiPoint3 up{0, 0, 46};
        panes.push_back({{middle - right - up, middle + right - up, middle + right + up, middle - right + up}});
    };
    // The same middles and half sizes as in PaneAt and Pane, but 5 behind the wall line, at the
    // back of the bars.
    for (const float x : {106.0f, 142.0f})
        add({side * x, FRONT - 5, 80}, {-14, 0, 0});
    // An even 45 degrees is near enough to SLANT here: over a half width of 14 the two differ by
    // about 0.14.
    constexpr float slant = 0.70710678f;
    add({side * (196 + 5 * slant), -166 - 5 * slant, 80}, {-14 * slant, side * -14 * slant, 0});
    return panes;
}
static std::vector<GlassPane> DomePanes()
{
    constexpr NiPoint2 rings[] = {
        {DRUM + 2, DOME_FOOT}, {DRUM + 2, DRUM_TOP}, {74, 199}, {48, 217}, {6, 226}}; // radius, height
    const auto corner = [](int rib, const NiPoint2& ring) {
        const NiPoint2 q = Turn(ring.x, 0, 6.2831853f * static_cast<float>(rib) / RIBS);
        return NiPoint3(q.x, q.y, ring.y);
    };
    std::vector<GlassPane> panes;
    // For the last rib, i + 1 makes a full turn and comes back to the first, which closes the
    // dome.
    for (int i = 0; i < RIBS; ++i)
        for (std::size_t n = 0; n + 1 < std::size(rings); ++n)
            panes.push_back(
                {{corner(i + 1, rings[n]), corner(i, rings[n]), corner(i, rings[n + 1]), corner(i + 1, rings[n + 1])}});
    return panes;
}

static std::vector<Lamp> AllLamps()
{
    std::vector<Lamp> lamps;
    for (const NiPoint3& place : lampPlaces)
        lamps.push_back({place, NiColor{1.0f, 0.72f, 0.40f} * 2.0f, 66});
    // The two bits of i choose the signs, one light per quarter. At 56 by 56 they are 79 from the
    // middle, close to the small lamps' 80.
    for (int i = 0; i < 4; ++i) // the ring below the dome, as four
        lamps.push_back(
            {{i & 1 ? 56.0f : -56.0f, i & 2 ? 56.0f : -56.0f, 136}, NiColor{1.0f, 0.78f, 0.48f} * 0.65f, 80});
    lamps.push_back({{0, 0, 190}, NiColor{0.30f, 0.42f, 0.66f} * 0.8f, 120});  // the sky through the dome
    lamps.push_back({{0, -165, 87}, NiColor{0.36f, 0.52f, 0.74f} * 0.9f, 70}); // the view screen
    lamps.push_back({{0, -120, 22}, NiColor{1.0f, 0.70f, 0.36f} * 0.9f, 26});  // the binnacle's own
    return lamps;
}

static HullSource Piece(const BoundingBox& bounds, float cell, float (*shape)(const NiPoint3&),
                        Paint (*paint)(const Surface&), int triangles, int texture)
{
    // part is null because a piece is painted by position alone; its single level takes triangle
    // count and texture size from the arguments.
    return {.bounds = bounds,
            .cell = cell,
            .shade = 10,
            .shape = shape,
            .part = nullptr,
            .paint = paint,
            .levels = {{triangles, texture}}};
}

static RoomSource Wheelhouse()
{
    // The bounds are written by hand around what the shape functions reach, so a part that grows
    // needs them widened. The floor, for instance, goes to x = 225 and its bounds to 229.
    return {
        .bounds = {{-236, -206, -36}, {236, 186, 244}},
        .inside = Inside,
        .pieces =
            {
                {"Floor", Fitting::WALLS,
                 Piece({{-229, -199, -34}, {229, 179, 3}}, 1.8f, Floor, FloorPaint, 900, 2048)},
                {"Front", Fitting::WALLS,
                 Piece({{-236, -206, -8}, {236, -134, 147}}, 0.75f, Front, FrontPaint, 10000, 2048)},
                {"Walls", Fitting::WALLS,
                 Piece({{-236, -144, -8}, {236, 186, 147}}, 1.5f, Walls, WallPaint, 3500, 2048)},
                {"Ceiling", Fitting::WALLS,
                 Piece({{-232, -202, 128}, {232, 182, 152}}, 1.8f, LowCeiling, CeilingPaint, 2200, 2048)},
                {"Dome", Fitting::WALLS,
                 Piece({{-96, -96, 139}, {96, 96, 174}}, 1.1f, HighCeiling, CeilingPaint, 2400, 1024)},
                {"Ribs", Fitting::RIBS, Piece({{-95, -95, 164}, {95, 95, 232}}, 1.2f, Ribs, CeilingPaint, 1600, 512)},
                {"Desks", Fitting::WALLS,
                 Piece({{-218, -154, -2}, {154, 80, 65}}, 0.62f, Desks, DeskPaint, 4500, 1024)},
                {"Helm", Fitting::WALLS, Piece({{-62, -148, -23}, {62, -50, 40}}, 0.8f, Helm, HelmPaint, 5000, 1024)},
                {"Chart Table", Fitting::WALLS,
                 Piece({{74, -60, -2}, {134, 24, 40}}, 0.8f, ChartTable, TablePaint, 2000, 1024)},
                {"Props", Fitting::PROPS, Piece({{-176, -180, -2}, {220, 94, 144}}, 0.9f, Props, PropPaint, 3000, 512)},
                {"Lamps", Fitting::INSTRUMENTS,
                 Piece({{-140, -136, 98}, {140, 108, 146}}, 0.85f, HangingLamps, LampPaint, 1600, 256)},
                {"Chandelier", Fitting::CHANDELIER,
                 Piece({{-94, -94, 133}, {94, 94, 150}}, 0.85f, Chandelier, ChandelierPaint, 1400, 256)},
                {"Gauges", Fitting::INSTRUMENTS,
                 Piece({{-222, -10, 72}, {-211, 98, 96}}, 0.8f, Gauges, GaugePaint, 500, 256)},
                {"Alarms", Fitting::ALARMS,
                 Piece({{-64, -196, 127}, {64, -178, 141}}, 0.7f, Alarms, AlarmPaint, 400, 256)},
            },
        .lamps = AllLamps(),
        .displays = Displays(),
        .display = DisplayPaint,
        .windows = {SidePanes(-1), SidePanes(1), DomePanes()},
    };
}

} // namespace wheelhouse_source

// Filled at run time, since it holds vectors, so the initialiser of a global in another file must
// not count on it being ready.
const RoomSource wheelhouse = wheelhouse_source::Wheelhouse();
// It hangs behind its frame, which hides the corners.
const ScreenSource viewscreen{{77, -193, 43}, {-154, 0, 0}, {0, 0, 88}};
