/*
 * A scene mesh that narrows the general geometry class to NiTriShapeData, so that callers set and
 * get that type without casting.
 */
#pragma once

#include "engine/meshes/NiGeometry.h"
#include "engine/meshes/NiTriShapeData.h"

// An indexed triangle mesh. One with an NiSkinController is skinned.
class NiTriShape : public NiGeometry {
    NI_CLASS(NiTriShape, NiGeometry)

    explicit NiTriShape(NiTriShapeData* data_ = nullptr) { SetData(data_); }
    NiTriShape(NiVertexArrays arrays, std::vector<NiTriangle> triangles)
        : NiTriShape(new NiTriShapeData(std::move(arrays), std::move(triangles)))
    {}

    // The static cast holds only for the kind of data that AcceptsData names below; the two must
    // change together.
    NiTriShapeData* GetData() const { return static_cast<NiTriShapeData*>(NiGeometry::GetData()); }
    void SetData(NiTriShapeData* data_) { SetGeometryData(data_); }
    const NiTriShapeData* GetShownData() override;

    NiPointer<NiObject> CreateClone(NiCloneMap& copies) const override;

protected:
    bool AcceptsData(const NiGeometryData& candidate) const override
    {
        return candidate.IsKindOf(NiTriShapeData::ms_RTTI);
    }
    NiBound ComputeWorldBound() const override;
};
