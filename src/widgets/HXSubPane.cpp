/*
 * Keeps a vertical list stacked, sized and navigable while its items come and go. Inserting,
 * removing and deleting end in ItemsChanged, which calls ResizeToContents; that restacks the
 * items, takes the new height and, when updating, passes the change outward through
 * ResizeEnclosing to the stylized window. Select events end in StepFocus, SelectNthElement or
 * ActivateFocus, provided the list is the one that takes keys. Several of these calls can lead to
 * the list being destroyed, so methods hold an ObjRef to themselves and test it before they touch
 * a member again.
 */
#include "widgets/HXSubPane.h"

#include "framework/EventTypes.h"
#include "framework/events/HandlerRegistry.h"
#include "framework/events/TypedEvents.h"
#include "framework/input/RKIEvent.h"
#include "framework/objects/Record.h"
#include "ui/RKRootPane.h"
#include "ui/RKUIModule.h"
#include "widgets/FocusNavigation.h"
#include "widgets/HXMenu.h"
#include "widgets/HXStylizedWindow.h"
#include "widgets/HXToggle.h"
#include "widgets/KeyboardBinding.h"

#include <algorithm>

ClassHandlers HXSubPane::Handlers()
{
    return {
        On<&HXSubPane::KeyboardHandler>(ET_KEYBOARD, "HXSubPane::KeyboardHandler"),
        On<&HXSubPane::HandleSelectOption>(ET_INPUT_SELECT_X, "HXSubPane::HandleSelectOption"),
        On<&HXSubPane::HandleSelectOption>(ET_INPUT_SELECT_OPTION, "HXSubPane::HandleSelectOption"),
    };
}

HXSubPane::HXSubPane(std::int32_t id) : RKPane(id), spacing(2 * DEFAULT_HX_INDENT_VERT) {}

HXStylizedWindow* HXSubPane::GetContainingWindow() const { return HXStylizedWindow::FindAround(*this); }

// -- Items ------------------------------------------------------------------------------------------------------------

void HXSubPane::InsertChild(std::int32_t position, RKUIObject* child, float x, float y, bool update)
{
    const ObjRef<HXSubPane> self = this;
    const ObjRef<RKUIObject> item = child, focused = GetFocus();
    {
        // The base class would otherwise let the window lay itself out around a list that still
        // has its old size. The inner braces end the pause before ItemsChanged does the real
        // update.
        const HXStylizedWindow::LayoutPause pause(update ? GetContainingWindow() : nullptr); // until `ItemsChanged`
        RKPane::InsertChild(position, child, x, y, false);
    }
    // The insertion may have destroyed the list or the item, or put the item elsewhere, so all
    // three are checked. An item of height 0.05 placed before the focused one gives -0.05; placed
    // after it, it gives 0 and nothing scrolls.
    if (self && item && item->GetParent() == this)
        ItemsChanged(FindPos(item) < FindPos(focused) ? -item->GetHeight() : 0, update);
}

void HXSubPane::RemoveChild(RKUIObject* child, bool update)
{
    const std::int32_t position = FindPos(child);
    if (position < 0)
        return;
    // The height is read while the child is still in the list. The sign is the opposite of an
    // insertion, since the items below move up.
    const float scrollAmount = FindPos(GetFocus()) >= position ? child->GetHeight() : 0;
    RKPane::RemoveChild(child, false);
    ItemsChanged(scrollAmount, update);
}

void HXSubPane::DeleteChild(RKUIObject* child, bool update)
{
    const std::int32_t position = FindPos(child);
    if (position < 0)
        return;
    // This has to come before the deletion, after which the child can no longer be asked for its
    // height.
    const float scrollAmount = FindPos(GetFocus()) > position ? child->GetHeight() : 0;
    RKPane::DeleteChild(child, false);
    ItemsChanged(scrollAmount, update);
}

