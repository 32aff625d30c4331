/*
 * Keeps the state of a nested menu: its title bar, its items, and whether it is open, chosen,
 * highlighted or focused. A click passes through `HandleClick` to `Open` or `Close`, and both end
 * in `OpenedChanged`, which settles sizes, colours and focus. The states are flags, from which
 * `UpdateColorScheme` picks the colours of the pieces. Changes to the items end in `ItemsChanged`,
 * which fits the menu to them. Resizing, focus changes and layout may delete the menu, so methods
 * that go on afterwards hold an `ObjRef` and test it.
 */
#include "widgets/HXMenu.h"

#include "framework/events/RKEventManager.h"
#include "framework/objects/Record.h"
#include "ui/RKRootPane.h"
#include "ui/controls/RKIcon.h"
#include "ui/text/RKParagraph.h"
#include "widgets/HXStylizedWindow.h"
#include "widgets/HXSubPane.h"
#include "widgets/InterfaceSounds.h"
#include "widgets/RowPieces.h"
#include "widgets/WidgetIcons.h"

#include <algorithm>

HXMenu::HXMenu(const RKString& title, std::uint32_t menuFlags, RKEvent* event, RKPane* interior)
    : RKWindow(0, 0, 0, 0, interior ? interior : new HXSubPane(DEFAULT_HX_INDENT_VERT, false)), activation(event)
{
    SetBatchChildPolys(false);
    SetSimpleResize();
    // The mask lets through only the four construction flags, so a menu cannot start out opened or
    // chosen.
    SetFlag((menuFlags & HXMF_FLAGS_MASK) | RKUIO_ENABLED, true);

    auto* titlePane = new RKPane;
    titlePane->AddChild(new RKParagraph(title), 0, 0, false);
    // Called on `RKPane` because the menu's own `InsertChild` would put the piece among the items.
    RKPane::InsertChild(LAST, titlePane, 0, 0, false);
    // The icons must follow the order of the `Child` enum, from BODY to RIGHT_CAP, since the
    // pieces are found by position.
    for (const std::int32_t icon : {WidgetIcons::PLATE, WidgetIcons::FOCUS_MARKER, WidgetIcons::CLOSE_ARROW,
                                    WidgetIcons::OPEN_ARROW, WidgetIcons::LEFT_CAP, WidgetIcons::RIGHT_CAP})
        RKPane::InsertChild(LAST, WidgetIcons::Create(icon), 0, 0, false);
    // Named with its class, since a constructor does not reach the override of a derived class.
    HXMenu::LayoutTitleBar();
    UpdateColorScheme();
}

std::optional<HXMenu::Pieces> HXMenu::GetPieces() const
{
    // The body may be any kind of object, so it is fetched without a cast.
    const Pieces pieces{
        GetOwnChild<RKPane>(INTERIOR),   GetOwnChild<RKPane>(TITLE_PANE),   GetText(),
        GetTrueNthChild(BODY),           GetOwnChild<RKIcon>(FOCUS_MARKER), GetOwnChild<RKIcon>(CLOSE_ARROW),
        GetOwnChild<RKIcon>(OPEN_ARROW), GetOwnChild<RKIcon>(LEFT_CAP),     GetOwnChild<RKIcon>(RIGHT_CAP)};
    if (pieces.interior && pieces.title && pieces.marker && pieces.closeArrow && pieces.openArrow && pieces.leftCap &&
        pieces.rightCap)
        return pieces;
    return std::nullopt;
}

HXStylizedWindow* HXMenu::GetContainingWindow() const { return HXStylizedWindow::FindAround(*this); }

// -- Title ------------------------------------------------------------------------------------------------------------

RKParagraph* HXMenu::GetText() const
{
    const auto* pane = GetOwnChild<RKPane>(TITLE_PANE);
    return pane ? pane->GetOwnChild<RKParagraph>(0) : nullptr;
}

RKString HXMenu::GetName() const
{
    const RKParagraph* title = GetText();
    return title ? title->GetString() : RKString();
}

void HXMenu::SetName(const RKString& title, bool update)
{
    if (RKParagraph* text = GetText())
        text->SetString(title, update);
}

void HXMenu::SetUseEndCapSpace(bool on, bool update)
{
    SetFlag(HXMF_DONT_USE_END_CAP_SPACE, !on);
    ForceUpdate(update);
}

void HXMenu::SetFullTitleBar(bool on, bool update)
{
    fullTitleBar = on;
    if (update)
        Layout();
}

void HXMenu::ReplaceBody(RKUIObject* body) { RowPieces::ReplaceBody(*this, BODY, body); }

// -- Items ------------------------------------------------------------------------------------------------------------

HXSubPane* HXMenu::GetList() const { return Cast<HXSubPane>(GetSubPane()); }
HXMenu* HXMenu::GetSubmenu(const RKString& name) const { return GetList() ? GetList()->GetSubmenu(name) : nullptr; }
HXButton* HXMenu::GetButton(const RKString& name) const { return GetList() ? GetList()->GetButton(name) : nullptr; }

