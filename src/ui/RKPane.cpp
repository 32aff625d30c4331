/*
 * Holds child objects in a list that runs from front to back, with at most one child as the focus.
 * Mouse events try the children from the front, drawing and layout go from the back, and keyboard,
 * gamepad and control events follow the focus. InsertChild and LoadChildren put children into the
 * list, and Unlink takes them out. Focus changes, events and layout can run scripts that destroy
 * or move objects, hence the ObjRef locals, which turn null on death, and the snapshots.
 */
#include "ui/RKPane.h"

#include "framework/input/RKIEvent.h"
#include "framework/objects/Ownership.h"
#include "framework/objects/Record.h"
#include "ui/RKRootPane.h"

#include <algorithm>
#include <utility>

RKPane::~RKPane() { RKPane::KillChildren(); }

// -- Iteration --------------------------------------------------------------------------------------------------------

std::vector<ObjRef<RKUIObject>> RKPane::Snapshot::all;

// Snapshots share one static vector, each from its own start. If an outer one holds 3 children
// from entry 0, one made during its loop begins at entry 3.
RKPane::Snapshot::Snapshot(const RKPane& pane_) : pane(&pane_), begin(all.size()), size(pane_.children.size())
{
    for (const RKUIObject* child : pane->children)
        all.emplace_back(child);
}

RKUIObject* RKPane::Snapshot::operator[](std::size_t i) const
{
    RKUIObject* child = all[begin + i];
    // Null stands for a child that has died or left the pane since, so callers must test each
    // result. The pane is only compared by address, which allows a loop to go on after its death.
    return child && child->GetParent() == pane ? child : nullptr;
}

// -- Children ---------------------------------------------------------------------------------------------------------

void RKPane::InsertChild(std::int32_t position, RKUIObject* child, float x, float y, bool update)
{
    // Taking in itself or one of its ancestors would close the tree into a ring.
    if (!child || child->IsOwned() || child == this || HasAncestor(child))
        return;
    // Leaves the old parent before the children are counted, because that parent may be this pane.
    if (RKPane* old = child->GetParent()) {
        child->SetParent(nullptr, false);
        old->ChildLeft();
    }
    const std::int32_t count = GetTrueNumChildren();
    // A negative position counts from the end: with 4 children, -1 becomes 3, just before the last
    // one. Values out of range end up at the front or the back.
    const std::int32_t index = std::clamp(position < 0 ? position + count : position, 0, count);
    children.insert(children.begin() + index, child);
    child->SetParent(this, false);
    // The child has to be in the list by now, as SetFocus ignores a stranger.
    if (!focus)
        SetFocus(child, false);
    child->SetPosition(x, y, false);
    if (IsBatchChildPolys())
        child->SetUseParentBatch(false);
    const ObjRef<RKPane> self = this;
    child->UpdateCompletelyVisible(); // widgets fit themselves into their window here, which runs scripts
    if (self && update)
        Layout();
}

void RKPane::RemoveChild(RKUIObject* child, bool update)
{
    if (RKPane::FindPos(child) < 0)
        return;
    child->SetParent(nullptr, true);
    if (update)
        Layout();
}

void RKPane::DeleteChild(RKUIObject* child, bool update)
{
    if (RKPane::FindPos(child) < 0)
        return;
    const ObjectInUse inUse(child);   // scripts may run when it loses the focus
    child->SetParent(nullptr, false); // the focus leaves it while it is still whole
    child->RequestDestroy();
    if (update)
        Layout();
}

void RKPane::KillChildren()
{
    // Clearing the focus first keeps Unlink from passing it to one doomed child after another.
    RKPane::SetFocus(nullptr, true);
    // The list is read anew each time, since scripts may change it. Unlink shortens it before the
    // child is destroyed.
    while (!children.empty()) {
        RKUIObject* child = children.front();
        const ObjectInUse inUse(child);
        Unlink(*child);
        child->RequestDestroy();
    }
}

// The way out of the list, whether the child moves on or dies. The focus passes on while the tree is still whole.
void RKPane::Unlink(RKUIObject& child)
{
    if (focus == &child)
        SetFocus(FindFocusable(&child), false);
    if (focus == &child)
        focus = nullptr; // a window passes `SetFocus` on
    // Searched only now, because the change of focus may have run scripts that altered the list.
    if (const auto found = std::find(children.begin(), children.end(), &child); found != children.end())
        children.erase(found);
    child.parent = nullptr;
}

