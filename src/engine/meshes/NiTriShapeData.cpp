/*
 * Keeps an indexed mesh consistent while it is built, smoothed, welded and streamed. The vertex
 * arrays, the triangle indices and the two active counts describe one mesh, so MergeVertices sets
 * both counts anew after shortening the lists. GetDrawing turns the active part into what is
 * drawn.
 */
#include "engine/meshes/NiTriShapeData.h"

#include "engine/objects/NiStream.h"

#include <algorithm>
#include <cassert>
#include <cstring>
#include <numeric>

// The count is read from triangles_ before the move, because activeTriangles is declared ahead of
// triangles.
NiTriShapeData::NiTriShapeData(NiVertexArrays arrays_, std::vector<NiTriangle> triangles_)
    : NiGeometryData(std::move(arrays_)), activeTriangles(static_cast<int>(triangles_.size())),
      triangles(std::move(triangles_))
{
    assert(triangles.size() <= MOST_TRIANGLES);
}

void NiTriShapeData::MakeSmoothNormals()
{
    arrays.normals.assign(arrays.vertices.size(), NiPoint3::ZERO);
    for (const NiTriangle& t : triangles) {
        const NiPoint3& p0 = arrays.vertices[t[0]];
        // Not normalised: a large triangle turns the mean further than a small one.
        const NiPoint3 normal = (arrays.vertices[t[1]] - p0).Cross(arrays.vertices[t[2]] - p0);
        for (std::uint16_t vertex : t.vertex)
            arrays.normals[vertex] += normal;
    }
    for (NiPoint3& normal : arrays.normals)
        normal.Unitize();
    Revise();
}

// Sorts vertex indices so that equal vertices become neighbours, then points each at the first of
// its group. For vertices A, B, A, C, first becomes 0, 1, 0, 3, kept becomes 0, 1, 3 and
// renumbered becomes 0, 1, 0, 2.
void NiTriShapeData::MergeVertices()
{
    const std::size_t count = arrays.vertices.size();
    const int sets = GetTextureSetCount();

    // Bytes are compared, so that there is one order whatever the values; -0 then differs from 0, which only costs a
    // vertex.
    const auto compare = [&](std::size_t a, std::size_t b) {
        // An absent attribute list counts as equal.
        const auto part = [a, b](const auto& list, std::size_t start) {
            return list.empty() ? 0 : std::memcmp(&list[start + a], &list[start + b], sizeof list[0]);
        };
        int order = part(arrays.vertices, 0);
        if (!order)
            order = part(arrays.normals, 0);
        if (!order)
            order = part(arrays.colors, 0);
        for (int set = 0; !order && set < sets; ++set)
            order = part(arrays.textures, static_cast<std::size_t>(set) * count);
        return order;
    };
    std::vector<std::size_t> sorted(count);
    std::iota(sorted.begin(), sorted.end(), std::size_t{0});
    // The index breaks ties, so each run of equal vertices begins with its lowest index.
    std::sort(sorted.begin(), sorted.end(), [&](std::size_t a, std::size_t b) {
        const int order = compare(a, b);
        return order ? order < 0 : a < b;
    });

    // Of equal vertices the first one stays, and those that stay keep their order.
    std::vector<std::size_t> first(count);
    for (std::size_t i = 0; i < count; ++i)
        first[sorted[i]] = i && !compare(sorted[i - 1], sorted[i]) ? first[sorted[i - 1]] : sorted[i];
    std::vector<std::size_t> kept;
    std::vector<std::uint16_t> renumbered(count);
    for (std::size_t i = 0; i < count; ++i) {
        if (first[i] == i)
            kept.push_back(i);
        // A dropped vertex has first[i] < i, so the number it takes over is already set.
        renumbered[i] = first[i] == i ? static_cast<std::uint16_t>(kept.size() - 1) : renumbered[first[i]];
    }

    // Compacts in place: the target index is never above the source index, so no value is
    // overwritten before it is read. Texture sets lie one after another and close up part by part.
    const auto keep = [&](auto& list) {
        const std::size_t parts = count ? list.size() / count : 0;
        for (std::size_t part = 0; part < parts; ++part)
            for (std::size_t i = 0; i < kept.size(); ++i)
                list[part * kept.size() + i] = list[part * count + kept[i]];
        list.resize(parts * kept.size());
    };
    keep(arrays.vertices), keep(arrays.normals), keep(arrays.colors), keep(arrays.textures);
    for (NiTriangle& t : triangles)
        t = {{renumbered[t[0]], renumbered[t[1]], renumbered[t[2]]}};
    // Welding can give two corners one index, so this must follow the renumbering.
    std::erase_if(triangles, [](const NiTriangle& t) { return t[0] == t[1] || t[1] == t[2] || t[2] == t[0]; });
    activeVertices = static_cast<int>(kept.size());
    activeTriangles = static_cast<int>(triangles.size());
    MarkChanged();
}

NiGeometryData::Drawing NiTriShapeData::GetDrawing() const
{
    static_assert(sizeof(NiTriangle) == 3 * sizeof(std::uint16_t));
    return {Primitive::TRIANGLES, activeTriangles * 3, triangles.empty() ? nullptr : triangles[0].vertex};
}

void NiTriShapeData::Fields(NiStream& stream)
{
    NiGeometryData::Fields(stream);
    stream.List(triangles, MOST_TRIANGLES);
    // Comes after the base's fields, because their vertex count bounds the indices.
    for (const NiTriangle& t : triangles)
        stream.Check(std::max({t[0], t[1], t[2]}) < GetVertexCount(), "a triangle without its vertex");
    activeTriangles = static_cast<int>(triangles.size());
}
