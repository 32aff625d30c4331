/*
 * Turns changes of the state flags into recolouring, and an activation into a sound and a click
 * event that climbs through the parents. Most setters go through ChangeState, which calls the
 * virtual StateChanged only when a flag really flips; by default that recolours the button.
 * Disabling goes through the base class instead and then reports the change in the same way.
 */
#include "widgets/StateColoredButton.h"

#include "framework/EventTypes.h"
#include "framework/events/TypedEvents.h"
#include "framework/objects/Record.h"
#include "ui/RKRootPane.h"
#include "widgets/FocusNavigation.h"
#include "widgets/InterfaceSounds.h"

// The colours are copied out of the palette here, so a later change of the palette does not reach
// buttons that already exist.
StateColoredButton::StateColoredButton(const NiColorA& highlightedTextColor)
    : RKButtonBase(0.0f, 0.0f), bodyColors(GetLevelColors(0)),
      textColors{g_kHXMenuTextColor, g_kHXMenuTextHighlightColor, highlightedTextColor, g_kHXMenuTextColor}
{
    SetBatchChildPolys(false);
}

// Disabled outranks selected, and selected outranks highlighted. The result refers into `colors`,
// which must outlive its use.
const NiColorA& StateColoredButton::ForCurrentState(const LevelColors& colors) const
{
    if (!IsEnabled())
        return colors.disabled;
    if (IsSelected())
        return colors.selected;
    return IsHighlighted() ? colors.highlighted : colors.normal;
}

void StateColoredButton::ChangeState(std::uint32_t flag, bool on)
{
    if (HasFlag(flag) == on)
        return;
    SetFlag(flag, on);
    StateChanged(flag);
}

void StateColoredButton::SetDisabled(bool update)
{
    if (!IsEnabled())
        return;
    RKButtonBase::SetDisabled(update);
    StateChanged(RKUIO_ENABLED);
}

void StateColoredButton::SetHighlighted(bool)
{
    // Asked before the flag is set, so a button that is already highlighted stays silent.
    if (!IsHighlighted())
        InterfaceSounds::RequestBeep();
    ChangeState(RKUIO_HIGHLIGHTED, true);
}

// Not in a list, where the focus may mean a choice, nor between the parts of a full-screen view.
void StateColoredButton::MouseEntered(RKUIObject* previous)
{
    RKButtonBase::MouseEntered(previous);
    RKUIObject* focused = g_kRootWindow.GetTrueFocus();
    if (!focused || !(focused->IsTypeOf(CT_HX_BUTTON) || focused->IsTypeOf(CT_HX_ROUNDED_BUTTON)))
        return;
    // The nearest shared ancestor decides. Two buttons whose closest common pane is a sub pane or
    // the main window leave the focus alone.
    const RKUIObject* common = focused->GetCommonAncestor(this);
    if (common && !common->IsTypeOf(CT_HX_SUB_PANE) && !common->IsTypeOf(CT_MAIN_WINDOW))
        FocusNavigation::ForceFocusOnObject(this);
}

void StateColoredButton::GotTrueFocus(bool update)
{
    SetHighlighted(false);
    // Needed when the button was highlighted already: ChangeState then returns early and recolours
    // nothing, so colours set since would not show.
    SetColorBasedOnFlags();
    if (update)
        Layout();
}

void StateColoredButton::LostTrueFocus(bool update)
{
    RKButtonBase::LostTrueFocus(update);
    SetNotHighlighted(update);
}

void StateColoredButton::SendActivationEvent()
{
    RKButtonBase::SendActivationEvent();
    InterfaceSounds::Play("UIButtonClicked");
    Activated();
    auto* click = NewEvent<RKBoolEvent>(ET_HX_BUTTON_CLICKED, this, nullptr, false);
    // Keeps the event alive through the whole climb, as the handlers get only a plain pointer.
    const EventRef owner = click;
    OfferClickToAncestors(*this, *click);
}

bool StateColoredButton::OfferClickToAncestors(const RKUIObject& origin, RKBoolEvent& click)
{
    ObjRef<RKPane> ancestor = origin.GetParent();
    while (ancestor && !ancestor->IsTypeOf(CT_TOP_WINDOW)) {
        click.SetDestination(ancestor);
        ancestor->ProcessEvent(&click);
        if (click.GetValue())
            return true;
        ancestor = ancestor ? ancestor->GetParent() : nullptr; // its handler may have deleted it
    }
    return false;
}

void StateColoredButton::BodyColorFields(Record& record)
{
    record.Values(bodyColors.normal, bodyColors.selected, bodyColors.highlighted, bodyColors.disabled);
}

// Highlighted comes before selected here, unlike in BodyColorFields. The order is part of the
// recorded layout, so the two must not be aligned.
void StateColoredButton::TextColorFields(Record& record)
{
    record.Values(textColors.normal, textColors.highlighted, textColors.selected, textColors.disabled);
}