// Brings size, scroll position and layout up to date after a change of items. The resize comes
// first, so that the window scrolls over the new extent and not the old one.
void HXSubPane::ItemsChanged(float scrollAmount, bool update)
{
    const ObjRef<HXSubPane> self = this;
    const ObjRef<HXStylizedWindow> window = GetContainingWindow();
    ResizeToContents(update); // which lays the window out
    if (window && scrollAmount != 0)
        window->Scroll(scrollAmount);
    // With a window and no scrolling, ResizeToContents has already laid the items out. Without a
    // window nobody has, and after scrolling a different set of items is in view.
    if (self && update && (!window || scrollAmount != 0))
        Layout();
}

static bool IsSameName(const RKString& a, const RKString& b) { return a.Compare(b, true) == 0; }

// Returns the first child of type Item that passes the test, in list order, or null. The test runs
// once per candidate and the search stops at the first success, which SelectNthElement relies on
// for counting.
template <class Item, class Test> static Item* FindItem(const RKPane& list, Test test)
{
    for (std::int32_t i = 0; i < list.GetTrueNumChildren(); ++i)
        if (Item* item = list.GetOwnChild<Item>(i); item && test(*item))
            return item;
    return nullptr;
}

HXMenu* HXSubPane::GetSubmenu(const RKString& name) const
{
    return FindItem<HXMenu>(*this, [&](const HXMenu& menu) { return IsSameName(menu.GetName(), name); });
}

HXButton* HXSubPane::GetButton(const RKString& name) const
{
    return FindItem<HXButton>(*this, [&](HXButton& button) {
        const auto* toggle = Cast<HXToggle>(&button);
        // A primary caption ends with a blank, so one is added to the name. A toggle with caption
        // "Alert" and value "Red" is named "Alert Red" and is found by that or by "Alert".
        return IsSameName(button.GetName(), name) || (toggle && IsSameName(toggle->GetPrimaryCaption(), name + " "));
    });
}

void HXSubPane::RemoveItem(const RKString& name)
{
    // Only menus and buttons are compared, so a child of another type is never deleted by name.
    DeleteChild(FindItem<RKUIObject>(*this, [&](RKUIObject& item) {
        const auto* menu = Cast<HXMenu>(&item);
        const auto* button = Cast<HXButton>(&item);
        return (menu && IsSameName(menu->GetName(), name)) || (button && IsSameName(button->GetName(), name));
    }));
}

void HXSubPane::ItemChosen(const RKUIObject& item)
{
    // Outside a radio group the condition fails at once and nothing changes. In a group the chosen
    // item keeps its own state and the others are cleared.
    for (std::int32_t i = 0; IsRadioGroup() && i < GetTrueNumChildren(); ++i) {
        if (GetTrueNthChild(i) == &item)
            continue;
        if (auto* button = GetOwnChild<HXButton>(i))
            button->SetChosen(false, false);
        else if (auto* menu = GetOwnChild<HXMenu>(i))
            menu->SetChosen(false, false);
    }
}

// -- Size and layout --------------------------------------------------------------------------------------------------

// Items stand on whole pixels. Summing the unrounded spacing would cut off the end of a long list.
float HXSubPane::GetGap() const { return RKUIModule::PixelAlignValue(spacing, false); }

// Hidden items keep their old position and take neither room nor gap. With a gap of 0.01 and three
// items of height 0.03, of which the second is hidden, the tops are 0 and 0.04.
void HXSubPane::StackItems()
{
    const float gap = GetGap();
    float top = 0;
    for (std::int32_t i = 0; i < GetTrueNumChildren(); ++i) {
        RKUIObject* item = GetTrueNthChild(i);
        if (!item->IsVisible())
            continue;
        item->SetPosition(0, top, false);
        top = item->GetBottom() + gap;
    }
}

float HXSubPane::GetTotalHeightOfChildren() const
{
    float total = 2 * DEFAULT_HX_INDENT_VERT;
    for (std::int32_t i = 0; i < GetTrueNumChildren(); ++i)
        if (const RKUIObject* item = GetTrueNthChild(i); item->IsVisible())
            total += item->GetHeight() + spacing;
    return total;
}

