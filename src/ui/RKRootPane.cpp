/*
 * Receives the input for the whole screen and sends it down the widget tree, while keeping the
 * state that exists once: pointer, mouse grab, hover trail and true focus. A mouse event first
 * moves the pointer, then goes to the grabber or else down the tree, where objects report
 * themselves through `SetMouseOver` at the current `depth`. The pointer and the frame rate text
 * have the root as parent but are no children of it, so layout and drawing treat them separately.
 * A load clears this state, reads it anew and ends in `FinishLoad`.
 */
#include "ui/RKRootPane.h"

#include "framework/input/RKIEvent.h"
#include "framework/input/RKInputManager.h"
#include "framework/objects/Record.h"
#include "platform/Clock.h"
#include "platform/Format.h"
#include "platform/debug/DebugOutput.h"
#include "ui/controls/RKIcon.h"
#include "ui/drawing/RKIconManager.h"
#include "ui/text/RKParagraph.h"

#include <algorithm>

RKRootPane& g_kRootWindow = *new RKRootPane(RKObject::ID_ROOT_PANE);

RKRootPane::RKRootPane(std::int32_t id) : RKPane(id) { MakeRoot(); }
RKRootPane::~RKRootPane() = default;

void RKRootPane::Clear()
{
    cursor = {};
    savedCursors.clear();
    showCount = 0;
    trueFocus = grabber = nullptr;
    hovered.clear();
    HideFPS();
}

void RKRootPane::ForgetAll()
{
    KillChildren();
    Clear();
}

// -- Pointer ----------------------------------------------------------------------------------------------------------

NiPoint2 RKRootPane::Cursor::GetHotSpot() const
{
    // The share of the icon's size, per axis. Alignment 0x20001 on an icon 0.04 wide is horizontal
    // centre and top, so the hot spot is (0.02, 0).
    const auto part = [](std::int32_t way, std::int32_t near, std::int32_t centre) {
        return way == near ? 0.0f : way == centre ? 0.5f : 1.0f;
    };
    return {icon->GetWidth() * part(alignment & MCPP_HORIZONTAL_MASK, MCPP_HORIZONTAL_LEFT, MCPP_HORIZONTAL_CENTER),
            icon->GetHeight() * part(alignment & MCPP_VERTICAL_MASK, MCPP_VERTICAL_TOP, MCPP_VERTICAL_CENTER)};
}

NiPoint2 RKRootPane::GetMousePoint() const
{
    // Undoes `PlaceCursor`, so it holds only while icon, size and alignment are those of the
    // placing; callers ask before they change them.
    return cursor.icon ? cursor.icon->GetPosition() + cursor.GetHotSpot() : g_kInputManager.GetMousePos();
}

void RKRootPane::PlaceCursor(NiPoint2 mousePoint)
{
    if (!cursor.icon)
        return;
    const NiPoint2 corner = mousePoint - cursor.GetHotSpot();
    cursor.icon->SetPosition(corner.x, corner.y, true);
}

// As large as its artwork is on this screen.
void RKRootPane::FitCursor(NiPoint2 mousePoint)
{
    if (!cursor.icon)
        return;
    // Size comes before place, because the hot spot depends on it. Starting from the artwork each
    // time keeps `scale` from compounding over repeated layouts.
    cursor.icon->SizeToArtwork(false);
    if (cursor.scale != 1)
        cursor.icon->Resize(cursor.icon->GetWidth() * cursor.scale, cursor.icon->GetHeight() * cursor.scale, false);
    PlaceCursor(mousePoint);
    cursor.icon->Layout();
}

void RKRootPane::ShowCursor(bool on, bool update)
{
    if (cursor.icon)
        on ? cursor.icon->SetVisible(update) : cursor.icon->SetNotVisible(update);
}

void RKRootPane::SetMouseCursor(const char* iconGroup, std::int32_t iconNumber, std::int32_t alignment, float scale)
{
    const NiPoint2 mousePoint = GetMousePoint();
    const bool isShown = showCount > 0 || (cursor.icon && cursor.icon->IsVisible());
    auto icon = std::make_unique<RKIcon>(iconGroup, iconNumber);
    icon->SetParent(this, false);
    cursor = {std::move(icon), alignment, scale};
    // `SetParent` leaves complete visibility as it was when it is given a pane, so it is worked
    // out here.
    cursor.icon->UpdateCompletelyVisible();
    ShowCursor(isShown, false);
    FitCursor(mousePoint);
}

void RKRootPane::SetCursorVisible(bool show, bool update)
{
    // Kept even without an icon, for the next one. From 1, hide, hide, show ends at 0 and the
    // pointer stays hidden; one more show brings it back.
    showCount += show ? 1 : -1;
    ShowCursor(showCount > 0, update);
}

void RKRootPane::PushCursor(const char* iconGroup, std::int32_t iconNumber, std::int32_t alignment, float scale)
{
    // With `cursor` emptied, `SetMouseCursor` takes the point from the input manager and
    // visibility from the count alone.
    savedCursors.push_back(std::exchange(cursor, {}));
    SetMouseCursor(iconGroup, iconNumber, alignment, scale);
}

