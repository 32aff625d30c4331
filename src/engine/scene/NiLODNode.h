#pragma once

#include "engine/scene/NiSwitchNode.h"

// A level-of-detail switch: shows the child whose range contains the distance from the camera to this node's origin.
// That distance is in the node's own units, so a model's ranges hold at any scale, and is multiplied by the camera's
// LOD adjustment.
//
// Each camera chooses when it draws. In between the last choice can be read: 0 before the first draw, -1 where no range
// holds the distance. The other levels are at rest.
class NiLODNode : public NiSwitchNode {
    NI_CLASS(NiLODNode, NiSwitchNode)

    struct Range {
        float near = 0, far = 0; // far itself belongs to the next one
    };
    std::vector<Range> ranges; // of the children, by slot

    bool PreDisplay(NiCamera& camera) override;

    NiPointer<NiObject> CreateClone(NiCloneMap& copies) const override;
    void Fields(NiStream& stream) override;

protected:
    void OnAttached(NiAVObject& child) override;
    void CopyMembers(const NiLODNode& original, NiCloneMap& copies);
};