// How far the menus around the list indent it in all. A top-level menu has no indent.
static float GetTotalMenuIndent(const RKUIObject& list)
{
    float nearestIndent = 0, depth = 0;
    // The depth goes up only for menus that are not top-level, because the other conditions are
    // tested first. The innermost such menu supplies the indent for all of them: 0.02 at depth 2
    // gives 0.04.
    for (RKPane* pane = list.GetParent(); pane; pane = pane->GetParent())
        if (const auto* menu = Cast<HXMenu>(pane); menu && !menu->IsTypeOf(CT_HX_TOP_LEVEL_MENU) && depth++ == 0)
            nearestIndent = menu->GetInteriorIndent();
    return nearestIndent * depth;
}

NiPoint2 HXSubPane::GetDesiredSize()
{
    const float gap = GetGap();
    NiPoint2 size = NiPoint2::ZERO;
    for (std::int32_t i = 0; i < GetTrueNumChildren(); ++i) {
        RKUIObject* item = GetTrueNthChild(i);
        const NiPoint2 itemSize = item->IsVisible() ? item->GetDesiredSize() : NiPoint2::ZERO;
        size.x = std::max(size.x, itemSize.x);
        if (itemSize.y > 0)
            size.y += itemSize.y + gap;
    }
    // Takes off the gap that was added after the last item. An empty list would come out at minus
    // one gap, hence the lower bound of 0.
    size.y = std::max(0.0f, size.y - gap);

    const HXStylizedWindow* window = GetContainingWindow();
    // Inside a window, a list that does not expand never asks for less than its present width, so
    // it can grow but not shrink. In the other cases the menus' indent is taken off.
    if (window && !expandToFillParent)
        size.x = std::max(size.x, GetWidth());
    else
        size.x = (window ? window->GetMaximumInteriorWidth() : size.x) - GetTotalMenuIndent(*this);
    return size;
}

void HXSubPane::ResizeToContents(bool update)
{
    const RKRect before = GetBounds();
    StackItems();
    float width = GetWidth();
    // A list in a window that does not expand keeps its width, as does one with neither a window
    // nor an indenting menu around it. Only the height then follows the items.
    if (const HXStylizedWindow* window = GetContainingWindow()) {
        if (expandToFillParent)
            width = window->GetMaximumInteriorWidth();
    } else if (const auto* menu = Cast<HXMenu>(GetConceptualParent()); menu && !menu->IsTypeOf(CT_HX_TOP_LEVEL_MENU)) {
        width = menu->GetWidth() - menu->GetInteriorIndent();
    }
    Resize(width, GetDesiredSize().y, false);
    // The old bounds were taken before restacking, so the comparison tells the window whether its
    // cached interior size is out of date.
    if (update)
        ResizeEnclosing(*this, GetBounds() != before);
}

void HXSubPane::ResizeEnclosing(RKUIObject& inner, bool hasSizeChanged)
{
    const ObjRef<HXStylizedWindow> window = HXStylizedWindow::FindAround(inner);
    // Works from the inside outward, so that each menu or list measures contents that already have
    // their new size. Passing false keeps a list from starting this walk again. The first pane of
    // another kind ends it.
    for (ObjRef<RKPane> pane = inner.GetParent(); pane; pane = pane ? pane->GetParent() : nullptr) {
        if (auto* menu = Cast<HXMenu>(pane))
            menu->ResizeToContents(false);
        else if (auto* list = Cast<HXSubPane>(pane))
            list->ResizeToContents(false);
        else
            break;
    }
    if (!window)
        return;
    // The cache must be dropped before the refit, which would otherwise work with the old interior
    // size.
    if (hasSizeChanged)
        window->ClearCachedInteriorSize();
    window->RefitAndLayout();
}

void HXSubPane::UpdateCompletelyVisible()
{
    RKPane::UpdateCompletelyVisible();
    // Layout does nothing while the list is not completely visible, so the size and layout are
    // renewed when that state is updated.
    ResizeToContents();
}

