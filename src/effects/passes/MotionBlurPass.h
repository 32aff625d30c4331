#pragma once

#include "effects/passes/GeometryPassNode.h"

// Trails a translucent smear behind a model that moves faster than 12 units a second: a copy of its rear side,
// stretched backward and faded out.
class MotionBlurPass : public GeometryPassNode {
public:
    explicit MotionBlurPass(NiAVObject* source_) : GeometryPassNode(source_) {}

protected:
    bool IsWanted() const override;
    NiPointer<NiTriShape> CreateCopy(NiTriShape& shape) const override;
    bool UpdateCopies(const NiCamera& camera) override;
};
