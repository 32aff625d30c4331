#pragma once

#include "engine/meshes/NiGeometry.h"

// A polyline: points, of which some are joined by lines one pixel wide.
class NiLinesData : public NiGeometryData {
    NI_CLASS(NiLinesData, NiGeometryData)

    NiLinesData() = default;
    // One flag a vertex: set = joined to the next one; set on the last = joined to the first.
    NiLinesData(NiVertexArrays arrays, std::vector<std::uint8_t> joined);

    std::span<std::uint8_t> GetJoined() { return joined; }
    std::span<const std::uint8_t> GetJoined() const { return joined; }

    Drawing GetDrawing() const override;
    void Fields(NiStream& stream) override;

private:
    std::vector<std::uint8_t> joined;
    mutable std::vector<std::uint16_t> ends; // line indices, computed on demand
};

class NiLines : public NiGeometry {
    NI_CLASS(NiLines, NiGeometry)

    explicit NiLines(NiLinesData* data_ = nullptr) { SetData(data_); }
    NiLines(NiVertexArrays arrays, std::vector<std::uint8_t> joined);

    NiLinesData* GetData() const { return static_cast<NiLinesData*>(NiGeometry::GetData()); }
    void SetData(NiLinesData* data_) { SetGeometryData(data_); }

    NiPointer<NiObject> CreateClone(NiCloneMap& copies) const override;

protected:
    bool AcceptsData(const NiGeometryData& candidate) const override
    {
        return candidate.IsKindOf(NiLinesData::ms_RTTI);
    }
};
