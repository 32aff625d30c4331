/*
 * Gathers vertices and triangles into arrays until `Build` turns them into one shape. Vertices
 * come first, and the indices that they return make up the polygons. Both limits set one shared
 * flag, which stays set until `Reset`.
 */
#include "geometry/damage/MeshBuilder.h"

#include <algorithm>
#include <iterator>

void MeshBuilder::Reset()
{
    arrays.vertices.clear();
    arrays.textures.clear();
    arrays.normals.clear();
    arrays.colors.clear();
    triangles.clear();
    hasOverflowed = false;
}

std::uint16_t MeshBuilder::AddVertex(const NiPoint3& position, NiPoint2 texture)
{
    // Indices end at 65,534, so NO_VERTEX cannot be mistaken for a real one.
    if (arrays.vertices.size() == NiGeometryData::MOST_VERTICES) {
        hasOverflowed = true;
        return NO_VERTEX;
    }
    arrays.vertices.push_back(position);
    arrays.textures.push_back(texture);
    return static_cast<std::uint16_t>(arrays.vertices.size() - 1);
}

std::uint16_t MeshBuilder::AddVertex(const NiPoint3& position, NiPoint2 texture, const NiPoint3& normal,
                                     const NiColorA& color)
{
    const std::uint16_t index = AddVertex(position, texture);
    if (index != NO_VERTEX) {
        arrays.normals.push_back(normal);
        arrays.colors.push_back(color);
    }
    return index;
}

void MeshBuilder::AddTriangle(NiTriangle triangle)
{
    // An overflow of the vertices stops triangles too, so none is stored with NO_VERTEX as a
    // corner.
    hasOverflowed |= triangles.size() == NiTriShapeData::MOST_TRIANGLES;
    if (!hasOverflowed)
        triangles.push_back(triangle);
}

void MeshBuilder::AddPolygon(std::span<const std::uint16_t> corners)
{
    for (std::size_t i = 2; i < corners.size(); ++i)
        AddTriangle({{corners[0], corners[i - 1], corners[i]}});
}

void MeshBuilder::AddBackFaces()
{
    // 32,767 triangles still fit when doubled, 32,768 do not.
    hasOverflowed |= 2 * triangles.size() > NiTriShapeData::MOST_TRIANGLES;
    if (hasOverflowed)
        return;
    // The span below looks into the vector that grows, so it must not reallocate meanwhile.
    triangles.reserve(2 * triangles.size());
    const std::span<const NiTriangle> fronts(triangles);
    std::ranges::transform(fronts, std::back_inserter(triangles),
                           [](const NiTriangle& front) { return NiTriangle{{front[0], front[2], front[1]}}; });
}

NiPointer<NiTriShapeData> MeshBuilder::Build() const
{
    return triangles.empty() ? nullptr : new NiTriShapeData(arrays, triangles);
}