RKUIObject* RKPane::FindFocusable(const RKUIObject* besides) const
{
    for (RKUIObject* child : children)
        if (child != besides && !child->IsNoFocus())
            return child;
    return nullptr;
}

// The list holds no null, so a null child gives -1 like any stranger.
std::int32_t RKPane::FindPos(const RKUIObject* child) const
{
    const auto found = std::find(children.begin(), children.end(), child);
    return found == children.end() ? -1 : static_cast<std::int32_t>(found - children.begin());
}

RKUIObject* RKPane::GetNextChild(const RKUIObject* child) const
{
    const std::int32_t index = RKPane::FindPos(child);
    return index < 0 ? nullptr : GetTrueNthChild(index + 1);
}

RKUIObject* RKPane::GetPrevChild(const RKUIObject* child) const
{
    const std::int32_t index = RKPane::FindPos(child);
    return index <= 0 ? nullptr : GetTrueNthChild(index - 1);
}

// -- Order of the children --------------------------------------------------------------------------------------------

bool RKPane::Reorder(const RKUIObject* child, std::int32_t steps)
{
    const std::int32_t from = RKPane::FindPos(child);
    if (from < 0)
        return false;
    const std::int32_t to = std::clamp(from + steps, 0, GetTrueNumChildren() - 1);
    if (from == to)
        return false;
    const auto first = children.begin() + std::min(from, to), last = children.begin() + std::max(from, to) + 1;
    // Shifts the children in between by one place. In A, B, C, D, moving A by 2 gives B, C, A, D,
    // and moving D by -2 gives A, D, B, C.
    std::rotate(first, from < to ? first + 1 : last - 1, last);
    return true;
}

void RKPane::MoveToFront(RKUIObject* child, bool update)
{
    Reorder(child, -LAST);
    // A stranger needs no check, as Reorder and SetFocus both ignore it.
    if (child)
        SetFocus(child, update);
}

void RKPane::MoveToBack(RKUIObject* child, bool update)
{
    Reorder(child, GetTrueNumChildren());
    // If the child is the only one that can take the focus, it is found again and keeps it.
    if (child && child == focus)
        SetFocus(FindFocusable(), update);
}

// A step passes the focus on, unless nobody else can take it.
void RKPane::MoveOneStep(RKUIObject* child, std::int32_t step, bool update)
{
    if (!Reorder(child, step))
        return;
    // When the child has the focus and nobody else can take it, neither branch applies and it
    // stays. A pane without a focus gives it to the moved child.
    if (RKUIObject* other = FindFocusable(child); other && focus == child)
        SetFocus(other, false);
    else if (!focus)
        SetFocus(child, false);
    if (update)
        Layout();
}

void RKPane::MoveTowardsFront(RKUIObject* child, bool update) { MoveOneStep(child, -1, update); }
void RKPane::MoveTowardsBack(RKUIObject* child, bool update) { MoveOneStep(child, 1, update); }

// -- Focus ------------------------------------------------------------------------------------------------------------

void RKPane::SetFocus(RKUIObject* child, bool update)
{
    // Null is let through and clears the focus.
    if (child && (RKPane::FindPos(child) < 0 || child == focus || child->IsNoFocus()))
        return;
    const ObjRef<RKPane> self = this;
    const ObjRef<RKUIObject> next = child;
    // The focus is empty while the old child is told, so a script that asks then does not find the
    // old one.
    if (RKUIObject* old = std::exchange(focus, nullptr))
        old->LostFocus(update); // a view runs a script then
    // The script may have destroyed this pane or the new child, or moved the child elsewhere, so
    // both are checked again.
    if (self && RKPane::FindPos(next) >= 0) {
        focus = next; // before it is told, for it may ask for the front, and so for the focus
        next->GotFocus(update);
    }
    g_kRootWindow.UpdateTrueFocus(update);
}

void RKPane::MoveFocus(std::int32_t steps, bool wrap, bool update)
{
    const std::int32_t count = GetTrueNumChildren();
    if (steps == 0 || count == 0)
        return;
    // Without a focus the count starts just outside the list, so a step of 1 reaches the first
    // child and a step of -1 the last.
    const std::int32_t from = focus ? RKPane::FindPos(focus) : steps > 0 ? -1 : count;
    const std::int64_t to = std::int64_t{from} + steps;
    // With 4 children, 4 wraps to 0 and -1 to 3; the added count makes up for the negative
    // remainder. The 64-bit sum cannot overflow.
    const std::int64_t index = wrap ? (to % count + count) % count : std::clamp<std::int64_t>(to, 0, count - 1);
    // A child that takes no focus is not skipped: SetFocus ignores it and the focus stays where it
    // was.
    SetFocus(children[static_cast<std::size_t>(index)], update);
}

