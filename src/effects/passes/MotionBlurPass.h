#pragma once

#include "engine/meshes/NiTriShape.h"
#include "engine/scene/NiNode.h"

// Trails a translucent smear behind a model that moves faster than 12 units a second: a copy of its rear side,
// stretched backward and faded out. It keeps a copy of each mesh of a subtree, its source, and follows the source as
// meshes come, go and change.
//
// The copies are not its children, so picks, collision trees and bounds never see them. They are left out of the glow
// image, and cost nothing while there is no smear. A clone of the pass is a plain, empty node.
class MotionBlurPass : public NiNode {
public:
    struct PassEntry {
        NiPointer<NiTriShape> source, copy;
        NiPointer<NiTriShapeData> copiedData = {};
        std::uint16_t copiedRevision = 0;
        bool inUse = true;
    };

    explicit MotionBlurPass(NiAVObject* source_) : source(source_) {}

    void SetEffects(NiEffectState& effects) override { lights = &effects; }
    bool PreDisplay(NiCamera& camera) override;

    // Brings the copies up to date. False when there is no smear.
    bool Prepare();
    std::span<const PassEntry> GetEntries() const { return entries; }

protected:
    void DisplayContents(NiRenderer& renderer, NiCamera& camera, unsigned planes) override;
    NiBound ComputeWorldBound() const override { return source ? source->GetWorldBound() : NiBound(); }

private:
    bool IsWanted() const;
    void Synchronize();
    void Collect(NiAVObject* object);

    const NiPointer<NiAVObject> source;
    std::vector<PassEntry> entries;
    NiPointer<NiEffectState> lights;
    std::uint32_t preparedFrame = ~0u;
    bool hasContents = false;
};
