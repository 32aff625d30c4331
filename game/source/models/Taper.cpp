/*
 * Joins body, canopy and skids into one distance function and paints them by the nearest part. The
 * body's profile serves twice: it shapes the hull, and the paint measures against it to tell
 * raised fittings from the hull's own surface.
 */
#include "tools/models/Brush.h"

// The Trimmers' boat, 36 long: a slim candle with a lit canopy for a flame, on two skids that hold the engines.
namespace taper_source {

using namespace shape;

constexpr NiPoint2 bodyRadius[] = {{-16, 3.4f}, {-13, 4.6f}, {4, 4.2f}, {10, 3.2f}};
constexpr NiPoint3 CANOPY{0, 10.5f, 0.4f};

static float Body(const NiPoint3& p)
{
    float d = Extrude((Length(p.x, p.z) - Profile(p.y, bodyRadius)) * 0.9f, p.y + 3, 13);
    // Each hoop asks the profile for the hull's radius there and stands 0.45 proud of it.
    for (const float y : {-11.0f, 4.0f})
        d = Union(d, RodY({p.x, p.y - y, p.z}, Profile(y, bodyRadius) + 0.45f, 0.6f));
    return Union(d, Box({p.x, p.y + 10, p.z - 5}, {0.35f, 3.4f, 2.2f}, 0.2f));
}

static float Canopy(const NiPoint3& p) { return Ellipsoid(p - CANOPY, {2.9f, 7.2f, 2.9f}); }

static float Skids(const NiPoint3& p)
{
    const NiPoint3 q = MirrorX(p);
    float d = RodY({q.x - 7, q.y + 9, q.z + 2.4f}, 1.7f, 7);
    for (const float y : {-12.0f, -5.0f})
        d = Union(d, Limb(q, {3, y, -1}, {7, y, -2.4f}, 0.8f, 0.7f));
    return d;
}

static float Shape(const NiPoint3& p) { return Union(Body(p), Canopy(p), Skids(p)); }

// Keep this order the same as in PartAt, whose index is compared with these.
enum Part { BODY, GLASS, SKIDS };
static int PartAt(const NiPoint3& p) { return Nearest({Body(p), Canopy(p), Skids(p)}); }

constexpr NiColor WAX{0.72f, 0.69f, 0.60f}, BRASS{0.52f, 0.39f, 0.17f}, IRON{0.24f, 0.25f, 0.27f},
    FLAME{1.0f, 0.78f, 0.42f};

static Paint Skin(const Surface& s)
{
    const NiPoint3& p = s.place;
    if (s.part == GLASS) {
        // The frame takes the glow away as it darkens the glass: one strip at x = 0, one across at
        // y = 13.
        const float frame = std::max(brush::Line(p.x, 0.25f, s.texel), brush::Line(p.y - 13, 0.25f, s.texel));
        return {brush::Mix(FLAME, IRON, frame), 0.8f * (1 - frame), 0.9f};
    }
    // The skids end at y = -16, so this lights their aft faces.
    if (s.part == SKIDS && p.y < -15.6f)
        return {FLAME, 1, 0};
    const bool isFitting = Length(p.x, p.z) > Profile(p.y, bodyRadius) + 0.2f;
    const NiColor tone = s.part == SKIDS ? IRON : isFitting ? BRASS : WAX;
    return brush::Steel(s, tone, p.y, std::atan2(p.x, p.z) * 4, {5, 3, 3});
}

} // namespace taper_source

const HullSource taper{
    .bounds = {{-11, -19, -7}, {11, 20, 9}},
    .cell = 0.2f,
    .shade = 2,
    .shape = taper_source::Shape,
    .part = taper_source::PartAt,
    .paint = taper_source::Skin,
    .levels = {{2400, 512}, {700, 128}, {200, 64}},
};
