#include "engine/meshes/NiGeometryData.h"

#include "engine/meshes/NiGeometry.h"
#include "engine/objects/NiStream.h"

#include <algorithm>
#include <cassert>

NiGeometryData::NiGeometryData(NiVertexArrays arrays_) : arrays(std::move(arrays_))
{
    const std::size_t count = arrays.vertices.size();
    assert(count <= MOST_VERTICES);
    assert(arrays.normals.empty() || arrays.normals.size() == count);
    assert(arrays.colors.empty() || arrays.colors.size() == count);
    assert(count ? arrays.textures.size() % count == 0 : arrays.textures.empty());
    activeVertices = static_cast<int>(count);
    textureSets = count ? static_cast<int>(arrays.textures.size() / count) : 0;
}

void NiGeometryData::MarkChanged()
{
    revision.Raise();
    if (!boundIsKnown)
        return; // it was not queried since the last change
    boundIsKnown = false;
    for (NiGeometry* shape : shapes)
        shape->MarkBoundChanged();
}

void NiGeometryData::SetBound(const NiBound& bound_)
{
    bound = bound_, boundIsKnown = true;
    for (NiGeometry* shape : shapes)
        shape->MarkBoundChanged();
}

const NiBound& NiGeometryData::GetBound() const
{
    if (boundIsKnown)
        return bound;
    boundIsKnown = true;
    bound = {};
    if (!activeVertices)
        return bound;

    const std::span vertices(arrays.vertices.data(), static_cast<std::size_t>(activeVertices));
    NiPoint3 low = vertices[0], high = low;
    for (const NiPoint3& p : vertices) {
        low = {std::min(low.x, p.x), std::min(low.y, p.y), std::min(low.z, p.z)};
        high = {std::max(high.x, p.x), std::max(high.y, p.y), std::max(high.z, p.z)};
    }
    bound.center = (low + high) * 0.5f;
    float farthest = 0;
    for (const NiPoint3& p : vertices)
        farthest = std::max(farthest, (p - bound.center).SqrLength());
    bound.radius = std::sqrt(farthest);
    return bound;
}

void NiGeometryData::Transform(const NiTransform& transform)
{
    for (NiPoint3& p : arrays.vertices)
        p = transform.Apply(p);
    for (NiPoint3& n : arrays.normals)
        n = transform.rotation * n;
    MarkChanged();
}

void NiGeometryData::Fields(NiStream& stream)
{
    NiObject::Fields(stream);
    stream.List(arrays.vertices, MOST_VERTICES);
    const std::size_t count = arrays.vertices.size();
    stream.OptionalArray(arrays.normals, count);
    stream.OptionalArray(arrays.colors, count);
    stream.Range(textureSets, 0, MOST_TEXTURE_SETS);
    stream.Array(arrays.textures, count * static_cast<std::size_t>(textureSets));
    activeVertices = static_cast<int>(count);
}
