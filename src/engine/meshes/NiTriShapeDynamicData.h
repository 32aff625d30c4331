#pragma once

#include "engine/meshes/NiTriShapeData.h"

// Data whose owner rewrites it all the time: interface quads, particles, beams. The arrays are the capacity; only the
// active part, from the first entry on, is drawn and uploaded.
class NiTriShapeDynamicData : public NiTriShapeData {
    NI_CLASS(NiTriShapeDynamicData, NiTriShapeData)

    using NiTriShapeData::NiTriShapeData; // all of it is active at first

    // Held within the capacity. Raises the revision; the bound is the owner's business.
    void SetActive(int vertices, int triangles);

    void Fields(NiStream& stream) override;
};
