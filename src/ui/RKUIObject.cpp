/*
 * Keeps a widget's place in the tree, its bounds and its state flags, and holds the default
 * reactions to mouse and keys. Bounds are relative to the parent pane; screen positions and clip
 * rectangles come from walking up the parents. Setters of bounds and visibility call `Layout` only
 * when `update` asks for it, so several changes can share one layout. True focus and the object
 * under the mouse are kept by `g_kRootWindow`, which this code asks and informs.
 */
#include "ui/RKUIObject.h"

#include "framework/RKTraceBlock.h"
#include "framework/input/RKIEvent.h"
#include "framework/objects/Record.h"
#include "ui/RKRootPane.h"
#include "ui/RKUIModule.h"

RKUIObject::~RKUIObject()
{
    if (RKPane* pane = GetParent()) {
        pane->Unlink(*this);
        pane->ChildLeft();
    }
}

// -- The tree ---------------------------------------------------------------------------------------------------------

RKPane* RKUIObject::GetParent() const { return parent; }

void RKUIObject::MakeRoot()
{
    isRoot = true;
    bounds = {0, 0, 1, 1};
    PropagateVisibility();
}

void RKUIObject::SetParent(RKPane* newParent, bool update)
{
    // A pane that is this object or lies in it would close a circle, and walks up the parents
    // would never end.
    if (IsOwned() || (newParent && (newParent == this || newParent->HasAncestor(this))))
        return;
    if (RKPane* old = GetParent(); old && old != newParent)
        old->Unlink(*this);
    parent = newParent;
    // Without a pane nothing can be seen. With one, complete visibility stays as it was and the
    // caller has to update it.
    if (!newParent) {
        ReleaseQuads();
        PropagateVisibility();
    } else if (newParent->IsUseParentBatch()) {
        SetUseParentBatch(false);
    }
    if (update)
        Layout();
}

RKPane* RKUIObject::GetConceptualParent() const
{
    RKPane* pane = GetParent();
    // Stops below the root, so the root is the answer only for an object that lies directly in it.
    while (pane && pane->IsSkipParent() && pane->GetParent() && !pane->GetParent()->IsRoot())
        pane = pane->GetParent();
    return pane;
}

RKUIObject* RKUIObject::GetCommonAncestor(RKUIObject* other)
{
    RKUIObject* own = this;
    // Climbs from this object until it meets `other` or something above it. An ancestor and its
    // descendant give the ancestor itself; separate trees give null.
    while (own && other && own != other && !other->HasAncestor(own))
        own = own->GetParent();
    return other ? own : nullptr;
}

bool RKUIObject::HasAncestor(const RKUIObject* pane) const
{
    const RKUIObject* above = GetParent();
    while (above && above != pane)
        above = above->GetParent();
    return above;
}

// -- Position and size ------------------------------------------------------------------------------------------------

void RKUIObject::SetBounds(const RKRect& rect, bool update)
{
    SetPosition(rect.left, rect.top, false);
    Resize(rect.width, rect.height, false);
    if (update)
        Layout();
}

void RKUIObject::SetPosition(float x, float y, bool update)
{
    const NiPoint2 position = RKUIModule::PixelAlignPoint({x, y});
    if ((update || position != GetPosition()) && MoveTo(position) && update)
        Layout();
}

void RKUIObject::Move(float dx, float dy, bool update)
{
    // The step is rounded, not the sum: at 1000 pixels across, steps of 0.0004 are 0.4 pixel each
    // and never add up.
    if (MoveTo(GetPosition() + RKUIModule::PixelAlignPoint({dx, dy})) && update)
        Layout();
}

// Moves the quads along where that is enough and returns false; true means that the caller has to
// lay the object out.
bool RKUIObject::MoveTo(NiPoint2 position)
{
    const NiPoint2 delta = position - GetPosition();
    const RKPane* pane = GetParent();
    if (!IsVisible() || !pane) {
        bounds.SetPosition(position);
        return isRoot;
    }

    // In the pane's frame, where what fills it to the last pixel is found to lie inside.
    const RKRect view = pane->GetClipRect() - pane->GetPosition();
    // Only an object wholly in view has its quads in full; one that was cut off needs a layout to
    // get the rest back.
    const bool wasInView = view.GetContainment(bounds) == RKRect::COMPLETELY_WITHIN_RECT;
    bounds.SetPosition(position);
    if (!wasInView)
        return true;
    // Shift first, then cut to the new place. In a pane 0.5 wide, an object 0.2 wide going from
    // 0.1 to 0.4 is cut at 0.5, and its next move asks for a layout.
    OffsetQuads(delta);
    if (view.GetContainment(bounds) != RKRect::COMPLETELY_WITHIN_RECT)
        ClipQuads(GetScreenClipRect());
    return false;
}

void RKUIObject::Resize(float width, float height, bool update)
{
    bounds.width = RKUIModule::PixelAlignValue(width, true);
    bounds.height = RKUIModule::PixelAlignValue(height, false);
    if (update)
        Layout();
}

