#pragma once

#include "tools/models/Dress.h"

#include <functional>

// Something that looks along +Y and is drawn larger than the rest: a face.
struct Favoured {
    std::function<bool(const NiPoint3&)> contains; // none when empty
    float scale = 1;
};

// Spreads a surface over a square picture. The triangles are gathered into charts that face one of the six main
// directions, each laid flat without overlap, in one scale, with a border round each.
class Atlas {
public:
    // Without a border of its own it gets one that suits the size: 3 texels on large pictures, 1 on the smallest.
    Atlas(const Mesh& mesh, int size, int border = 0, const Favoured& favoured = {});

    int size;
    float scale = 0;                              // texels a unit
    std::vector<std::array<NiPoint2, 3>> texture; // each triangle's corners, in texels
    std::vector<std::int32_t> owner;              // each texel's triangle, -1 outside the charts

    // The place on a triangle that lies under a place in the picture, given in texels.
    NiPoint3 PlaceAt(const Mesh& mesh, std::size_t triangle, NiPoint2 texel) const;

    // The mesh with its places in the picture, corners of equal place and normal shared.
    DressedMesh Dress(const Mesh& mesh) const;
};
