#pragma once

#include "engine/meshes/NiTriShape.h"
#include "engine/scene/NiNode.h"

// Draws the meshes of a subtree, its source, a second time with another look. It keeps a copy of each mesh, and follows
// the source as meshes come, go and change.
//
// The copies are not its children, so picks, collision trees and bounds never see them. They are left out of the glow
// image, and cost nothing while the pass is not drawn. A clone of the pass is a plain, empty node.
class GeometryPassNode : public NiNode {
public:
    struct PassEntry {
        NiPointer<NiTriShape> source, copy;
        NiPointer<NiTriShapeData> copiedData = {};
        std::uint16_t copiedRevision = 0;
        bool inUse = true;
    };

    void SetEffects(NiEffectState& effects) override { lights = &effects; }
    bool PreDisplay(NiCamera& camera) override;

    // Brings the copies up to date for this camera. False when there is nothing to draw.
    bool Prepare(const NiCamera& camera);
    std::span<const PassEntry> GetEntries() const { return entries; }

protected:
    explicit GeometryPassNode(NiAVObject* source_) : source(source_) {}

    virtual bool IsWanted() const = 0;
    virtual NiPointer<NiTriShape> CreateCopy(NiTriShape& shape) const = 0; // null: the shape has no part in this pass
    virtual bool UpdateCopies(const NiCamera& camera) = 0;

    // Positions, the first set of texture coordinates, and transparent black colours.
    static NiVertexArrays CopyVertices(const NiTriShapeData& data);

    void DisplayContents(NiRenderer& renderer, NiCamera& camera, unsigned planes) override;
    NiBound ComputeWorldBound() const override { return source ? source->GetWorldBound() : NiBound(); }

    const NiPointer<NiAVObject> source;
    std::vector<PassEntry> entries;
    NiPointer<NiEffectState> lights;

private:
    void Synchronize();
    void Collect(NiAVObject* object);
    bool RefreshEntry(PassEntry& entry) const;

    std::uint32_t preparedFrame = ~0u;
    NiPoint3 preparedDirection;
    bool hasContents = false;
};
