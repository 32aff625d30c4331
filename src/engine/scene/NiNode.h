#pragma once

#include "engine/scene/NiAVObject.h"

// A scene graph node with children.
//
// Children are kept in numbered slots. A slot may be empty and slots never move: their order is that of updating,
// searching and drawing, and callers identify children by slot.
class NiNode : public NiAVObject {
    NI_CLASS(NiNode, NiAVObject)

    NiNode();
    ~NiNode() override;

    int GetChildCount() const { return static_cast<int>(children.size()); } // up to the last used slot
    NiAVObject* GetChildAt(int slot) const // null for an empty slot and for one that is not there
    {
        return slot >= 0 && slot < GetChildCount() ? children[static_cast<std::size_t>(slot)].Get() : nullptr;
    }
    const std::vector<NiPointer<NiAVObject>>& GetChildren() const final { return children; }
    int FindSlot(const NiAVObject* child) const; // -1 if it is not a child

    // Takes the child from its old parent and puts it after the last used slot or, with `firstFree`, into the lowest
    // empty one. An existing child keeps its slot.
    void AttachChild(NiAVObject* child, bool firstFree = false);
    // Leave the slot empty and hand the reference back; null when there was no such child.
    NiPointer<NiAVObject> DetachChild(NiAVObject* child);
    NiPointer<NiAVObject> DetachChildAt(int slot);

    // Exchange the child with its nearest sibling, empty slots left out; nothing at the ends.
    void SwapWithPrevious(NiAVObject* child);
    void SwapWithNext(NiAVObject* child);

    NiPointer<NiObject> CreateClone(NiCloneMap& copies) const override;
    void Fields(NiStream& stream) override;

protected:
    // Called when a child has been attached.
    virtual void OnAttached(NiAVObject& /*child*/) {}

    void DisplayContents(NiRenderer& renderer, NiCamera& camera, unsigned planes) override;
    // Displays one child, unless it is null, hidden or marked.
    static void DisplayChild(NiAVObject* child, NiRenderer& renderer, NiCamera& camera, unsigned planes);
    NiBound ComputeWorldBound() const override;

    void CopyMembers(const NiNode& original, NiCloneMap& copies);

private:
    void Swap(NiAVObject* child, int step);
    void Refresh(NiAVObject& child);

    std::vector<NiPointer<NiAVObject>> children; // the last one is never empty
};