void RKUIObject::AlignTo(const RKUIObject* other, std::int32_t ownCorner, std::int32_t otherCorner, bool update)
{
    const auto cornerOf = [](const RKRect& rect, std::int32_t corner) {
        const bool right = corner == ALIGN_UR || corner == ALIGN_BR, bottom = corner == ALIGN_BL || corner == ALIGN_BR;
        return NiPoint2{right ? rect.GetRight() : rect.left, bottom ? rect.GetBottom() : rect.top};
    };
    const auto onScreen = [](const RKUIObject& object) {
        const NiPoint2 corner = object.GetScreenOffset();
        return RKUIModule::PixelAlignRect({corner.x, corner.y, object.GetWidth(), object.GetHeight()});
    };
    if (other) {
        // Taken on the screen, so the two may lie in different panes. From an own corner at (0.1,
        // 0.1) to one at (0.6, 0.4) the step is (0.5, 0.3).
        const NiPoint2 way = cornerOf(onScreen(*other), otherCorner) - cornerOf(onScreen(*this), ownCorner);
        Move(way.x, way.y, update);
    } else if (const RKPane* pane = GetParent()) {
        // This rectangle spans the possible positions, not the pane: with a pane 0.5 wide and an
        // object of 0.2, a right corner gives x = 0.3. `otherCorner` has no effect here.
        const NiPoint2 corner =
            cornerOf({0, 0, pane->GetWidth() - GetWidth(), pane->GetHeight() - GetHeight()}, ownCorner);
        SetPosition(corner.x, corner.y, update);
    }
}

bool RKUIObject::IsWithin(NiPoint2 point) const
{
    return point.x >= 0 && point.x <= bounds.width && point.y >= 0 && point.y <= bounds.height;
}

NiPoint2 RKUIObject::GetScreenOffset() const
{
    NiPoint2 corner = GetPosition();
    for (const RKPane* pane = GetParent(); pane; pane = pane->GetParent())
        corner = corner + pane->GetPosition();
    return corner;
}

RKRect RKUIObject::GetClipRect() const
{
    const RKPane* pane = GetParent();
    if (bounds.width == 0 || bounds.height == 0 || (!pane && !isRoot) || !(flags & RKUIO_COMPLETELY_VISIBLE))
        return {};
    RKRect visible = bounds;
    NiPoint2 corner; // of the pane, relative to that in which the object lies
    // Each pane is brought into the object's frame. If its pane lies at 0.2 in one that is 0.5
    // wide, the outer one spans -0.2 to 0.3 there, and an object from 0.1 to 0.4 is cut to a width
    // of 0.2.
    for (; pane; pane = pane->GetParent()) {
        visible.ClipTo({corner.x, corner.y, pane->GetWidth(), pane->GetHeight()});
        corner = corner - pane->GetPosition();
    }
    return visible;
}

RKRect RKUIObject::GetScreenClipRect() const
{
    const RKPane* pane = GetParent();
    return pane ? GetClipRect() + pane->GetScreenOffset() : GetClipRect();
}

// -- States -----------------------------------------------------------------------------------------------------------

#define PLAIN_STATE(flag, Set, Clear)                                                                                  \
    void RKUIObject::Set(bool update) { SetFlag(flag, true), StateSet(flag, update); }                                 \
    void RKUIObject::Clear(bool update) { SetFlag(flag, false), StateSet(flag, update); }
// `StateSet` runs after the change, and also when the flag already had that value.
PLAIN_STATE(RKUIO_ENABLED, SetEnabled, SetDisabled)
PLAIN_STATE(RKUIO_SELECTED, SetSelected, SetNotSelected)
PLAIN_STATE(RKUIO_HIGHLIGHTED, SetHighlighted, SetNotHighlighted)
PLAIN_STATE(RKUIO_EXCLUSIVE, SetExclusive, SetNotExclusive)
#undef PLAIN_STATE

bool RKUIObject::IsCompletelyEnabled() const
{
    const RKUIObject* object = this;
    while (object && object->IsEnabled())
        object = object->GetParent();
    return !object;
}

void RKUIObject::SetVisible(bool update)
{
    if (IsVisible())
        return;
    SetFlag(RKUIO_VISIBLE, true);
    // Before the layout, because `GetClipRect` is empty for what is not completely visible.
    PropagateVisibility();
    if (update)
        Layout();
}

void RKUIObject::SetNotVisible(bool update)
{
    if (!IsVisible())
        return;
    SetFlag(RKUIO_VISIBLE, false);
    PropagateVisibility();
    ReleaseQuads();
    if (RKPane* pane = GetParent(); pane && pane->GetFocus() == this) // a window's interior stays its focus child
        pane->SetFocus(nullptr, update);
    if (update)
        Layout();
}

void RKUIObject::PropagateVisibility()
{
    const RKPane* pane = GetParent();
    // Looks only one pane up, so a pane has to be updated before its children.
    SetFlag(RKUIO_COMPLETELY_VISIBLE, IsVisible() && (isRoot || (pane && pane->IsCompletelyVisible())));
}