void HXSubPane::LayoutChanged()
{
    constexpr float standardSpacing = 0.003f;
    // Replaces whatever spacing the constructor or a record had set.
    spacing = standardSpacing;
    const ObjRef<HXSubPane> self = this;
    Layout();
    if (self)
        ResizeToContents();
}

void HXSubPane::Layout()
{
    if (!IsCompletelyVisible())
        return;
    // Item positions are relative to the list, so the clip rectangle is moved into the same
    // coordinates.
    const RKRect view = GetClipRect() - GetPosition();
    StackItems();
    // Laying out an item may change the children. The snapshot keeps the loop stable, and an entry
    // that has become null is skipped.
    const Snapshot items(*this);
    for (std::size_t i = 0; i < items.GetSize(); ++i) {
        RKUIObject* item = items[i];
        if (!item || !item->IsVisible())
            continue;
        // Touching an edge counts as in view. With a view from 0.2 to 0.5, an item from 0.48 to
        // 0.52 is laid out, while one from 0.55 to 0.58 gives up its quads.
        const bool touchesView = item->GetBottom() >= view.top && item->GetTop() <= view.GetBottom() &&
                                 item->GetRight() >= view.left && item->GetLeft() <= view.GetRight();
        touchesView ? item->Layout() : item->ReleaseQuads();
    }
}

// -- Focus and keys ---------------------------------------------------------------------------------------------------

void HXSubPane::GotFocus(bool)
{
    RKUIObject* first = GetFirstChild();
    if (GetFocus() || !first)
        return;
    first->SetHighlighted();
    SetFocus(first);
}

void HXSubPane::StepFocus(std::int32_t steps)
{
    // The sum of position and steps is formed in 64 bits, so a very large step cannot overflow.
    const std::int64_t count = GetTrueNumChildren(), from = FindPos(GetFocus());
    // A stride of 0 would test the same unusable item forever in the loop below.
    if (steps == 0)
        return;
    if (from < 0) {
        // Without a focused item the steps count from the near end. In a list of five, 2 means
        // index 1 and -1 means index 4; a step beyond the list does nothing.
        if (const std::int64_t index = steps > 0 ? steps - 1 : count + steps; index >= 0 && index < count)
            SetFocus(GetTrueNthChild(static_cast<std::int32_t>(index)));
        return;
    }
    std::int64_t to = from + steps;
    // An unusable item is passed over by a whole further stride, not by one place: 2 steps from
    // index 0 try 2, then 4.
    for (; to >= 0 && to < count; to += steps) {
        RKUIObject* item = GetTrueNthChild(static_cast<std::int32_t>(to));
        if (!FocusNavigation::IsUIElement(item, RKUIO_VISIBLE))
            continue;
        for (std::int32_t i = 0; i < GetTrueNumChildren(); ++i) // the mouse may rest on another one
            GetTrueNthChild(i)->SetNotHighlighted();
        item->SetHighlighted();
        SetFocus(item);
        HXStylizedWindow::RevealFocusAround(*this);
        return;
    }
    // Hands on the part of the move that lies outside. From index 3 of five items, 3 steps reach
    // 6, and 6 - 5 + 1 leaves 2. The rest is never larger than the stride itself, so it fits in 32
    // bits.
    StepFocusAcross(static_cast<std::int32_t>(to < 0 ? to : to - count + 1));
}

