/*
 * Narrows the general shape to one that takes and returns `NiTriShapeData`.
 */
#pragma once

#include "engine/NiGeometry.h"
#include "engine/NiTriShapeData.h"

// A shape of triangles.
class NiTriShape : public NiGeometry {
    NI_CLASS(NiTriShape, NiGeometry)

    explicit NiTriShape(NiTriShapeData* data = nullptr);
    NiTriShape(NiVertexArrays arrays, std::vector<NiTriangle> triangles);

    // The cast is unchecked, so a subclass must not pass any other kind of data to
    // `SetGeometryData`.
    NiTriShapeData* GetData() const { return static_cast<NiTriShapeData*>(NiGeometry::GetData()); }
    void SetData(NiTriShapeData* data) { SetGeometryData(data); }
};
