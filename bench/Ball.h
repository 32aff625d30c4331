/*
 * Builds a unit sphere as a grid of vertices with two triangles per cell, as a cheap test mesh
 * whose size follows from one number.
 */
#pragma once

#include "engine/meshes/NiTriShape.h"

#include <cmath>

// A ball of 2 * rows * rows triangles.
inline NiTriShapeData* MakeBall(int rows = 24)
{
    NiVertexArrays arrays;
    std::vector<NiTriangle> triangles;
    for (int row = 0; row <= rows; ++row)
        for (int column = 0; column <= rows; ++column) {
            const float up = static_cast<float>(row) / static_cast<float>(rows) * 3.1416f;
            const float round = static_cast<float>(column) / static_cast<float>(rows) * 6.2832f;
            const NiPoint3 p(std::sin(up) * std::cos(round), std::sin(up) * std::sin(round), std::cos(up));
            // The radius is 1 and the center is the origin, so the position is also the normal.
            arrays.vertices.push_back(p), arrays.normals.push_back(p);
            arrays.textures.push_back({round, up});
            // The last row and column only close the grid: 24 rows give 25 * 25 = 625 vertices but
            // 24 * 24 cells, thus 1,152 triangles. The last column repeats the places of the first
            // with its own texture coordinates.
            if (row == rows || column == rows)
                continue;
            // Vertices are stored row by row. With 4 rows, the cell at row 1, column 2 starts at 1
            // * 5 + 2 = 7, and the corner below it is 12. The 16-bit index allows at most 255
            // rows.
            const auto corner = [&](int down, int right) {
                return static_cast<std::uint16_t>((row + down) * (rows + 1) + column + right);
            };
            triangles.push_back({{corner(0, 0), corner(1, 0), corner(0, 1)}});
            triangles.push_back({{corner(0, 1), corner(1, 0), corner(1, 1)}});
        }
    return new NiTriShapeData(std::move(arrays), std::move(triangles));
}
