/*
 * Shows and hides menus that have no title bar, with at most one recorded as open in the shared
 * `openMenu`. SetVisible hides the previous menu, records the new one, shows it with its holders
 * and gives it the focus; CloseMenu undoes this and clears the owner. Both tell the tactical
 * controls, if there are any. The layout overrides give the whole area to the interior, and input
 * goes there or to the key bindings.
 */
#include "widgets/HXTopLevelMenu.h"

#include "framework/EventTypes.h"
#include "framework/LocalMachine.h"
#include "framework/events/HandlerRegistry.h"
#include "framework/input/RKIEvent.h"
#include "framework/objects/Record.h"
#include "screens/tactical/TacticalControlWindow.h"
#include "script/PyEmbed.h"
#include "ui/RKRootPane.h"
#include "widgets/FocusNavigation.h"
#include "widgets/HXStylizedWindow.h"
#include "widgets/HXSubPane.h"
#include "widgets/KeyboardBinding.h"

ClassHandlers HXTopLevelMenu::Handlers()
{
    return {
        On<&HXTopLevelMenu::MouseHandler>(ET_MOUSE, "HXTopLevelMenu::MouseHandler"),
        On<&HXTopLevelMenu::KeyboardHandler>(ET_KEYBOARD, "HXTopLevelMenu::KeyboardHandler"),
        On<&HXTopLevelMenu::HandleSelectOption>(ET_INPUT_SELECT_OPTION, "HXTopLevelMenu::HandleSelectOption"),
    };
}

ObjRef<HXTopLevelMenu> HXTopLevelMenu::openMenu;

HXTopLevelMenu::HXTopLevelMenu(const RKString& title, std::uint32_t menuFlags, RKEvent* event, RKPane* interior)
    : HXMenu(title, menuFlags, event, interior)
{
    // The menu stays open inside and is shown or hidden as a whole. The loop relies on the title
    // pieces having consecutive indexes.
    SetNotCloseable();
    for (std::int32_t piece = TITLE_PANE; piece <= RIGHT_CAP; ++piece)
        GetTrueNthChild(piece)->SetNotVisible(false);
    Open(false);
}

HXTopLevelMenu::~HXTopLevelMenu()
{
    // Closing only when this is the open menu leaves another one that is on show undisturbed.
    if (openMenu == this)
        HXTopLevelMenu::CloseMenu();
}

// -- Showing and hiding -----------------------------------------------------------------------------------------------

void HXTopLevelMenu::SetVisible(bool update)
{
    const ObjRef<HXTopLevelMenu> self = this;
    // The other menu goes first, even if this one turns out to be disabled and stays hidden.
    // Hiding it may destroy this menu, hence the test of `self` below.
    if (openMenu && openMenu != this)
        openMenu->SetNotVisible();
    if (self && IsEnabled()) {
        // During loading the open menu comes from the record, through OpenMenuFields, and must not
        // be overwritten here.
        if (!localMachine.IsLoading())
            openMenu = this;
        // Both holders are noted before the menu is shown, since that may change its parents or
        // destroy it.
        const ObjRef<RKPane> holders[] = {GetConceptualParent(), GetParent()};
        HXMenu::SetVisible(update);
        for (const ObjRef<RKPane>& holder : holders)
            if (holder)
                holder->SetVisible(update);
        FocusNavigation::ForceFocusOnObject(self);
        if (self && GetList())
            GetList()->ResizeToContents();
        if (auto* controls = TacticalControlWindow::GetTacticalControlWindow(); controls && self)
            controls->MenuShown(GetName());
    }
    PyEmbed_CallFunction("BridgeHandlers", "DropCharacterToolTips");
    TacticalControlWindow::Refresh();
}

void HXTopLevelMenu::CloseMenu(bool update)
{
    const ObjRef<HXTopLevelMenu> self = this;
    const ObjRef<RKPane> holder = GetConceptualParent();
    // The name and the holder are taken now because the menu may be gone by the time they are
    // used.
    const RKString name = GetName();
    owner = nullptr;
    // Cleared before anything is hidden, so code that runs meanwhile no longer finds this menu as
    // the open one.
    if (openMenu == this)
        openMenu = nullptr;
    if (auto* submenu = Cast<HXMenu>(GetFocus()))
        submenu->Close();
    if (self)
        HXMenu::SetNotVisible(update);
    // The root pane holds the rest of the interface too, so it stays visible.
    if (holder && !holder->IsRoot())
        holder->SetNotVisible(update);
    if (auto* controls = TacticalControlWindow::GetTacticalControlWindow())
        controls->MenuClosed(name);
}

