#pragma once

#include "tools/models/Shape.h"

#include <vector>

// An axis-aligned box, from its lowest to its highest corner.
struct BoundingBox {
    NiPoint3 low, high;
};

// A signed distance field sampled on a grid: exact near the surface, elsewhere a conservative bound.
class DistanceGrid {
public:
    DistanceGrid(const Field& field, const BoundingBox& bounds, float cell);

    int GetPoints(int axis) const { return points[axis]; }
    std::size_t GetPointCount() const { return distances.size(); }
    std::size_t Index(int x, int y, int z) const
    {
        return (static_cast<std::size_t>(z) * static_cast<std::size_t>(points[1]) + static_cast<std::size_t>(y)) *
                   static_cast<std::size_t>(points[0]) +
               static_cast<std::size_t>(x);
    }
    NiPoint3 Place(int x, int y, int z) const
    {
        return {origin.x + static_cast<float>(x) * cell, origin.y + static_cast<float>(y) * cell,
                origin.z + static_cast<float>(z) * cell};
    }
    float At(int x, int y, int z) const { return distances[Index(x, y, z)]; }
    // Between the points; outside the grid that of its rim.
    float At(const NiPoint3& place) const;

private:
    void MeasureBlock(const Field& field, int x, int y, int z, int width);

    const NiPoint3 origin;
    const float cell;
    int points[3];
    std::vector<float> distances;
};
