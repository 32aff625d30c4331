#pragma once

#include "effects/passes/GeometryPassNode.h"

// Adds the highlights of directional lights to the meshes that have a gloss map. They are computed for each vertex.
class SpecularPass : public GeometryPassNode {
    NI_CLASS(SpecularPass, NiNode)

    SpecularPass(NiAVObject* source_, float ks_) : GeometryPassNode(source_), ks(ks_) {}

    static void SetKsInTree(NiAVObject* tree, float ks); // the strength of the highlights

protected:
    bool IsWanted() const override;
    NiPointer<NiTriShape> CreateCopy(NiTriShape& shape) const override;
    bool UpdateCopies(const NiCamera& camera) override;

private:
    float ks;
};
