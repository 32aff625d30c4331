/*
 * Decides which mouse, key and select-option events a menu acts on itself and which go on to the
 * pane that holds its items. A press is remembered until its release: the mouse grab does this for
 * the mouse, the selected state for the Return key. These handlers consume a select or close event
 * by clearing its destination, which is how a menu learns that something inside it has already
 * dealt with a close request.
 */
#include "widgets/HXMenu.h"
#include "framework/CharacterCodes.h"
#include "framework/EventTypes.h"
#include "framework/events/HandlerRegistry.h"
#include "framework/input/RKIEvent.h"
#include "ui/RKRootPane.h"
#include "widgets/HXSubPane.h"
#include "widgets/KeyboardBinding.h"

ClassHandlers HXMenu::Handlers()
{
    return {
        On<&HXMenu::MouseHandler>(ET_MOUSE, "HXMenu::MouseHandler"),
        On<&HXMenu::KeyboardHandler>(ET_KEYBOARD, "HXMenu::KeyboardHandler"),
        On<&HXMenu::HandleSelectOption>(ET_INPUT_PRE_SELECT_OPTION, "HXMenu::HandleSelectOption"),
        On<&HXMenu::HandleSelectOption>(ET_INPUT_SELECT_OPTION, "HXMenu::HandleSelectOption"),
        On<&HXMenu::HandleSelectOption>(ET_INPUT_CLOSE_MENU, "HXMenu::HandleSelectOption"),
    };
}

void HXMenu::PassToInterior(RKEvent* event)
{
    if (RKPane* interior = GetSubPane()) {
        event->SetDestination(interior);
        interior->ProcessEvent(event);
    }
}

// -- Mouse ------------------------------------------------------------------------------------------------------------

bool HXMenu::RouteMouse(RKMouseEvent& mouse)
{
    const bool isHeld = g_kRootWindow.GetMouseGrabOwner() == this;
    bool isForMenu = false;
    if (mouse.IsButtonEvent() && (mouse.GetButtonNum() & RKMouseEvent::MEF_BUTTON_LEFT)) {
        g_kRootWindow.SetMouseOver(this);
        const RKPane* interior = GetSubPane();
        // While the menu holds the grab, a release counts as its own even over the interior, or
        // the grab would stay. The interior tests points in its own coordinates: y 50 in the menu
        // is y 20 in an interior placed at 30.
        isForMenu = isHeld || !interior || !interior->IsWithin(mouse.GetPoint() - interior->GetPosition());
    }
    if (!isForMenu && !isHeld)
        CallNextHandler(&mouse);
    mouse.SetHandled();
    return isForMenu;
}

void HXMenu::MouseHandler(RKEvent* event)
{
    auto* mouse = Cast<RKMouseEvent>(event);
    if (!mouse)
        return;
    // A menu hidden or disabled during a press no longer reaches the release code below, so the
    // grab and the selection are dropped here.
    if (!IsCompletelyVisible() || !IsEnabled()) {
        if (g_kRootWindow.ReleaseMouse(this))
            SetNotSelected();
        CallNextHandler(event);
        mouse->SetHandled();
        return;
    }
    if (!RouteMouse(*mouse))
        return;
    if (mouse->GetFlags() & RKMouseEvent::MEF_BUTTON_DOWN) {
        g_kRootWindow.GrabMouse(this);
        SetSelected();
        return;
    }
    g_kRootWindow.ReleaseMouse(this);
    SetNotSelected();
    if (RKRect(0, 0, GetWidth(), GetTitleBarHeight()).IsWithin(mouse->GetX(), mouse->GetY()))
        HandleClick();
}

// -- Keys -------------------------------------------------------------------------------------------------------------

void HXMenu::KeyboardHandler(RKEvent* event)
{
    auto* key = Cast<RKKeyboardEvent>(event);
    if (!key || !IsEnabled())
        return;
    if (key->GetUnicode() == WC_RETURN && !IsOpened()) {
        key->SetHandled();
        // Only a menu that saw the key go down acts on its release. The press may have answered a dialog.
        if (key->GetKeyState() == RKKeyboardEvent::KS_KEYDOWN) {
            SetSelected();
        } else if (key->GetKeyState() == RKKeyboardEvent::KS_KEYUP && IsSelected()) {
            SetNotSelected();
            HandleClick();
        }
        return;
    }
    // HandleKey can run code that closes, disables or destroys the menu, so all three are tested
    // before the key goes inward.
    const ObjRef<HXMenu> self = this;
    if (!g_kKeyboardBinding.HandleKey(key, this) && self && IsOpened() && IsEnabled())
        PassToInterior(key);
}

// Only menus that are items of a list close by key. Returns whether this is one.
bool HXMenu::CloseByKey()
{
    const ObjRef<HXSubPane> list = Cast<HXSubPane>(GetParent());
    if (!list)
        return false;
    SetHighlighted();
    Close(false);
    if (list)
        list->Layout();
    return true;
}

void HXMenu::HandleSelectOption(RKEvent* event)
{
    const ObjRef<HXMenu> self = this;
    // Read before PassToInterior, since handlers inside can move the focus. If menu A focuses open
    // menu B, whose focused item has no focus of its own, A has height 2 and B has 1. Only B then
    // tries to close, provided that its item left the event unconsumed.
    const std::int32_t focusHeight = FocusHeight(), type = event->GetEventType();
    if (type == ET_INPUT_CLOSE_MENU) {
        if (focusHeight > 0)
            PassToInterior(event);
        // The innermost open menu closes: the one whose focused item has no focus of its own.
        if (self && event->GetDestination() && focusHeight <= 1 && CloseByKey())
            event->SetDestination(nullptr);
    } else if (focusHeight == 0) {
        type == ET_INPUT_PRE_SELECT_OPTION ? SetHighlighted() : HandleClick();
        event->SetDestination(nullptr);
    } else {
        PassToInterior(event);
    }
}
