#pragma once

#include "tools/models/Dress.h"

// Spreads a surface over a square picture. The triangles are gathered into charts that face one of the six main
// directions, each laid flat without overlap, all in one scale, with a border round each.
class Atlas {
public:
    Atlas(const Mesh& mesh, int size);

    int size;
    int border; // in texels: 3 on the largest pictures, 1 on the smallest
    float scale = 0;                                // texels a unit
    std::vector<std::array<NiPoint2, 3>> texture;   // each triangle's corners, in texels
    std::vector<std::int32_t> owner;                // each texel's triangle, -1 outside the charts

    // The mesh with its places in the picture, corners of equal place and normal shared.
    DressedMesh Dress(const Mesh& mesh) const;
};