// -- Layout -----------------------------------------------------------------------------------------------------------

void HXTopLevelMenu::SetResizeSubpane(bool on, bool update)
{
    resizeSubpane = on;
    if (update)
        Layout();
}

RKRect HXTopLevelMenu::GetClientArea()
{
    // Its own width counts only when there is no parent; otherwise the menu takes the width that
    // the window or parent offers.
    float width = GetWidth();
    if (const auto* window = Cast<HXStylizedWindow>(GetParent()))
        width = window->GetMaximumInteriorWidth();
    else if (GetParent())
        width = GetParent()->GetWidth();
    return {0, 0, width, HXMenu::GetClientArea().height};
}

// It has no title bar.
NiPoint2 HXTopLevelMenu::GetDesiredSize()
{
    return {HXMenu::GetDesiredSize().x, GetList() ? GetList()->GetDesiredSize().y : GetHeight()};
}

void HXTopLevelMenu::ResizeToContents(bool)
{
    HXMenu::ResizeToContents(false);
    // The size alone does not place the pieces, so a layout follows whatever the caller asked for.
    Layout();
}

void HXTopLevelMenu::LayoutTitleBar()
{
    if (RKPane* interior = GetSubPane()) {
        // With no title bar to arrange, this step sizes the interior instead. A closed menu gives
        // it no size at all.
        const NiPoint2 size = IsOpened() ? interior->GetDesiredSize() : NiPoint2::ZERO;
        interior->Resize(size.x, size.y, false);
    }
}

void HXTopLevelMenu::LayoutFrame()
{
    if (const auto pieces = GetPieces()) {
        pieces->body->SetPosition(0, 0, false);
        pieces->titlePane->SetPosition(DEFAULT_HX_INDENT_HORIZ, 0, false);
        pieces->interior->SetPosition(0, 0, false);
    }
}

// -- Input ------------------------------------------------------------------------------------------------------------

void HXTopLevelMenu::MouseHandler(RKEvent* event)
{
    auto* mouse = Cast<RKMouseEvent>(event);
    if (!mouse)
        return;
    if (!IsVisible() || !IsEnabled()) {
        // A menu hidden or disabled between press and release would otherwise keep the mouse to
        // itself.
        g_kRootWindow.ReleaseMouse(this);
        CallNextHandler(event);
        mouse->SetHandled();
        return;
    }
    if (!RouteMouse(*mouse))
        return;
    if (mouse->GetFlags() & RKMouseEvent::MEF_BUTTON_DOWN) {
        // The grab brings the release here even if the pointer has left the menu by then.
        g_kRootWindow.GrabMouse(this);
        return;
    }
    g_kRootWindow.ReleaseMouse(this);
    const RKUIObject* body = GetTrueNthChild(BODY);
    // The body expects a point in its own coordinates. Letting go outside it cancels the click.
    if (!body || !body->IsWithin(mouse->GetPoint() - body->GetPosition()))
        return;
    SendActivationEvent();
    if (RKPane* pane = GetParent())
        pane->SetFocus(this);
}

void HXTopLevelMenu::KeyboardHandler(RKEvent* event)
{
    const ObjRef<HXTopLevelMenu> self = this;
    // The bindings have first choice. They may destroy the menu, so `self` is tested before the
    // key goes to the interior.
    if (!g_kKeyboardBinding.HandleKey(event, this) && self && IsOpened() && IsEnabled())
        PassToInterior(event);
}

// -- Saving -----------------------------------------------------------------------------------------------------------

void HXTopLevelMenu::Fields(Record& record)
{
    HXMenu::Fields(record);
    record.Values(resizeSubpane);
    record.Ref(owner);
}

// Recorded separately from Fields, because the open menu is shared by the class and belongs to no
// single menu.
void HXTopLevelMenu::OpenMenuFields(Record& record) { record.Ref(openMenu); }
