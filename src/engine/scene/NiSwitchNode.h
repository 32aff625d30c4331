#pragma once

#include "engine/scene/NiNode.h"

// Shows one of its children, by slot. The others count for the bound all the same.
class NiSwitchNode : public NiNode {
    NI_CLASS(NiSwitchNode, NiNode)

    int GetIndex() const { return index; }
    void SetIndex(int index_) { index = index_; } // -1 = none
    NiAVObject* GetShownChild() const { return GetChildAt(index); }

    NiPointer<NiObject> CreateClone(NiCloneMap& copies) const override;
    void Fields(NiStream& stream) override;

protected:
    void DisplayContents(NiRenderer& renderer, NiCamera& camera, unsigned planes) override;
    void CopyMembers(const NiSwitchNode& original, NiCloneMap& copies);

private:
    std::int32_t index = 0;
};
