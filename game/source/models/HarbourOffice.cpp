/*
 * Builds a shallow backdrop out of three distance fields, wall, shelf and lamp, and paints it as
 * if the lamp lit it. PartAt numbers them 0, 1 and 2 in the order of its list, and Skin relies on
 * those numbers. The harbour isn't modelled: it is a picture painted on the back of the window's
 * recess.
 */
#include "tools/models/Brush.h"

// What is seen behind the harbour master when she calls: a wall with a shelf, a lamp, and a window on the harbour at
// night. A unit is 2.5 cm. She stands at the origin and looks toward +Y, where the camera is.
namespace harbour_office_source {

using namespace shape;

constexpr float WALL = -46; // its surface
constexpr NiPoint3 LAMP{-14, -36, 79};
constexpr float BOOK = 3.4f; // how thick the ledgers are

// Puts the origin in the middle of the window, on the wall's surface, with y growing into the
// room. Wall and Skin both use it, so carving and paint move together.
static NiPoint3 FromWindow(const NiPoint3& p) { return {p.x - 27, p.y - WALL, p.z - 68}; }
static float Glass(const NiPoint3& q) { return Box2(q.x, q.z, 21, 20); }

static float Wall(const NiPoint3& p)
{
    float d = Box({p.x, p.y - WALL + 6, p.z - 66}, {74, 6, 44});
    const NiPoint3 q = FromWindow(p);
    // Taking the absolute value turns the pane's outline into a ring, here from 0 to 4 outside the
    // opening.
    d = Union(d, Extrude(std::abs(Glass(q) - 2) - 2, q.y, 1.6f), Box({q.x, q.y - 1, q.z + 25}, {27, 5, 1.4f}, 0.5f));
    // The wall is 12 thick and the cut goes 4 deep, which leaves a back for the view. The bars
    // must be added after it, or it would take them away.
    d = Cut(d, Extrude(Glass(q), q.y, 4));
    // Bars at 7 and 6.7 either side of the middle split the opening into three by three panes.
    // They reach from 0.5 to 4.5 behind the surface, so they are rooted in the recess's back.
    const float bars = std::min(std::abs(std::abs(q.x) - 7), std::abs(std::abs(q.z) - 6.7f)) - 0.8f;
    return Union(d, std::max({bars, Glass(q) - 1, std::abs(q.y + 2.5f) - 2}));
}

// Two boards with ledgers.
static float Shelf(const NiPoint3& p)
{
    // Folding the height about 70 makes two boards from one, centred at 59 and 81. Their tops, 60
    // and 82, are where the ledgers stand.
    float d = Box({p.x + 41, p.y - WALL - 4, std::abs(p.z - 70) - 11}, {22, 5, 1}, 0.3f);
    const float up = p.z - (p.z > 70 ? 82 : 60);
    const int nearest = static_cast<int>(std::floor((p.x + 63) / BOOK));
    // Only the nearest ledger and its neighbours are measured. Places 1 to 11 are filled: the
    // first is centred at 1.5 * 3.4 - 63 = -57.9, the last at -23.9, both well within the board's
    // -63 to -19.
    for (int book = std::max(nearest - 1, 1); book <= std::min(nearest + 1, 11); ++book) {
        const float top = 6 + 5 * brush::Chance(book, p.z > 70), middle = (static_cast<float>(book) + 0.5f) * BOOK - 63;
        d = Union(d, Box({p.x - middle, p.y - WALL - 3, up - top / 2}, {BOOK / 2 - 0.1f, 3.2f, top / 2}, 0.4f));
    }
    return d;
}

static float Lamp(const NiPoint3& p)
{
    const NiPoint3 q = p - LAMP;
    // a chimney that bulges round the flame, its burner and tank, and a shade above it
    constexpr NiPoint2 chimney[] = {{-4.5f, 2.1f}, {-1.5f, 3.3f}, {2, 2.2f}, {6, 1.6f}};
    const float r = Length(q.x, q.y);
    float d = Union(Extrude((r - Profile(q.z, chimney)) * 0.9f, q.z - 0.8f, 5.3f),
                    RodZ({q.x, q.y, q.z + 5.2f}, 2.8f, 0.9f), Ellipsoid({q.x, q.y, q.z + 8}, {4.6f, 4.6f, 2.6f}));
    d = Union(d, Extrude(r - 7.5f + 1.1f * (q.z - 5.5f), q.z - 7.5f, 2.2f) * 0.65f);
    // it hangs from a bracket by a bow
    const NiPoint3 bow = MirrorX(q);
    // The bow passes through the shade and ends 13.5 above LAMP, at 92.5, inside the bracket's rod
    // at 93, which keeps the lamp in one piece with the wall.
    d = Union(d, Limb(bow, {4.2f, 0, -8}, {5.6f, 0, 6}, 0.75f), Limb(bow, {5.6f, 0, 6}, {0, 0, 13.5f}, 0.75f));
    return Union(d, Limb(p, {LAMP.x, WALL - 1, 93}, {LAMP.x, LAMP.y, 93}, 0.9f));
}

static float Shape(const NiPoint3& p) { return Union(Wall(p), Shelf(p), Lamp(p)); }
static int PartAt(const NiPoint3& p) { return Nearest({Wall(p), Shelf(p), Lamp(p)}); }

constexpr NiColor OAK{0.40f, 0.26f, 0.15f}, SEA_GREEN{0.15f, 0.26f, 0.24f}, BRASS{0.72f, 0.53f, 0.25f},
    LAMPLIGHT{1.0f, 0.80f, 0.50f};

static Paint Boards(const Surface& s, const NiColor& ground, float u, float v, float width)
{
    const brush::Plate board = brush::Plates(u, v, 120, width, s.texel, 3);
    // The noise changes slowly along u and fast along v, so the grain runs along u. The board's
    // tone shifts it, so that neighbours don't share one pattern.
    const float grain = brush::Noise({u * 0.08f, v * 1.1f + 30 * board.tone, 1});
    return {ground * ((0.8f + 0.3f * grain + 0.12f * board.tone) * (1 - 0.6f * board.seam)), 0, 0.3f};
}

// The lamps of the quays, and their long reflections in what drifts between them.
static Paint Harbour(const NiPoint3& q)
{
    NiColor night = NiColor{0.02f, 0.045f, 0.09f} * (0.7f + brush::Clouds({q.x * 0.05f, q.z * 0.09f, 2}));
    for (int i = 0; i < 14; ++i) {
        // Below a lamp the height counts only 0.22, which draws its glow out about 4.5 times as
        // far downward: that is the reflection.
        const float x = -20 + 40 * brush::Chance(i, 1), z = -7 + 9 * brush::Chance(i, 2),
                    near = Length(q.x - x, (q.z - z) * (q.z < z ? 0.22f : 1.0f));
        night = night + LAMPLIGHT * (0.9f * std::exp(-near * 2.1f) + 0.05f * std::exp(-near * 0.5f));
    }
    return {night, 1, 0.6f};
}

static Paint Skin(const Surface& s)
{
    const NiPoint3& p = s.place;
    Paint paint;
    if (s.part == 2) {
        const NiPoint3 q = p - LAMP;
        if (std::abs(q.z - 1) < 5.2f && Length(q.x, q.y) < 3.5f) { // the glass, and the flame in it
            // Height counts 0.42 above the middle and 0.9 below, so the flame reaches 5.5 up but
            // only 2.6 down before the measure gets to 1.
            const float flame = Length(q.x, q.z * (q.z > 0 ? 0.42f : 0.9f)) / 2.3f;
            return {brush::Mix({1.0f, 0.97f, 0.80f}, {0.90f, 0.52f, 0.20f}, Step(0.25f, 1.25f, flame)), 1, 0};
        }
        paint = {BRASS * (0.7f + 0.4f * brush::Clouds(p * 0.3f)), 0, 0.8f};
        brush::Shine(paint, LAMPLIGHT, 0.5f * std::exp(-q.Length() / 9));
        return paint;
    } else if (s.part == 1) {
        constexpr NiColor covers[] = {{0.30f, 0.10f, 0.07f}, {0.14f, 0.25f, 0.21f}, {0.12f, 0.14f, 0.24f}, OAK};
        // The same division as in Shelf, so each colour change falls between two ledgers. spine
        // runs from -0.5 to 0.5, and the shade from 1.2 in the middle to 0.45 at the edges makes
        // the back look round.
        const float book = (p.x + 63) / BOOK, spine = book - std::floor(book) - 0.5f;
        const int number = static_cast<int>(std::floor(book));
        const bool board = std::abs(std::abs(p.z - 70) - 11) < 1.2f;
        paint = board ? Boards(s, OAK, p.x, p.y, 9)
                      : Paint{covers[static_cast<int>(brush::Chance(number, p.z > 70, 5) * 3.99f)] *
                                  (1.2f - 3 * spine * spine),
                              0, 0.2f};
    } else {
        const NiPoint3 q = FromWindow(p);
        // Only the back of the recess, 4 behind the surface, passes this test; the bars' fronts at
        // 0.5 go on to be painted as oak.
        if (Glass(q) < -0.3f && q.y < -3.2f)
            return Harbour(q);
        if (Glass(q) < 5 || (std::abs(q.z + 25) < 2 && q.y > 0.2f && Glass(q) < 9))
            paint = Boards(s, OAK * 1.2f, q.z, q.x, 30);
        else
            paint = Boards(s, SEA_GREEN, p.z, p.x, 9);
    }
    // Comes last so that it falls on wall, frame and shelf alike; the lamp and the view have
    // returned before it.
    brush::Shine(paint, LAMPLIGHT * 1.25f, 0.9f * brush::Spill(s, LAMP, 30));
    return paint;
}

} // namespace harbour_office_source

// The bounds leave 2 round the wall, 76 against its half width of 74; anything made larger needs
// them widened.
const HullSource harbourOffice{
    .bounds = {{-76, -60, 20}, {76, -25, 112}},
    .cell = 0.7f,
    .shade = 8,
    .shape = harbour_office_source::Shape,
    .part = harbour_office_source::PartAt,
    .paint = harbour_office_source::Skin,
    .levels = {{5000, 2048}},
};
