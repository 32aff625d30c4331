#pragma once

#include "engine/meshes/NiTriShapeData.h"

// A dynamic vertex buffer, which its owner rewrites all the time: interface quads, particles, beams. The arrays are the
// capacity; only the active prefix is uploaded and drawn.
class NiTriShapeDynamicData : public NiTriShapeData {
    NI_CLASS(NiTriShapeDynamicData, NiTriShapeData)

    using NiTriShapeData::NiTriShapeData; // all of it is active at first

    // Clamped to the capacity. Raises the revision; the owner must update the bound.
    void SetActive(int vertices, int triangles);

    void Fields(NiStream& stream) override;
};
