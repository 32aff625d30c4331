#pragma once

#include "engine/math/NiPoint2.h"
#include "tools/models/Canvas.h"
#include "tools/models/Mesh.h"

// A mesh ready for a model file: each vertex has one normal and one UV.
struct DressedMesh {
    std::vector<NiPoint3> points, normals;
    std::vector<NiPoint2> texture;
    std::vector<Mesh::Triangle> triangles;
};

// A normal for each corner of each triangle: smooth where faces meet at a small angle, parted along edges.
std::vector<std::array<NiPoint3, 3>> CornerNormals(const Mesh& mesh);
