/*
 * Describes the model as a distance function, negative inside, and a paint function, which the
 * source record at the end hands over with bounds and levels.
 */
#include "tools/models/Brush.h"

// A probe, 14 long: a spyglass with fins that is shot out of a tube.
namespace probe_source {

using namespace shape;

constexpr NiPoint2 tube[] = {{-7, 1.1f}, {-4, 1.5f}, {0, 1.5f}, {0.4f, 1.9f}, {5, 1.9f}, {5.4f, 2.3f}, {7, 2.3f}};

static float Shape(const NiPoint3& p)
{
    const float r = Length(p.x, p.z);
    float d = Extrude((r - Profile(p.y, tube)) * 0.8f, p.y, 7);
    // The bore is centred on the nose at y = 7, so its floor lies 0.8 back, at 6.2.
    d = Cut(d, RodY({p.x, p.y - 7, p.z}, 1.8f, 0.8f));
    const NiPoint3 fin = Sector({p.x, p.z, p.y}, 3);
    return Union(d, Box({fin.x - 2.2f, fin.y, fin.z + 5}, {1.8f, 0.35f, 1.6f}, 0.1f));
}

static Paint Skin(const Surface& s)
{
    const NiPoint3& p = s.place;
    const float r = Length(p.x, p.z);
    // The bore's floor at 6.2 passes this test; its brass rim beyond 1.8 does not.
    if (p.y > 5.5f && r < 1.8f)
        return {{0.35f, 0.80f, 0.62f}, 1, 0.9f}; // the glass
    const NiColor brass{0.72f, 0.53f, 0.25f}, red{0.5f, 0.12f, 0.08f};
    return brush::Steel(s, p.y < -3 ? red : brass, p.y, std::atan2(p.x, p.z) * 2, {3, 1.5f, 2});
}

} // namespace probe_source

const HullSource probe{
    .bounds = {{-5, -8, -5}, {5, 8, 5}},
    .cell = 0.16f,
    .shade = 1,
    .shape = probe_source::Shape,
    .part = nullptr,
    .paint = probe_source::Skin,
    .levels = {{900, 256}, {300, 128}, {100, 64}},
};