void RKRootPane::PopCursor()
{
    if (savedCursors.empty())
        return;
    const NiPoint2 mousePoint = GetMousePoint();
    // While A is the pointer, a push of B saves A and a push of C saves B; the first pop returns
    // A, the second B.
    cursor = std::move(savedCursors.front());
    savedCursors.erase(savedCursors.begin());
    ShowCursor(showCount > 0, false);
    // `Layout` passes over saved pointers and `ReleaseQuads` may have emptied them, so size and
    // quads are made afresh.
    FitCursor(mousePoint);
}

// -- Mouse ------------------------------------------------------------------------------------------------------------

void RKRootPane::SetMouseOver(RKUIObject* object)
{
    deepest = std::max(deepest, depth);
    if (depth >= hovered.size())
        hovered.resize(depth + std::size_t{1});
    const ObjRef<RKUIObject> now = object, before = hovered[depth];
    if (now == before)
        return;
    // Stored before the callbacks, so that one of them asking what is under the mouse gets the new
    // answer.
    hovered[depth] = now;
    if (before)
        before->MouseExited(now);
    if (now)
        now->MouseEntered(before);
}

RKUIObject* RKRootPane::GetObjectUnderMouse() const
{
    const auto found =
        std::find_if(hovered.rbegin(), hovered.rend(), [](const ObjRef<RKUIObject>& object) { return object; });
    return found != hovered.rend() && (*found)->IsCompletelyVisible() ? found->Get() : nullptr;
}

bool RKRootPane::GrabMouse(RKUIObject* object)
{
    const auto found = std::find(hovered.begin(), hovered.end(), ObjRef<RKUIObject>(object));
    if (grabber || !object || object == this || found == hovered.end())
        return false;
    grabber = object;
    // The index in `hovered` is the depth at which the grabber will report itself while it gets
    // the events directly.
    grabDepth = static_cast<std::uint16_t>(found - hovered.begin());
    return true;
}

bool RKRootPane::ReleaseMouse(const RKUIObject* object)
{
    // Without the test for null, such a call would succeed whenever nobody has the mouse.
    if (!object || grabber != object)
        return false;
    grabber = nullptr;
    return true;
}

void RKRootPane::MouseHandler(RKEvent* event)
{
    auto* mouse = Cast<RKMouseEvent>(event);
    if (!mouse || !IsVisible())
        return;
    const NiPoint2 point = mouse->GetPoint();
    PlaceCursor(point);

    if (RKUIObject* owner = grabber) {
        const bool wasShown = owner->IsCompletelyVisible();
        const NiPoint2 inOwner = point - owner->GetScreenOffset();
        depth = grabDepth;
        // The owner's handler reports only a mouse inside it, so leaving is reported here.
        if (!owner->IsWithin(inOwner))
            SetMouseOver(nullptr);
        mouse->SetPoint(inOwner);
        mouse->SetDestination(owner);
        owner->ProcessEvent(mouse);
        // Back to screen coordinates, since the event may yet go down the tree.
        mouse->SetPoint(point);
        // One that was hidden lets go now, and the event is for others.
        if (wasShown || grabber || mouse->EventHandled())
            return;
    }

    depth = deepest = 0;
    CallNextHandler(event);
    // The mouse has left what lies deeper.
    for (depth = static_cast<std::uint16_t>(deepest + 1); depth < hovered.size(); ++depth)
        SetMouseOver(nullptr);
}

void RKRootPane::KeyHandler(RKEvent* event)
{
    auto* input = Cast<RKIEvent>(event);
    // Keys are offered to the visible children, front to back, until one handles them; the root's
    // focus child gets no preference here.
    const Snapshot all(*this);
    for (std::size_t i = 0; input && i < all.GetSize() && !input->EventHandled(); ++i)
        PassOn(event, all[i]);
}

ClassHandlers RKRootPane::Handlers()
{
    return {
        On<&RKRootPane::MouseHandler>(ET_MOUSE, "RKRootPane::MouseHandler"),
        On<&RKRootPane::KeyHandler>(ET_KEYBOARD, "RKRootPane::KeyboardHandler"),
        On<&RKRootPane::KeyHandler>(ET_GAMEPAD, "RKRootPane::GamepadHandler"),
    };
}

// -- Focus ------------------------------------------------------------------------------------------------------------

// A focus callback may change the focus again, which makes the rest of this function obsolete.
void RKRootPane::UpdateTrueFocus(bool update)
{
    const ObjRef<RKUIObject> leaf = GetFocusLeaf(), old = trueFocus;
    if (leaf == old)
        return;
    // Sent while `trueFocus` is still the old object, so `HasTrueFocus` holds during the call.
    if (old)
        old->LostTrueFocus(update);
    // What lies above both stays in the path and hears nothing. From a button in a group of a
    // window to a list of that window, button and group lose the path and the list gains it.
    const ObjRef<RKUIObject> common = old ? old->GetCommonAncestor(leaf) : nullptr;
    trueFocus = leaf;
    for (ObjRef<RKUIObject> object = old; object && object != common; object = object ? object->GetParent() : nullptr)
        object->LostTrueFocusPath(update);

    // Gathered before the callbacks below run, since one may rearrange the tree; it is then walked
    // from the top down.
    std::vector<ObjRef<RKUIObject>> path; // from the leaf up
    for (RKUIObject* object = leaf; object && object != common; object = object->GetParent())
        path.emplace_back(object);
    if (leaf && trueFocus == leaf)
        leaf->GotTrueFocus(update);
    for (std::size_t i = path.size(); i-- > 0 && trueFocus == leaf;)
        if (path[i])
            path[i]->GotTrueFocusPath(update);
}

