#pragma once

#include "engine/meshes/NiGeometry.h"

// Point sprites: points that are drawn as squares.
class NiParticlesData : public NiGeometryData {
    NI_CLASS(NiParticlesData, NiGeometryData)

    NiParticlesData() = default;
    NiParticlesData(NiVertexArrays arrays_, float radius_) : NiGeometryData(std::move(arrays_)), radius(radius_) {}

    // Only the first `count` are drawn. Clamped to the number of vertices.
    void SetActiveCount(int count);

    float radius = 1; // half a square's side, in world units whatever the scale of the nodes above

    Drawing GetDrawing() const override { return {Primitive::SQUARES, activeVertices}; }
    void Fields(NiStream& stream) override;
};

// Squares that face the camera, each with the whole image on it.
class NiParticles : public NiGeometry {
    NI_CLASS(NiParticles, NiGeometry)

    explicit NiParticles(NiParticlesData* data_ = nullptr) { SetData(data_); }
    NiParticles(NiVertexArrays arrays, float radius) { SetData(new NiParticlesData(std::move(arrays), radius)); }

    NiParticlesData* GetData() const { return static_cast<NiParticlesData*>(NiGeometry::GetData()); }
    void SetData(NiParticlesData* data_) { SetGeometryData(data_); }

    NiPointer<NiObject> CreateClone(NiCloneMap& copies) const override;

protected:
    bool AcceptsData(const NiGeometryData& candidate) const override
    {
        return candidate.IsKindOf(NiParticlesData::ms_RTTI);
    }
};
