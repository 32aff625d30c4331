#pragma once

#include <array>
#include <cstdint>
#include <vector>

// The triangle table of marching cubes. Corners are numbered as by `Voxel::Corner`.
namespace MarchingCubes {

struct Edge {
    int corner = 0; // the lower end
    int axis = 0;

    int GetOtherCorner() const { return corner | 1 << axis; }
    friend bool operator==(Edge, Edge) = default;
};
using Triangle = std::array<Edge, 3>;

// At most four triangles that separate a set of corners, one bit each, from the others. They face the others.
const std::vector<Triangle>& GetTriangles(std::uint8_t corners);

} // namespace MarchingCubes
