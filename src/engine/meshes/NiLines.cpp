/*
 * Turns the joined flags of a polyline into pairs of vertex indices for a line list, rebuilt at
 * each GetDrawing.
 */
#include "engine/meshes/NiLines.h"

#include "engine/objects/NiCloneMap.h"
#include "engine/objects/NiStream.h"

#include <cassert>

NiLinesData::NiLinesData(NiVertexArrays arrays_, std::vector<std::uint8_t> joined_)
    : NiGeometryData(std::move(arrays_)), joined(std::move(joined_))
{
    assert(joined.size() == arrays.vertices.size());
}

NiGeometryData::Drawing NiLinesData::GetDrawing() const
{
    // The returned drawing points into this buffer, so its indices hold only until the next call.
    ends.clear();
    for (std::size_t i = 0; i < joined.size(); ++i) {
        if (!joined[i])
            continue;
        ends.push_back(static_cast<std::uint16_t>(i));
        ends.push_back(static_cast<std::uint16_t>(i + 1 < joined.size() ? i + 1 : 0));
    }
    return {Primitive::LINES, static_cast<int>(ends.size()), ends.data()};
}

void NiLinesData::Fields(NiStream& stream)
{
    NiGeometryData::Fields(stream);
    stream.Array(joined, static_cast<std::size_t>(GetVertexCount()));
}

NiLines::NiLines(NiVertexArrays arrays, std::vector<std::uint8_t> joined)
    : NiLines(new NiLinesData(std::move(arrays), std::move(joined)))
{}

NI_CREATE_CLONE(NiLines)
