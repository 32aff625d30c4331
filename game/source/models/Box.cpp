/*
 * Shapes a cube as a distance function and paints it as steel, with the pattern laid along each
 * face.
 */
#include "tools/models/Brush.h"

// A crate, 2 wide: the least that is a model.
namespace box_source {

static float Shape(const NiPoint3& p) { return shape::Box(p, {1, 1, 1}); }

static Paint Skin(const Surface& s)
{
    const NiPoint3& p = s.place;
    const bool side = std::abs(s.normal.z) < 0.5f;
    // On each upright wall x or y stays constant, so their sum runs along all four walls.
    return brush::Steel(s, {0.45f, 0.33f, 0.18f}, side ? p.x + p.y : p.x, side ? p.z : p.y, {1.4f, 0.4f, 1});
}

} // namespace box_source

const HullSource box{
    .bounds = {{-1.13f, -1.13f, -1.13f}, {1.17f, 1.17f, 1.17f}},
    .cell = 0.1f,
    .shade = 0.3f,
    .shape = box_source::Shape,
    .part = nullptr,
    .paint = box_source::Skin,
    .levels = {{12, 256}},
};
