/*
 * Samples a distance function at the points of a regular grid and later answers for places between
 * them by blending stored values. The constructor sizes the grid and hands blocks of 16 points a
 * side to parallel tasks. MeasureBlock halves a block down to 4 where the surface may be near, and
 * otherwise fills it with one bound. At only reads the result.
 */
#include "tools/models/DistanceGrid.h"

#include "tools/models/Parallel.h"

DistanceGrid::DistanceGrid(const Field& field, const BoundingBox& bounds, float cell_) : origin(bounds.low), cell(cell_)
{
    // Rounding up and adding the end point covers the high side: a length of 10 with cell 3 gives
    // 5 points, reaching 12.
    for (int axis = 0; axis < 3; ++axis)
        points[axis] = static_cast<int>(std::ceil((bounds.high[axis] - bounds.low[axis]) / cell)) + 1;
    distances.resize(static_cast<std::size_t>(points[0]) * static_cast<std::size_t>(points[1]) *
                     static_cast<std::size_t>(points[2]));

    constexpr int block = 16;
    const int columns = (points[0] + block - 1) / block, rows = (points[1] + block - 1) / block;
    const int layers = (points[2] + block - 1) / block;
    Parallel(columns * rows * layers, [&](int i) {
        MeasureBlock(field, i % columns * block, i / columns % rows * block, i / (columns * rows) * block, block);
    });
}

// A block that the surface cannot reach is filled without a look inside.
void DistanceGrid::MeasureBlock(const Field& field, int x, int y, int z, int width)
{
    constexpr float slack = 1.3f; // shape functions may promise a little too much
    const float half = static_cast<float>(width - 1) * 0.5f * cell, reach = half * 1.7320508f;
    const float middle = field(Place(x, y, z) + NiPoint3(half, half, half));
    const int endX = std::min(x + width, points[0]), endY = std::min(y + width, points[1]),
              endZ = std::min(z + width, points[2]);
    // The extra cell diagonal keeps the bound below longer than one such diagonal, so it cannot
    // change sign. For width 16 reach is 12.99 cells, the limit 19.14, and the bound there 1.73.
    if (std::abs(middle) > (reach + cell * 1.7320508f) * slack) {
        const float free = std::copysign(std::abs(middle) / slack - reach, middle);
        for (int k = z; k < endZ; ++k)
            for (int j = y; j < endY; ++j)
                std::fill_n(&distances[Index(x, j, k)], endX - x, free);
        return;
    }
    if (width > 4) {
        const int part = width / 2;
        for (int i = 0; i < 8; ++i) {
            const int px = x + (i & 1) * part, py = y + (i >> 1 & 1) * part, pz = z + (i >> 2) * part;
            if (px < points[0] && py < points[1] && pz < points[2])
                MeasureBlock(field, px, py, pz, part);
        }
        return;
    }
    for (int k = z; k < endZ; ++k)
        for (int j = y; j < endY; ++j)
            for (int i = x; i < endX; ++i)
                distances[Index(i, j, k)] = field(Place(i, j, k));
}

float DistanceGrid::At(const NiPoint3& place) const
{
    int low[3];
    float part[3];
    for (int axis = 0; axis < 3; ++axis) {
        // Stopping just short of the last point leaves a neighbour to blend with: 5 points allow
        // at most 3.999, so low is 3 and point 4 exists. An axis needs at least two points for
        // this.
        const float at =
            std::clamp((place[axis] - origin[axis]) / cell, 0.0f, static_cast<float>(points[axis]) - 1.001f);
        low[axis] = static_cast<int>(at);
        part[axis] = at - static_cast<float>(low[axis]);
    }
    const float* const corner = &distances[Index(low[0], low[1], low[2])];
    const std::size_t row = static_cast<std::size_t>(points[0]), layer = row * static_cast<std::size_t>(points[1]);
    const auto along = [&](const float* at) { return shape::Mix(at[0], at[1], part[0]); };
    return shape::Mix(shape::Mix(along(corner), along(corner + row), part[1]),
                      shape::Mix(along(corner + layer), along(corner + layer + row), part[1]), part[2]);
}
