/*
 * Keeps the slot list and the children's parent pointers in agreement: a node holds references to
 * its children, and they point back without one. Attaching, detaching and swapping edit the slots,
 * then report the move and the changed bound. Loading and cloning fill the slots directly and set
 * the parent pointers themselves.
 */
#include "engine/scene/NiNode.h"

#include "engine/objects/NiCloneMap.h"
#include "engine/objects/NiStream.h"
#include "engine/renderer/NiRenderer.h"

#include <algorithm>

NiNode::NiNode() = default;

NiNode::~NiNode()
{
    // A child outlives the node when something else holds a reference to it.
    for (const auto& child : children)
        if (child && child->parent == this)
            child->parent = nullptr;
}

int NiNode::FindSlot(const NiAVObject* child) const
{
    if (!child || child->parent != this)
        return -1;
    return static_cast<int>(std::find(children.begin(), children.end(), child) - children.begin());
}

void NiNode::AttachChild(NiAVObject* child, bool firstFree)
{
    if (!child || child->parent == this)
        return;
    // The walk begins at this node, so it also refuses to attach a node to itself.
    for (const NiAVObject* above = this; above; above = above->parent)
        if (above == child)
            return; // it would become its own descendant
    // The old parent may hold the last reference, and detaching gives that up.
    const NiPointer<NiAVObject> hold = child;
    if (child->parent)
        child->parent->DetachChild(child);

    const auto empty = firstFree ? std::find(children.begin(), children.end(), nullptr) : children.end();
    if (empty == children.end())
        children.push_back(hold);
    else
        *empty = hold;
    child->parent = this;
    Refresh(*child);
    OnAttached(*child);
}

NiPointer<NiAVObject> NiNode::DetachChild(NiAVObject* child) { return DetachChildAt(FindSlot(child)); }

NiPointer<NiAVObject> NiNode::DetachChildAt(int slot)
{
    NiPointer<NiAVObject> child = GetChildAt(slot);
    if (!child)
        return nullptr;
    children[static_cast<std::size_t>(slot)] = nullptr;
    // Trims to the last used slot: detaching C from A, empty, C leaves one slot, while detaching A
    // leaves all three.
    while (!children.empty() && !children.back())
        children.pop_back();
    // A level-of-detail parent may have put the child to rest, and that must not outlast the link.
    child->SetAtRest(false);
    child->parent = nullptr;
    child->MarkMoved();
    MarkBoundChanged();
    return child;
}

void NiNode::SwapWithPrevious(NiAVObject* child) { Swap(child, -1); }
void NiNode::SwapWithNext(NiAVObject* child) { Swap(child, 1); }

void NiNode::Swap(NiAVObject* child, int step)
{
    const int slot = FindSlot(child);
    if (slot < 0)
        return;
    // In A, empty, C, moving A forward passes slot 1 and swaps with slot 2, giving C, empty, A.
    // Past either end `GetChildAt` returns null and nothing happens.
    int other = slot + step;
    while (other >= 0 && other < GetChildCount() && !GetChildAt(other))
        other += step;
    NiAVObject* const sibling = GetChildAt(other);
    if (!sibling)
        return;
    std::swap(children[static_cast<std::size_t>(slot)], children[static_cast<std::size_t>(other)]);
    Refresh(*child), Refresh(*sibling);
}

// For a child in a new slot, which an update that is under way may miss.
void NiNode::Refresh(NiAVObject& child)
{
    child.MarkMoved();
    StayAwake();
    MarkBoundChanged();
}

NiBound NiNode::ComputeWorldBound() const
{
    NiBound bound = NiAVObject::ComputeWorldBound();
    for (const auto& child : children)
        if (child)
            bound.Merge(child->GetWorldBound());
    return bound;
}

void NiNode::DisplayContents(NiRenderer& renderer, NiCamera& camera, unsigned planes)
{
    for (std::size_t i = 0; i < children.size(); ++i) // `PreDisplay` may attach and detach
        DisplayChild(children[i], renderer, camera, planes);
}

void NiNode::DisplayChild(NiAVObject* child, NiRenderer& renderer, NiCamera& camera, unsigned planes)
{
    if (!child || child->hidden)
        return;
    if (child->cullMark == renderer.GetCullMark()) {
        ++renderer.statistics.culledNodes;
        return;
    }
    // Displaying may detach the child and so drop the slot's reference.
    const NiPointer<NiAVObject> hold = child;
    child->Display(renderer, camera, planes);
}

void NiNode::Fields(NiStream& stream)
{
    NiAVObject::Fields(stream);
    stream.Links(children);
    if (!stream.IsLoading())
        return;
    for (const auto& child : children) {
        if (!child)
            continue;
        // Parent pointers are set here from the child links, so one that is already set means that
        // another slot has claimed the object.
        stream.Check(!child->parent, "an object hangs in two places");
        child->parent = this;
    }
    stream.Check(children.empty() || children.back(), "a node ends in an empty slot");
}

void NiNode::CopyMembers(const NiNode& original, NiCloneMap& copies)
{
    NiAVObject::CopyMembers(original, copies);
    children.resize(original.children.size());
    // `AttachChild` would append and so close the gaps; copying by index keeps the slot numbers.
    for (std::size_t i = 0; i < children.size(); ++i) {
        const NiAVObject* const child = original.children[i];
        const NiPointer<NiObject> copy = child ? child->CreateClone(copies) : nullptr;
        if (!copy)
            continue;
        children[i] = static_cast<NiAVObject*>(copy.Get());
        children[i]->parent = this;
    }
}

NI_CREATE_CLONE(NiNode)
