/*
 * A thin scene class over plain NiGeometryData: it adds no indices and only fixes which data type
 * its constructors and SetData take.
 */
#pragma once

#include "engine/meshes/NiGeometry.h"

// A non-indexed triangle list.
class NiTriangles : public NiGeometry {
    NI_CLASS(NiTriangles, NiGeometry)

    explicit NiTriangles(NiGeometryData* data_ = nullptr) { SetData(data_); }
    explicit NiTriangles(NiVertexArrays arrays) { SetData(new NiGeometryData(std::move(arrays))); }

    void SetData(NiGeometryData* data_) { SetGeometryData(data_); }

    NiPointer<NiObject> CreateClone(NiCloneMap& copies) const override;
};
