#pragma once

#include "engine/meshes/NiTriShapeData.h"

#include <algorithm>
#include <bit>

// The regular subdivision of a large triangle, whose corners alone would miss a hit in its middle. Each edge is split
// into the same number of steps, a power of two. The points are numbered row by row, from the edge 0-1 to corner 2.
class TriangleGrid {
public:
    TriangleGrid(std::span<const NiPoint3> positions, const NiTriangle& triangle_, float subdivisionLength)
        : triangle(triangle_)
    {
        constexpr float mostSteps = 128;

        const NiPoint3 &a = positions[triangle[0]], &b = positions[triangle[1]], &c = positions[triangle[2]];
        const float longest = std::max({(b - a).SqrLength(), (c - b).SqrLength(), (a - c).SqrLength()});
        if (longest > 4 * subdivisionLength * subdivisionLength)
            steps =
                std::bit_floor(static_cast<std::size_t>(std::min(mostSteps, std::sqrt(longest) / subdivisionLength)));
    }

    bool IsLarge() const { return steps > 1; } // else the points are just its corners
    std::size_t GetPointCount() const { return (steps + 1) * (steps + 2) / 2; }

    // Calls `function(number, value)` for each point, with a vertex attribute interpolated there. The weights are
    // exact, so two triangles get the same values on the edge that they share.
    template <class T, class Function> void ForEachPoint(std::span<const T> values, const Function& function) const
    {
        const T a = values[triangle[0]], b = values[triangle[1]], c = values[triangle[2]];
        const auto weight = [step = 1 / static_cast<float>(steps)](std::size_t n) {
            return static_cast<float>(n) * step;
        };
        std::size_t number = 0;
        for (std::size_t row = 0; row <= steps; ++row)
            for (std::size_t column = 0; column <= steps - row; ++column)
                function(number++, a * weight(steps - row - column) + b * weight(column) + c * weight(row));
    }

    // Calls `function(triangle)` for each small triangle, which is wound like the large one.
    template <class Function> void ForEachTriangle(const Function& function) const
    {
        const auto visit = [&function](auto... points) {
            function(NiTriangle{{static_cast<std::uint16_t>(points)...}});
        };
        for (std::size_t width = steps, first = 0; width > 0; first += width + 1, --width)
            for (std::size_t point = first; point < first + width; ++point) {
                const std::size_t above = point + width + 1;
                visit(point, point + 1, above);
                if (point + 1 < first + width)
                    visit(point + 1, above + 1, above);
            }
    }

private:
    NiTriangle triangle;
    std::size_t steps = 1;
};