// -- Frames a second --------------------------------------------------------------------------------------------------

void RKRootPane::ShowFPS()
{
    if (fpsText)
        return;
    auto text = std::make_unique<RKParagraph>("0:0");
    text->SetParent(this, false);
    fpsText = std::move(text);
    fpsText->UpdateCompletelyVisible();
    LayoutFPS();
}

// One pixel away from the lower left corner.
void RKRootPane::LayoutFPS()
{
    if (!fpsText)
        return;
    fpsText->RecalcBounds(false);
    const float pixelX = g_kIconManager.ToScreenWidth(1), pixelY = g_kIconManager.ToScreenHeight(1);
    fpsText->SetPosition(pixelX, 1 - fpsText->GetHeight() - pixelY, false);
    fpsText->Layout();
}

void RKRootPane::HideFPS() { fpsText.reset(); }

bool RKRootPane::FrameCounter::CountFrame(std::uint32_t milliseconds)
{
    passed += milliseconds;
    ++frames;
    if (passed <= length)
        return false;
    // `passed` exceeds `length` here, so it is never zero. Frames of 20 ms against 500: the 26th
    // brings 520, and 26 * 1000 / 520 gives 50.
    rate = frames * 1000 / passed;
    passed = frames = 0;
    return true;
}

void RKRootPane::UpdateFPS()
{
    // The unsigned difference stays right when the clock wraps: from 0xFFFFFFF6 to 5 is 15 ms.
    const std::uint32_t now = Clock::Milliseconds(), step = now - std::exchange(lastTick, now);
    bool isNew = false;
    // `|=` lets each counter count the frame even after one has a new rate; `||` would skip the
    // rest.
    for (FrameCounter& counter : counters)
        isNew |= counter.CountFrame(step);
    if (isNew && fpsText)
        fpsText->SetString(Format("%u : %u : %u", counters[0].rate, counters[1].rate, counters[2].rate));
}

// -- Layout and drawing -----------------------------------------------------------------------------------------------

void RKRootPane::Layout()
{
    RKPane::Layout();
    LayoutFPS();
    FitCursor(GetMousePoint());
}

// Called when the art is about to change.
void RKRootPane::ReleaseQuads()
{
    RKPane::ReleaseQuads();
    if (cursor.icon)
        cursor.icon->ReleaseQuads();
    for (const Cursor& saved : savedCursors)
        if (saved.icon)
            saved.icon->ReleaseQuads();
}

void RKRootPane::Draw(NiRenderer& renderer)
{
    RKPane::Draw(renderer);
    if (fpsText)
        fpsText->Draw(renderer);
    if (cursor.icon && cursor.icon->IsVisible())
        cursor.icon->Draw(renderer);
}

// -- Saving -----------------------------------------------------------------------------------------------------------

void RKRootPane::Cursor::Fields(Record& record)
{
    record.Owned(icon);
    record.Values(alignment, scale);
}

void RKRootPane::Fields(Record& record)
{
    RKPane::Fields(record);
    cursor.Fields(record);
    record.Values(showCount);
    record.List(savedCursors, [&record](Cursor& saved) { saved.Fields(record); });
    record.Ref(trueFocus);
    record.Ref(grabber);
    record.Values(depth, deepest, grabDepth);
    record.List(hovered, [&record](ObjRef<RKUIObject>& object) { record.Ref(object); }, 4);
    if (record.IsFixingUp())
        AddPostLoadFunction([self = ObjRef<RKRootPane>(this)] {
            if (self)
                self->FinishLoad();
            return true;
        });
}

// Runs after all other fix-ups.
void RKRootPane::FinishLoad()
{
    UpdateCompletelyVisible();
    if (cursor.icon && !g_kIconManager.GetIconGroup(cursor.icon->GetIconGroupName()))
        cursor.icon.reset(); // the content no longer has it
    PlaceCursor(g_kInputManager.GetMousePos());
    trueFocus = nullptr; // the focused object gets its callback again
    UpdateTrueFocus(false);
    ReleaseQuads();
    Layout();
}

bool RKRootPane::UnSerialize(RKFileStream& stream)
{
    // Present pointers, grab and hover entries must not outlast the load, so they go first; after
    // a stream error the half-read children go too.
    Clear();
    const bool ok = RKPane::UnSerialize(stream);
    if (stream.GetError()) {
        ForgetAll();
        DebugOutput("The saved interface is damaged; it stays empty.\n");
    }
    return ok;
}
