#pragma once

#include "engine/NiGeometry.h"

// Triangles without indices: each takes the next three vertices.
class NiTriangles : public NiGeometry {
    NI_CLASS(NiTriangles, NiGeometry)

    explicit NiTriangles(NiGeometryData* data = nullptr) { SetData(data); }
    explicit NiTriangles(NiVertexArrays arrays) { SetData(new NiGeometryData(std::move(arrays))); }

    void SetData(NiGeometryData* data) { SetGeometryData(data); }
};
