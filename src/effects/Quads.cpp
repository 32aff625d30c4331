/*
 * Builds index and vertex lists for meshes of separate four-cornered faces, which share no
 * vertices.
 */
#include "effects/Quads.h"

namespace Quads {

std::vector<NiTriangle> MakeTriangles(int quads)
{
    std::vector<NiTriangle> triangles;
    for (int first = 0; first < 4 * quads; first += 4) {
        // Both triangles start at the quad's first vertex: quad 1 gives 4, 5, 6 and 4, 6, 7.
        triangles.push_back(Triangle(first, first + 1, first + 2));
        triangles.push_back(Triangle(first, first + 2, first + 3));
    }
    return triangles;
}

void AddSquare(NiVertexArrays& arrays, float side)
{
    const float h = side / 2;
    // Counter-clockwise as seen from +z, which makes that the front.
    arrays.vertices.insert(arrays.vertices.end(), {{-h, -h, 0}, {h, -h, 0}, {h, h, 0}, {-h, h, 0}});
    arrays.textures.insert(arrays.textures.end(), {{0, 0}, {0, 1}, {1, 1}, {1, 0}});
}

NiPointer<NiTriShape> CreateUnitSquare()
{
    NiVertexArrays arrays;
    AddSquare(arrays, 1);
    return new NiTriShape(std::move(arrays), MakeTriangles(1));
}

void AddBackFaces(std::vector<NiTriangle>& triangles)
{
    // The count is fixed beforehand, because the list grows in the loop.
    for (std::size_t i = 0, count = triangles.size(); i < count; ++i)
        triangles.push_back(Triangle(triangles[i][0], triangles[i][2], triangles[i][1]));
}

} // namespace Quads
