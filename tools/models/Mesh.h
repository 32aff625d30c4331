#pragma once

#include "engine/math/NiPoint3.h"

#include <array>
#include <cstdint>
#include <string>
#include <vector>

// A bare triangle mesh: positions and triangles, counter-clockwise seen from outside.
struct Mesh {
    using Triangle = std::array<std::int32_t, 3>;

    std::vector<NiPoint3> points;
    std::vector<Triangle> triangles;

    NiPoint3 FaceNormal(const Triangle& t) const // twice the area long
    {
        return (points[static_cast<std::size_t>(t[1])] - points[static_cast<std::size_t>(t[0])])
            .Cross(points[static_cast<std::size_t>(t[2])] - points[static_cast<std::size_t>(t[0])]);
    }
};

// A hull must be a closed manifold: one shell, with every edge between exactly two faces that run along it in opposite
// directions.
struct Topology {
    int triangles = 0, shells = 0, openEdges = 0, crowdedEdges = 0;

    explicit Topology(const Mesh& mesh);
    bool IsClosed() const { return openEdges == 0 && crowdedEdges == 0; }
    std::string Describe() const;
};
