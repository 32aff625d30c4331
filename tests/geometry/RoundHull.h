/*
 * Builds an ellipsoid mesh from a grid of rows along y and columns around it, adding vertices and
 * triangles in one pass and normals in a second.
 */
#pragma once

#include "engine/meshes/NiTriShape.h"

#include <cmath>
#include <numbers>

// An egg without holes, 20 long and 6 across, its bow at +y, with 2 x rows x columns triangles.
inline NiPointer<NiTriShape> MakeRoundHull(int rows, int columns)
{
    constexpr float pi = std::numbers::pi_v<float>;
    NiVertexArrays arrays;
    std::vector<NiTriangle> triangles;
    // Both loops include their end, giving (rows + 1) x (columns + 1) vertices. That product must
    // stay within 65,536, because the indexes are cast to 16 bits.
    for (int row = 0; row <= rows; ++row)
        for (int column = 0; column <= columns; ++column) {
            const float along = pi * static_cast<float>(row) / static_cast<float>(rows);
            // The remainder puts the last column exactly on the first, so the seam has no gap from
            // rounding.
            const float round = 2 * pi * static_cast<float>(column % columns) / static_cast<float>(columns);
            // The sine of a rounded pi is not quite zero, so the tips are set to zero by hand to
            // close them.
            const float radius = row == 0 || row == rows ? 0 : 3 * std::sin(along);
            arrays.vertices.push_back({std::sin(round) * radius, 10 * std::cos(along), std::cos(round) * radius});
            if (row == 0 || column == 0)
                continue;
            // With 4 columns, row 1 and column 1 give here = 6, left = 5 and above = 1. At the two
            // tips one triangle of each pair has no area.
            const auto here = static_cast<std::uint16_t>(row * (columns + 1) + column);
            const auto left = static_cast<std::uint16_t>(here - 1),
                       above = static_cast<std::uint16_t>(here - columns - 1);
            triangles.push_back({{left, here, above}});
            triangles.push_back({{left, above, static_cast<std::uint16_t>(above - 1)}});
        }
    // The normal is the gradient of x²/9 + y²/100 + z²/9, the ellipsoid's own equation, not an
    // average of the faces.
    for (const NiPoint3& p : arrays.vertices)
        arrays.normals.push_back(NiPoint3(p.x / 9, p.y / 100, p.z / 9).Unitized());
    return new NiTriShape(std::move(arrays), std::move(triangles));
}
