/*
 * Keeps the vertex arrays that shapes draw, with a bounding sphere that is worked out only when it
 * is asked for. A change raises the revision and drops a known sphere, and the shapes that use the
 * data are told so. The next GetBound computes it from the active vertices and keeps it.
 */
#include "engine/meshes/NiGeometryData.h"

#include "engine/math/FourPoints.h"
#include "engine/meshes/NiGeometry.h"
#include "engine/objects/NiStream.h"

#include <cassert>

NiGeometryData::NiGeometryData(NiVertexArrays arrays_) : arrays(std::move(arrays_))
{
    const std::size_t count = arrays.vertices.size();
    assert(count <= MOST_VERTICES);
    assert(arrays.normals.empty() || arrays.normals.size() == count);
    assert(arrays.colors.empty() || arrays.colors.size() == count);
    assert(count ? arrays.textures.size() % count == 0 : arrays.textures.empty());
    activeVertices = static_cast<int>(count);
    // 8 texture coordinates for 4 vertices make two sets. Without vertices there is nothing to
    // divide by.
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
    using Lanes = FourPoints::Lanes;
    const NiPoint3& first = vertices[0];
    // Each lane starts at the first vertex and not at zero, or the box would always take in the
    // origin.
    Lanes lowX = Lanes{} + first.x, lowY = Lanes{} + first.y, lowZ = Lanes{} + first.z;
    Lanes highX = lowX, highY = lowY, highZ = lowZ;
    FourPoints::ForEach(vertices, [&](const FourPoints& p) {
        lowX = FourPoints::Min(p.x, lowX), lowY = FourPoints::Min(p.y, lowY), lowZ = FourPoints::Min(p.z, lowZ);
        highX = FourPoints::Max(p.x, highX), highY = FourPoints::Max(p.y, highY), highZ = FourPoints::Max(p.z, highZ);
    });
    const NiPoint3 low(FourPoints::Lowest(lowX), FourPoints::Lowest(lowY), FourPoints::Lowest(lowZ));
    const NiPoint3 high(FourPoints::Highest(highX), FourPoints::Highest(highY), FourPoints::Highest(highZ));
    // The sphere is centred on the bounding box, so it need not be the smallest one. Vertices at x
    // = 0, 1 and 4 give centre 2, a largest squared distance of 4 and radius 2.
    const NiPoint3 center = (low + high) * 0.5f;
    Lanes farthest{};
    FourPoints::ForEach(vertices, [&](const FourPoints& p) {
        const Lanes x = p.x - center.x, y = p.y - center.y, z = p.z - center.z;
        farthest = FourPoints::Max(x * x + y * y + z * z, farthest);
    });
    bound = {center, std::sqrt(FourPoints::Highest(farthest))};
    return bound;
}

void NiGeometryData::Transform(const NiTransform& transform)
{
    for (NiPoint3& p : arrays.vertices)
        p = transform.Apply(p);
    // The scale is uniform and a translation does not turn anything, so rotation alone keeps the
    // normals right and at their length.
    for (NiPoint3& n : arrays.normals)
        n = transform.rotation * n;
    MarkChanged();
}

void NiGeometryData::Fields(NiStream& stream)
{
    NiObject::Fields(stream);
    // The vertices come first because their count sets the length of the other arrays.
    stream.List(arrays.vertices, MOST_VERTICES);
    const std::size_t count = arrays.vertices.size();
    stream.OptionalArray(arrays.normals, count);
    stream.OptionalArray(arrays.colors, count);
    stream.Range(textureSets, 0, MOST_TEXTURE_SETS);
    stream.Array(arrays.textures, count * static_cast<std::size_t>(textureSets));
    // All vertices become active here, so a subclass that draws fewer has to restore its own count
    // afterwards.
    activeVertices = static_cast<int>(count);
}
