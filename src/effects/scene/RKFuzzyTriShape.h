#pragma once

#include "engine/meshes/NiTriShape.h"

// A mesh with a soft silhouette: before each draw, the alpha of every vertex becomes the fourth power of how squarely
// it faces the viewer. A mesh without normals or vertex colours is drawn as it is.
class RKFuzzyTriShape : public NiTriShape {
    NI_CLASS(RKFuzzyTriShape, NiTriShape)

    using NiTriShape::NiTriShape;

    // One factor for each vertex, applied before the power: below 1 it fades the vertex further. All start at 1. They
    // are neither cloned nor stored in model files.
    std::span<float> GetVertexFactors();
    void ResetVertexFactors();

    void UpdateVertexAlpha(const NiCamera& camera);
    bool PreDisplay(NiCamera& camera) override;

    NiPointer<NiObject> CreateClone(NiCloneMap& copies) const override;

private:
    std::vector<float> factors;
};
