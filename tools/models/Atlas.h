#pragma once

#include "tools/models/Dress.h"

#include <functional>

// Something that looks along +Y and is drawn larger than the rest: a face.
struct Favoured {
    std::function<bool(const NiPoint3&)> contains; // none when empty
    float scale = 1;
};

// UV unwrapping into a square texture atlas. Triangles are grouped into charts that face one of the six axis
// directions, each projected without overlap, at one scale, with a border around it.
class Atlas {
public:
    // Without a border of its own it gets one that suits the size: 3 texels on large pictures, 1 on the smallest.
    Atlas(const Mesh& mesh, int size, int border = 0, const Favoured& favoured = {});

    int size;
    float scale = 0;                              // texels a unit
    std::vector<std::array<NiPoint2, 3>> texture; // each triangle's corners, in texels
    std::vector<std::int32_t> owner;              // each texel's triangle, -1 outside the charts

    // The point on a triangle that a texture position, in texels, maps to.
    NiPoint3 PlaceAt(const Mesh& mesh, std::size_t triangle, NiPoint2 texel) const;

    // The mesh with its UVs; corners with equal position and normal are shared.
    DressedMesh Dress(const Mesh& mesh) const;
};