void HXMenu::RemoveItem(const RKString& name)
{
    if (HXSubPane* list = GetList())
        list->RemoveItem(name);
}

void HXMenu::InsertChild(std::int32_t position, RKUIObject* child, float x, float y, bool update)
{
    const ObjRef<HXMenu> self = this;
    // The base call does not update, so that the layout waits until `ItemsChanged` has settled the
    // size.
    RKWindow::InsertChild(position, child, x, y, false);
    if (self)
        ItemsChanged(update);
}

void HXMenu::RemoveChild(RKUIObject* child, bool update)
{
    RKWindow::RemoveChild(child, false);
    ItemsChanged(update);
}

void HXMenu::DeleteChild(RKUIObject* child, bool update)
{
    RKWindow::DeleteChild(child, false);
    ItemsChanged(update);
}

void HXMenu::ItemsChanged(bool update)
{
    const ObjRef<HXMenu> self = this;
    ForceUpdate(false); // the arrows show only while there are items
    if (HXSubPane* list = GetList())
        list->ResizeToContents(update);
    else
        ResizeToContents(update);
    if (self && update && !GetContainingWindow()) // a window has been laid out already
        Layout();
}

// -- Opening and choosing ---------------------------------------------------------------------------------------------

void HXMenu::Open(bool update)
{
    if (IsOpened() || !IsOpenable())
        return;
    InterfaceSounds::Play("UIMenuOpened");
    // The flag is set before `OpenedChanged`, which reads it for the focus, the colours and the
    // scrolling.
    SetOpened();
    OpenedChanged(update);
}

void HXMenu::Close(bool update)
{
    if (!IsOpened() || !IsCloseable())
        return;
    InterfaceSounds::Play("UIMenuClosed");
    ClearClickedOnce();
    const ObjRef<HXMenu> self = this;
    // The submenu has to close while this menu still counts as open, because `GetFocus` gives null
    // for a closed one. It closes without an update, as this menu updates afterwards.
    if (auto* submenu = Cast<HXMenu>(GetFocus()))
        submenu->Close(false);
    if (!self)
        return;
    ClearOpened();
    OpenedChanged(update);
}

// The sizes are settled from the inside out first, so that the window is laid out only once.
void HXMenu::OpenedChanged(bool update)
{
    const ObjRef<HXMenu> self = this;
    // Looked up at the start, because the menu may no longer be there to ask after the steps
    // below.
    const ObjRef<HXStylizedWindow> window = GetContainingWindow();
    if (HXSubPane* list = GetList()) {
        list->ResizeToContents(false);
        if (IsOpened())
            list->GotFocus(false);
    }
    ForceUpdate(false);
    UpdateColorScheme();
    g_kRootWindow.UpdateTrueFocus(false); // the focus chain now ends elsewhere
    if (self)
        ResizeToContents(false);
    if (self)
        HXSubPane::ResizeEnclosing(*this, true);
    if (!self)
        return;

    if (window) {
        // Only a menu that has just opened is scrolled into view. The window is tested again
        // because scrolling may delete it.
        if (IsOpened() && window->ScrollToShow(this) && window)
            window->Layout();
    } else if (update) {
        (GetParent() ? GetParent() : this)->Layout();
    }
}

void HXMenu::HandleClick()
{
    // Sent for every click, even when the menu can neither open nor close.
    SendActivationEvent();
    if (!(IsOpened() ? IsCloseable() : IsOpenable()))
        return;
    const ObjRef<HXMenu> self = this;
    if (IsAutoChoose())
        SetChosen(!IsChosen());
    // Read before the parent moves the focus here, after which the answer would no longer tell a
    // first click from a second.
    const bool hadFocus = HasFocus();
    if (RKPane* pane = GetParent())
        pane->SetFocus(this);
    if (!self)
        return;
    // On a closed, unfocused menu that takes two clicks, the first click sets the flag and stops
    // here, and the second one opens it. An open menu closes at the first click.
    if (IsTwoClicks() && !hadFocus && !IsClickedOnce() && !IsOpened()) {
        SetClickedOnce();
        return;
    }
    ClearClickedOnce();
    IsOpened() ? Close() : Open();
}

void HXMenu::SetChosen(bool on, bool update)
{
    SetFlag(HXMF_CHOSEN, on);
    // The parent list is told only about an item that becomes chosen, not about one that stops
    // being so.
    if (auto* list = Cast<HXSubPane>(GetParent()); list && on)
        list->ItemChosen(*this);
    // The level depends on the chosen state, so it is counted again before the colours are
    // applied.
    ResetColorScheme();
    if (update)
        Layout();
}

void HXMenu::SendActivationEvent()
{
    if (activation)
        g_kEventManager.AddEvent(activation->Duplicate());
}

// -- Colours and states -----------------------------------------------------------------------------------------------

