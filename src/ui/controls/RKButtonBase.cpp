#include "ui/controls/RKButtonBase.h"

#include "framework/CharacterCodes.h"
#include "framework/events/RKEventManager.h"
#include "framework/input/RKIEvent.h"
#include "framework/objects/Record.h"
#include "ui/RKRootPane.h"

void RKButtonBase::Send(const EventRef& event)
{
    if (event)
        g_kEventManager.AddEvent(event->Duplicate());
}

void RKButtonBase::ClearMouseDown(bool sendActivation)
{
    const ObjRef<RKButtonBase> self = this;
    SetNotSelected(true);
    g_kRootWindow.ReleaseMouse(this);
    if (sendActivation)
        SendActivationEvent(); // the game's buttons call handlers from here, which may delete them
    if (self)
        SendMouseUpEvent();
}

void RKButtonBase::SetDisabled(bool update)
{
    if (g_kRootWindow.ReleaseMouse(this))
        SetNotSelected(false);
    RKPane::SetDisabled(update);
}

// The Enter key will come up elsewhere. The mouse is grabbed, so its press goes on.
void RKButtonBase::LostTrueFocus(bool update)
{
    if (g_kRootWindow.GetMouseGrabOwner() != this)
        SetNotSelected(update);
}

// An enabled button handles all that happens over it, else one behind it would light up too.
void RKButtonBase::MouseHandler(RKEvent* event)
{
    auto* mouse = Cast<RKMouseEvent>(event);
    if (!mouse)
        return;
    const bool isHeld = g_kRootWindow.GetMouseGrabOwner() == this;
    if (!IsCompletelyVisible()) {
        if (isHeld) {
            SetNotSelected(true);
            g_kRootWindow.ReleaseMouse(this);
            mouse->SetHandled();
        }
        return;
    }
    if (!IsEnabled())
        return;
    const bool isInside = IsWithin(mouse->GetPoint());
    if (isInside) {
        g_kRootWindow.SetMouseOver(this);
        mouse->SetHandled();
    }

    // The middle button has the left one's bit and presses too.
    if (!mouse->IsButtonEvent() || !(mouse->GetButtonNum() & RKMouseEvent::MEF_BUTTON_LEFT))
        return;
    const bool isDown = mouse->GetFlags() & RKMouseEvent::MEF_BUTTON_DOWN;
    if (isHeld) {
        if (isDown)
            return;
        ClearMouseDown(isInside);
    } else if (isDown) {
        g_kRootWindow.GrabMouse(this);
        SetSelected(true);
        if (RKPane* pane = GetParent())
            pane->SetFocus(this, true);
        SendMouseDownEvent();
    } else {
        SetNotSelected(true);
    }
    mouse->SetHandled();
}

// Only a button that saw the key go down reacts when it comes up: the press may have belonged to another button, which
// opened this one's window.
void RKButtonBase::KeyboardHandler(RKEvent* event)
{
    auto* key = Cast<RKKeyboardEvent>(event);
    if (!key)
        return;
    if (key->GetUnicode() == WC_RETURN && IsEnabled()) {
        if (key->GetKeyState() == RKKeyboardEvent::KS_KEYDOWN) {
            SetSelected(true);
        } else if (key->GetKeyState() == RKKeyboardEvent::KS_KEYUP && IsSelected()) {
            SetNotSelected(true);
            SendActivationEvent();
        }
        key->SetHandled();
    }
    if (!key->EventHandled())
        CallNextHandler(event);
}

ClassHandlers RKButtonBase::Handlers()
{
    return {
        On<&RKButtonBase::MouseHandler>(ET_MOUSE, "RKButtonBase::MouseHandler"),
        On<&RKButtonBase::KeyboardHandler>(ET_KEYBOARD, "RKButtonBase::KeyboardHandler"),
    };
}

void RKButtonBase::Fields(Record& record)
{
    RKPane::Fields(record);
    activation.Fields(record);
    mouseDown.Fields(record);
    mouseUp.Fields(record);
}
