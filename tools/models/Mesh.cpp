/*
 * Measures how sound a mesh is from its vertex numbers alone; positions play no part, so doubled
 * points count as separate. One pass over the triangles joins connected vertices and collects
 * directed sides. Sorting then brings the sides of each edge together, where they are counted and
 * their directions balanced.
 */
#include "tools/models/Mesh.h"

#include "platform/Format.h"

#include <algorithm>
#include <numeric>

Topology::Topology(const Mesh& mesh) : triangles(static_cast<int>(mesh.triangles.size()))
{
    struct Side {
        std::int32_t low, high, direction;
        auto operator<=>(const Side&) const = default;
    };
    std::vector<Side> sides;
    std::vector<std::int32_t> parent(mesh.points.size());
    std::iota(parent.begin(), parent.end(), 0);
    const auto root = [&](std::int32_t v) {
        // Each step also points v at its grandparent, which shortens the chain for later searches.
        while (parent[static_cast<std::size_t>(v)] != v)
            v = parent[static_cast<std::size_t>(v)] =
                parent[static_cast<std::size_t>(parent[static_cast<std::size_t>(v)])];
        return v;
    };
    std::vector<char> used(mesh.points.size());
    for (const Mesh::Triangle& t : mesh.triangles)
        for (std::size_t i = 0; i < 3; ++i) {
            const std::int32_t a = t[i], b = t[(i + 1) % 3];
            sides.push_back({std::min(a, b), std::max(a, b), a < b ? 1 : -1});
            parent[static_cast<std::size_t>(root(a))] = root(b);
            used[static_cast<std::size_t>(a)] = 1;
        }
    // A root stands for one shell. Points that no triangle uses are roots as well and must not
    // count.
    for (std::size_t v = 0; v < parent.size(); ++v)
        shells += used[v] && parent[v] == static_cast<std::int32_t>(v);

    std::sort(sides.begin(), sides.end());
    for (std::size_t i = 0, end = 0; i < sides.size(); i = end) {
        // Two faces in opposite directions give 1 - 1 = 0. Two in the same direction give 2 or -2
        // and count as open; three sides count as both crowded and open.
        int balance = 0;
        for (end = i; end < sides.size() && sides[end].low == sides[i].low && sides[end].high == sides[i].high; ++end)
            balance += sides[end].direction;
        crowdedEdges += end - i > 2;
        openEdges += end - i < 2 || balance != 0;
    }
}

std::string Topology::Describe() const
{
    return Format("%d triangles, %d shells, %d open edges, %d crowded edges", triangles, shells, openEdges,
                  crowdedEdges);
}
