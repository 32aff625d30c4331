/*
 * Moves the active prefix of a dynamic mesh and streams it along with the arrays.
 */
#include "engine/meshes/NiTriShapeDynamicData.h"

#include "engine/objects/NiStream.h"

#include <algorithm>

void NiTriShapeDynamicData::SetActive(int vertices, int triangles_)
{
    activeVertices = std::clamp(vertices, 0, GetVertexCount());
    activeTriangles = std::clamp(triangles_, 0, GetTriangleCount());
    Revise();
}

void NiTriShapeDynamicData::Fields(NiStream& stream)
{
    // Taken before the base call, which sets activeTriangles to the full count. The ranges come
    // after it, when the arrays have their loaded sizes.
    int vertices = activeVertices, active = activeTriangles;
    NiTriShapeData::Fields(stream);
    stream.Range(vertices, 0, GetVertexCount());
    stream.Range(active, 0, GetTriangleCount());
    activeVertices = vertices, activeTriangles = active;
}