// Passes the focus to a sibling of the menu or pane that holds this list. The focus never leaves a stylized window.
void HXSubPane::StepFocusAcross(std::int32_t steps)
{
    RKPane* holder = GetConceptualParent();
    RKPane* outer = holder ? holder->GetConceptualParent() : nullptr;
    if (!outer || Cast<HXStylizedWindow>(holder) || Cast<HXStylizedWindow>(outer))
        return;
    const bool isForward = steps > 0;
    const auto next = isForward ? &RKPane::GetNextChild : &RKPane::GetPrevChild;
    ObjRef<RKPane> target;
    // Only visible panes that accept the focus use up a step. If the siblings run out early, the
    // last one found becomes the target.
    for (RKUIObject* sibling = (outer->*next)(holder); sibling && steps != 0; sibling = (outer->*next)(sibling)) {
        if (auto* pane = Cast<RKPane>(sibling); pane && pane->IsVisible() && !pane->IsNoFocus()) {
            target = pane;
            steps += isForward ? -1 : 1;
        }
    }
    if (!target)
        return;
    const ObjRef<HXSubPane> self = this;
    outer->SetFocus(target);
    const auto findElement = isForward ? &FocusNavigation::GetFirstUIElement : &FocusNavigation::GetLastUIElement;
    // Going forward enters the target at its first element and going back at its last, so the
    // movement reads as continuous. A numeric bar keeps the focus itself.
    if (RKUIObject* element = findElement(target, RKUIO_VISIBLE); element && !target->IsTypeOf(CT_HX_NUMERIC_BAR))
        target->SetFocus(element);
    if (self)
        HXStylizedWindow::RevealFocusAround(*this);
}

// `number` counts from 1. Returns whether an item was activated.
bool HXSubPane::SelectNthElement(std::int32_t number)
{
    // The test lowers `number` for each usable item and succeeds when it reaches 0. If the first
    // child is unusable, 2 selects the third child. Zero and negative numbers match nothing.
    const ObjRef<RKUIObject> item = FindItem<RKUIObject>(*this, [&number](const RKUIObject& child) {
        return FocusNavigation::IsUIElement(&child, RKUIO_VISIBLE) && number > 0 && --number == 0;
    });
    if (!item || !item->IsEnabled())
        return false;
    item->SetHighlighted();
    SetFocus(item);
    if (auto* button = Cast<HXButton>(item))
        button->SendActivationEvent();
    else if (auto* menu = Cast<HXMenu>(item))
        menu->HandleClick();
    else
        return false;
    return true;
}

// Returns whether an item has the focus. Unlike a click, this never closes a menu.
bool HXSubPane::ActivateFocus()
{
    RKUIObject* item = GetFocus();
    // A disabled item still counts as focused, so the result is true and the event is consumed
    // without effect.
    if (!item || !item->IsEnabled())
        return item;
    if (auto* menu = Cast<HXMenu>(item)) {
        menu->SendActivationEvent();
        menu->ClearClickedOnce();
        menu->Open();
    } else if (auto* button = Cast<HXButton>(item)) {
        button->SendActivationEvent();
    }
    return true;
}

// Keys are for this list unless the focus lies inside one of its items.
static bool TakesKeys(HXSubPane& list) { return !g_kRootWindow.GetMouseGrabOwner() && list.FocusHeight() < 2; }

void HXSubPane::KeyboardHandler(RKEvent* event)
{
    const ObjRef<HXSubPane> self = this;
    if (TakesKeys(*this) && g_kKeyboardBinding.HandleKey(event, this))
        return;
    if (self)
        CallNextHandler(event);
}

void HXSubPane::HandleSelectOption(RKEvent* event)
{
    const ObjRef<HXSubPane> self = this;
    bool isConsumed = false;
    if (const auto* choice = Cast<RKIntEvent>(event); choice && TakesKeys(*this)) {
        if (event->GetEventType() == ET_INPUT_SELECT_X) {
            isConsumed = SelectNthElement(choice->GetValue());
            if (self)
                Layout();
        } else if (choice->GetValue() == 0) {
            isConsumed = ActivateFocus();
        } else {
            // Decided before the step, since moving the focus may destroy the list. The event is
            // consumed even when the focus finds nowhere to go.
            isConsumed = GetTrueNumChildren() > 0;
            StepFocus(choice->GetValue());
        }
    }
    if (isConsumed)
        event->SetDestination(nullptr);
    else if (self)
        CallNextHandler(event);
}

void HXSubPane::Fields(Record& record)
{
    RKPane::Fields(record);
    // The order of the values is the order in the record, after those of the base class.
    record.Values(spacing, expandToFillParent);
}