RKUIObject* RKPane::GetFocusLeaf() { return focus ? focus->GetFocusLeaf() : this; }
std::int32_t RKPane::FocusHeight() { return focus ? focus->FocusHeight() + 1 : 0; }

// -- Input ------------------------------------------------------------------------------------------------------------

void RKPane::PassOn(RKEvent* event, RKUIObject* receiver)
{
    if (!receiver || !receiver->IsVisible())
        return;
    event->SetDestination(receiver);
    receiver->ProcessEvent(event);
}

// From the front: what a child has not handled goes on to those behind it, and then, handled or not, to the pane
// itself.
void RKPane::MouseHandler(RKEvent* event)
{
    auto* mouse = Cast<RKMouseEvent>(event);
    if (!mouse || !IsVisible() || !IsWithin(mouse->GetPoint()))
        return;
    const NiPoint2 point = mouse->GetPoint();
    const ObjRef<RKPane> self = this;

    g_kRootWindow.SetMouseOver(this);
    // Paired with LeaveChildren, so nothing between the two may return early.
    g_kRootWindow.EnterChildren();
    const Snapshot all(*this);
    for (std::size_t i = 0; i < all.GetSize() && !mouse->EventHandled(); ++i) {
        RKUIObject* child = all[i];
        if (!child || !child->IsWithin(point - child->GetPosition()))
            continue;
        // Each child gets the point relative to its own position: (50, 40) becomes (20, 30) for a
        // child at (30, 10).
        mouse->SetPoint(point - child->GetPosition());
        PassOn(mouse, child);
    }
    g_kRootWindow.LeaveChildren();

    // The pane's own handlers expect its coordinates, not those of the last child tried.
    mouse->SetPoint(point);
    if (self)
        CallNextHandler(event);
}

// Down to where the focus is; on the way back each pane may handle what was not.
void RKPane::KeyboardHandler(RKEvent* event)
{
    auto* input = Cast<RKIEvent>(event);
    if (!input)
        return;
    const ObjRef<RKPane> self = this;
    PassOn(event, focus);
    if (!self)
        return;
    // Marking the event keeps the pane's next handler from getting it, and also those of the panes
    // above, which test the same mark.
    if (IsAlwaysHandleEvents())
        input->SetHandled();
    if (!input->EventHandled())
        CallNextHandler(event);
}

// Unlike the keyboard handler, this one only passes events down and calls no next handler of the
// pane.
void RKPane::FocusHandler(RKEvent* event) { PassOn(event, GetFocus()); }

ClassHandlers RKPane::Handlers()
{
    return {
        On<&RKPane::MouseHandler>(ET_MOUSE, "RKPane::MouseHandler"),
        On<&RKPane::KeyboardHandler>(ET_KEYBOARD, "RKPane::KeyboardHandler"),
        On<&RKPane::FocusHandler>(ET_GAMEPAD, "RKPane::GamepadHandler"),
        On<&RKPane::FocusHandler>(FIRST_RK_CONTROL_MODULE_EVENT_TYPE, "RKPane::ControlHandler"),
    };
}

// -- States -----------------------------------------------------------------------------------------------------------

void RKPane::SetVisible(bool update)
{
    // The base class is told not to update, so that one layout at the end is enough. The batch
    // methods below do the same.
    RKUIObject::SetVisible(false);
    if (update)
        Layout();
}

void RKPane::PropagateVisibility()
{
    RKUIObject::PropagateVisibility();
    for (RKUIObject* child : children)
        child->PropagateVisibility();
}

void RKPane::SetUseParentBatch(bool update)
{
    RKUIObject::SetUseParentBatch(false);
    BatchChildren(true, update);
}

void RKPane::SetNotUseParentBatch(bool update)
{
    RKUIObject::SetNotUseParentBatch(false);
    BatchChildren(false, update);
}

void RKPane::SetBatchChildPolys(bool update)
{
    RKUIObject::SetBatchChildPolys(false);
    BatchChildren(true, update);
}

void RKPane::SetNotBatchChildPolys(bool update)
{
    RKUIObject::SetNotBatchChildPolys(false);
    BatchChildren(false, update);
}