void RKUIObject::SetUseParentBatch(bool update)
{
    // Dropped before the flag changes, since from then on `GetBatchList` leads to a pane's list.
    ForgetBatches();
    SetFlag(RKUIO_BATCH_CHILD_POLYS, false);
    SetFlag(RKUIO_USE_PARENT_BATCH, true);
    if (update)
        Layout();
}

void RKUIObject::SetNotUseParentBatch(bool update)
{
    SetFlag(RKUIO_USE_PARENT_BATCH, false);
    if (update)
        Layout();
}

void RKUIObject::SetBatchChildPolys(bool update)
{
    // The two batch flags exclude each other: a setter that turns one on turns the other off.
    SetFlag(RKUIO_USE_PARENT_BATCH, false);
    SetFlag(RKUIO_BATCH_CHILD_POLYS, true);
    if (update)
        Layout();
}

void RKUIObject::SetNotBatchChildPolys(bool update)
{
    SetFlag(RKUIO_BATCH_CHILD_POLYS, false);
    if (update)
        Layout();
}

// -- Focus and mouse --------------------------------------------------------------------------------------------------

// A window passes `GetFocus` on to the pane inside it, which is the window's own focus child.
bool RKUIObject::HasFocus() const
{
    const RKPane* pane = GetParent();
    return pane && pane->RKPane::GetFocus() == this;
}

bool RKUIObject::HasTrueFocus() const { return g_kRootWindow.GetTrueFocus() == this; }

bool RKUIObject::IsInTrueFocusPath() const
{
    const RKUIObject* leaf = g_kRootWindow.GetTrueFocus();
    return leaf && (leaf == this || leaf->HasAncestor(this));
}

// Of a pane's children only one is highlighted: that under the mouse, or else the one that gets the keys.
void RKUIObject::MouseEntered(RKUIObject*)
{
    const RKPane* pane = GetParent();
    if (RKUIObject* focused = pane ? pane->RKPane::GetFocus() : nullptr; focused && focused != this)
        focused->SetNotHighlighted(true);
    SetHighlighted(true);
}

void RKUIObject::MouseExited(RKUIObject*)
{
    const RKPane* pane = GetParent();
    // The focus child keeps its highlight while it is in the true focus path. Another one loses
    // it, and it returns to the focus child.
    if (!pane || !IsInTrueFocusPath())
        SetNotHighlighted(true);
    if (RKUIObject* focused = pane ? pane->RKPane::GetFocus() : nullptr; focused && focused->IsInTrueFocusPath())
        focused->SetHighlighted(true);
}

void RKUIObject::MouseHandler(RKEvent* event)
{
    auto* mouse = Cast<RKMouseEvent>(event);
    if (!mouse)
        return;
    if (IsWithin(mouse->GetPoint()))
        g_kRootWindow.SetMouseOver(this);
    // A press gives the focus wherever it lies, also outside the object while that has grabbed the
    // mouse.
    if (RKPane* pane = GetParent(); pane && mouse->GetFlags() & RKMouseEvent::MEF_BUTTON_DOWN)
        pane->SetFocus(this, true);
    if (IsAlwaysHandleEvents())
        mouse->SetHandled();
}

void RKUIObject::KeyboardHandler(RKEvent* event)
{
    if (auto* input = Cast<RKIEvent>(event); input && IsAlwaysHandleEvents())
        input->SetHandled();
}

ClassHandlers RKUIObject::Handlers()
{
    return {
        On<&RKUIObject::MouseHandler>(ET_MOUSE, "RKUIObject::MouseHandler"),
        On<&RKUIObject::KeyboardHandler>(ET_KEYBOARD, "RKUIObject::KeyboardHandler"),
    };
}

// -- Layout and drawing -----------------------------------------------------------------------------------------------

void RKUIObject::Draw(NiRenderer& renderer) { batches.Draw(renderer); }

void RKUIObject::ForgetBatches()
{
    ReleaseQuads();
    batches.Clear();
}

RKIconBatchList* RKUIObject::GetBatchList()
{
    RKUIObject* object = this;
    // Climbs to the first object that keeps its own batches; null when the chain ends before one
    // is found.
    while (object && object->IsUseParentBatch())
        object = object->GetParent();
    return object ? &object->batches : nullptr;
}

void RKUIObject::Print(int level, int depth) const
{
    RKEventHandlerObject::Print(level, depth);
    const RKTraceBlock trace(RKTraceBlock::INTERFACE, "\n%sBounds(%f, %f, %f, %f) : Size(%f, %f)\n",
                             GetIndentString(level).c_str(), GetLeft(), GetTop(), GetRight(), GetBottom(), GetWidth(),
                             GetHeight());
}

void RKUIObject::Fields(Record& record)
{
    RKEventHandlerObject::Fields(record);
    // A pane gives its children their parent when it has read them, so the ID counts for others only: pointers and the
    // like.
    if (isRoot || GetParent()) {
        // On a load the ID read is dropped, because the parent is already set.
        std::int32_t parentID = isRoot ? -1 : parent.GetID();
        record.Values(parentID);
    } else {
        record.NeededRef(parent);
    }
    bounds.Fields(record);
    record.Values(flags);
}
