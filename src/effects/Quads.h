#pragma once

#include "engine/meshes/NiTriShape.h"

// Meshes made of separate quads. Quad k has the vertices 4k to 4k + 3 and the triangles 2k and 2k + 1.
namespace Quads {

inline constexpr int MOST = NiGeometryData::MOST_VERTICES / 4;

std::vector<NiTriangle> MakeTriangles(int quads);

// Appends a textured square around the origin that faces +z, as a billboard needs it.
void AddSquare(NiVertexArrays& arrays, float side);

// Such a square with a side of 1 and no properties.
NiPointer<NiTriShape> CreateUnitSquare();

// Appends every triangle with the opposite winding, so that both faces show.
void AddBackFaces(std::vector<NiTriangle>& triangles);

inline NiTriangle Triangle(int a, int b, int c)
{
    return {{static_cast<std::uint16_t>(a), static_cast<std::uint16_t>(b), static_cast<std::uint16_t>(c)}};
}

} // namespace Quads
