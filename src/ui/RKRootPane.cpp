#include "ui/RKRootPane.h"

#include <algorithm>

RKRootPane& g_kRootWindow = *new RKRootPane(RKObject::ID_ROOT_PANE);

RKRootPane::RKRootPane(std::int32_t id) : RKPane(id) { MakeRoot(); }

void RKRootPane::Clear() { hovered.clear(); }

// -- Mouse ------------------------------------------------------------------------------------------------------------------------

void RKRootPane::SetMouseOver(RKUIObject* object)
{
    deepest = std::max(deepest, depth);
    if (depth >= hovered.size())
        hovered.resize(depth + std::size_t{1});
    const ObjRef<RKUIObject> now = object, before = hovered[depth];
    if (now == before)
        return;
    hovered[depth] = now;
    if (before)
        before->MouseExited(now);
    if (now)
        now->MouseEntered(before);
}

bool RKRootPane::GrabMouse(RKUIObject* object)
{
    const auto found = std::find(hovered.begin(), hovered.end(), ObjRef<RKUIObject>(object));
    if (grabber || !object || found == hovered.end())
        return false;
    grabber = object;
    grabDepth = static_cast<std::uint16_t>(found - hovered.begin());
    return true;
}

bool RKRootPane::ReleaseMouse(const RKUIObject* object)
{
    if (!object || grabber != object)
        return false;
    grabber = nullptr;
    return true;
}

// -- Focus ------------------------------------------------------------------------------------------------------------------------

// Who hears of it may change the focus again. The rest of this story is then out of date.
void RKRootPane::UpdateTrueFocus(bool update)
{
    const ObjRef<RKUIObject> leaf = GetFocusLeaf(), old = trueFocus;
    if (leaf == old)
        return;
    if (old)
        old->LostTrueFocus(update);
    const ObjRef<RKUIObject> common = old ? old->GetCommonAncestor(leaf) : nullptr;
    trueFocus = leaf;
    for (RKUIObject* object = old; object && object != common; object = object->GetParent())
        object->LostTrueFocusPath(update);

    std::vector<ObjRef<RKUIObject>> path; // from the leaf up
    for (RKUIObject* object = leaf; object && object != common; object = object->GetParent())
        path.emplace_back(object);
    if (leaf && trueFocus == leaf)
        leaf->GotTrueFocus(update);
    for (std::size_t i = path.size(); i-- > 0 && trueFocus == leaf;)
        if (path[i])
            path[i]->GotTrueFocusPath(update);
}