std::int32_t HXMenu::CountLevel() const
{
    // A menu inside two others has level 2, or 1 while it is chosen. A chosen menu at the top
    // would get -1 and is raised to 0. The walk ends at the first ancestor that is not a menu.
    std::int32_t depth = IsChosen() ? -1 : 0;
    for (RKPane* pane = GetConceptualParent(); Cast<HXMenu>(pane); pane = pane->GetConceptualParent())
        ++depth;
    return std::clamp(depth, 0, HX_MAX_LEVEL_COLORS - 1);
}

void HXMenu::SetUseUIHeight(bool on)
{
    useUIHeight = on;
    Layout();
}

void HXMenu::ResetColorScheme()
{
    // Without the nesting level, the scheme stays at the level that was last counted.
    if (!useUIHeight)
        return;
    level = CountLevel();
    UpdateColorScheme();
}

void HXMenu::UpdateColorScheme()
{
    using Scheme = HXMenuColorScheme;
    // The order is the priority: selected hides disabled, and disabled hides highlighted.
    if (IsSelected())
        ApplyColorScheme(Scheme::SELECTED);
    else if (!IsEnabled())
        ApplyColorScheme(IsOpened() ? Scheme::OPENED_DISABLED : Scheme::CLOSED_DISABLED);
    else if (IsHighlighted())
        ApplyColorScheme(IsOpened() ? Scheme::OPENED_HIGHLIGHTED : Scheme::CLOSED_HIGHLIGHTED);
    else
        ApplyColorScheme(IsOpened() ? Scheme::OPENED : Scheme::CLOSED);
}

void HXMenu::ApplyColorScheme(std::int32_t entry)
{
    const auto pieces = GetPieces();
    if (!pieces || entry < 0 || entry >= HXMenuColorScheme::STATES)
        return;
    // The level is still -1 in a new menu, which then uses the colours of level 0.
    const HXMenuColorScheme::Entry& colors =
        g_kHXMenuColors[std::clamp(level, 0, HX_MAX_LEVEL_COLORS - 1)].entries[entry];
    pieces->title->SetColor(*colors.text);
    pieces->leftCap->SetColor(colors.base);
    pieces->rightCap->SetColor(colors.base);
    RowPieces::SetBodyColor(*pieces->body, *colors.base);
    pieces->closeArrow->SetColor(&g_kHXMenuArrowColor);
    pieces->openArrow->SetColor(&g_kHXMenuArrowColor);
    // When there is no colour for the marker, it keeps the one it has.
    if (const NiColorA* markerColor = RowPieces::GetMarkerColor(*this, g_kHXButtonMarkerDefault))
        pieces->marker->SetColor(markerColor);
}

void HXMenu::ChangeState(std::uint32_t flag, bool on, bool update)
{
    // A state that is already right costs no new colours and no layout.
    if (HasFlag(flag) == on)
        return;
    SetFlag(flag, on);
    UpdateColorScheme();
    if (update)
        Layout();
}

void HXMenu::SetDisabled(bool update)
{
    // If the menu held the mouse, its selected state is cleared as well, since it would outrank
    // the disabled colours.
    if (g_kRootWindow.ReleaseMouse(this))
        SetNotSelected(false);
    ChangeState(RKUIO_ENABLED, false, update);
}

void HXMenu::SetHighlighted(bool)
{
    // Tested before the flag changes, so that only a new highlight asks for the beep.
    if (!IsHighlighted())
        InterfaceSounds::RequestBeep();
    ChangeState(RKUIO_HIGHLIGHTED, true, false);
}

// -- Focus ------------------------------------------------------------------------------------------------------------

void HXMenu::SetFocus(RKUIObject* child, bool update)
{
    const ObjRef<HXMenu> self = this;
    RKWindow::SetFocus(child, update);
    if (self)
        FocusChanged(update);
}

void HXMenu::GotTrueFocusPath(bool update)
{
    SetHighlighted(false);
    FocusChanged(update);
}

void HXMenu::LostTrueFocusPath(bool update)
{
    if (g_kRootWindow.GetMouseGrabOwner() != this) // Enter will come up elsewhere
        SetNotSelected(false);
    SetNotHighlighted(false);
    // Leaving the focus path forgets the first of two clicks, so the count starts over on return.
    ClearClickedOnce();
    FocusChanged(update);
}

void HXMenu::FocusChanged(bool update)
{
    LayoutFrame(); // moves the focus marker
    if (update)
        Layout();
}

void HXMenu::Fields(Record& record)
{
    RKWindow::Fields(record);
    activation.Fields(record);
    // Levels -1 and 0 both give the key 1. On loading, the key goes into this local variable and
    // is dropped, and the stored level is used.
    std::int32_t schemeKey = std::clamp(level, 0, HX_MAX_LEVEL_COLORS - 1) + 1; // follows from the level on loading
    record.Values(schemeKey, level, useUIHeight, fullTitleBar);
}