void RKPane::BatchChildren(bool on, bool update)
{
    for (RKUIObject* child : children)
        on ? child->SetUseParentBatch(false) : child->SetNotUseParentBatch(false);
    if (update)
        Layout();
}

// -- Layout and drawing -----------------------------------------------------------------------------------------------

void RKPane::Layout()
{
    if (!IsCompletelyVisible())
        return;
    if (IsBatchChildPolys())
        RKPane::ReleaseQuads(); // newest first, which leaves no gaps in the batches
    const Snapshot all(*this);  // art may be loaded meanwhile, by scripts
    // From back to front, so the front child gets its quads last and ReleaseQuads, which starts at
    // the front, meets the newest first.
    for (std::size_t i = all.GetSize(); i-- > 0;)
        if (RKUIObject* child = all[i]; child && child->IsVisible())
            child->Layout();
}

void RKPane::ReleaseQuads()
{
    // A hidden child, such as the list of a closed menu, released its quads when it was hidden.
    for (RKUIObject* child : children)
        if (child->IsVisible())
            child->ReleaseQuads();
}

void RKPane::OffsetQuads(NiPoint2 delta)
{
    for (RKUIObject* child : children)
        child->OffsetQuads(delta);
}

void RKPane::ClipQuads(const RKRect& clip)
{
    for (RKUIObject* child : children)
        child->ClipQuads(clip);
}

void RKPane::Draw(NiRenderer& renderer)
{
    // A pane in its parent's batch is not drawn on its own, and neither are its children.
    if (!IsCompletelyVisible() || IsUseParentBatch())
        return;
    RKUIObject::Draw(renderer);
    // From the back, so that children in front are drawn over those behind.
    for (std::size_t i = children.size(); i-- > 0;)
        if (RKUIObject* child = children[i]; child->IsVisible() && !child->IsUseParentBatch())
            child->Draw(renderer);
}

// -- Saving -----------------------------------------------------------------------------------------------------------

void RKPane::Fields(Record& record)
{
    RKUIObject::Fields(record);
    if (record.IsSaving()) {
        RKFileStream& stream = record.GetStream();
        stream.WriteID(focus ? focus->GetObjID() : 0);
        // The count includes the empty places, since the load reads one flag for each.
        stream.WriteInt(GetTrueNumChildren());
        for (RKUIObject* child : children) {
            // An editor, which no load could make again, leaves an empty place.
            if (record.Flag(child->GetClass().create != nullptr) && !child->Serialize(stream))
                record.Fail();
        }
    } else if (record.IsLoading()) {
        LoadChildren(record);
    }
}

// A damaged record must not make a pane its own ancestor, nor nest panes until the stack is full.
void RKPane::LoadChildren(Record& record)
{
    constexpr std::size_t MOST_LEVELS = 200;
    // The panes whose children are being loaded now, outermost first. Finding this pane among them
    // means that the record nests it in itself.
    static std::vector<const RKPane*> underway;

    RKFileStream& stream = record.GetStream();
    if (underway.size() == MOST_LEVELS || std::find(underway.begin(), underway.end(), this) != underway.end()) {
        stream.Refuse();
        return;
    }
    underway.push_back(this);
    RKPane::KillChildren();
    const std::int32_t focusID = stream.ReadID();
    for (std::int32_t left = stream.ReadCount(1); left > 0 && record.IsOk(); --left) {
        if (!record.Flag(false))
            continue;
        auto* child = RKObject::LoadObject<RKUIObject>(stream);
        if (!child) {
            stream.Refuse();
            break;
        }
        if (child->GetParent())
            child->SetParent(nullptr, false);
        // Entered directly instead of through InsertChild, which would set positions and the focus
        // and could run scripts on a half-loaded tree.
        children.push_back(child);
        child->parent = this;
        // If no child has the saved ID, the focus stays null, as KillChildren left it.
        if (child->GetObjID() == focusID)
            focus = child;
    }
    // The break above leads here too; a pane left in the list would be refused at its next load.
    underway.pop_back();
}

void RKPane::Print(int level, int depth) const
{
    RKUIObject::Print(level, depth);
    if (depth == 0)
        return;
    // A depth of 0 prints the pane alone, 1 adds its children, and a negative depth has no limit.
    // The level stops at INT32_MAX instead of overflowing.
    for (const RKUIObject* child : children)
        child->Print(std::min(level, INT32_MAX - 1) + 1, depth < 0 ? depth : depth - 1);
}
