/*
 * Steps a button through its states by click or key and keeps its name and activation event in
 * line with the current one. Changes of state go through SetState, which hands both to the base
 * button; SwitchTo adds the sending of the event. The states' values also decide where the cycle
 * ends and how wide the button wants to be.
 */
#include "widgets/HXToggle.h"

#include "framework/CharacterCodes.h"
#include "framework/events/HandlerRegistry.h"
#include "framework/input/RKIEvent.h"
#include "framework/objects/Record.h"
#include "ui/controls/RKIcon.h"
#include "ui/text/RKParagraph.h"

#include <algorithm>

ClassHandlers HXToggle::Handlers()
{
    return {
        On<&HXToggle::KeyboardHandler>(ET_KEYBOARD, "HXToggle::KeyboardHandler"),
    };
}

static bool IsStateIndex(std::int32_t index) { return index >= 0 && index < HXToggle::MAX_STATES; }

HXToggle::HXToggle(const RKString& caption, std::int32_t state, States newStates, std::int32_t buttonFlags)
    : HXButton(caption, nullptr, buttonFlags)
{
    SetStateValues(caption, state, std::move(newStates));
}

// An index out of range simply has no value, so callers may ask about the one after the last
// state.
bool HXToggle::HasValue(std::int32_t index) const
{
    return IsStateIndex(index) && states[static_cast<std::size_t>(index)].value.GetLength() > 0;
}

void HXToggle::SetState(std::int32_t index, bool update)
{
    if (!IsStateIndex(index))
        return;
    current = index;
    const State& state = states[static_cast<std::size_t>(index)];
    SetActivationEvent(state.event);
    SetName(primaryCaption + state.value, update);
}

void HXToggle::SetStateValue(std::int32_t index, const RKString& value, RKEvent* event)
{
    if (!IsStateIndex(index))
        return;
    states[static_cast<std::size_t>(index)] = {value, event};
    // The changed state may be the one on show, so the current one is applied again.
    SetState(current);
}

void HXToggle::SetStateValues(const RKString& caption, std::int32_t state, States newStates)
{
    // The caption must be set first, because SetState builds the name from it.
    SetPrimaryCaption(caption);
    states = std::move(newStates);
    SetState(IsStateIndex(state) ? state : 0);
}

void HXToggle::SwitchTo(std::int32_t index)
{
    const ObjRef<HXToggle> self = this;
    // The state changes before the event is sent, so the event is that of the new state.
    SetState(index);
    if (self)
        HXButton::SendActivationEvent();
}

// With values in states 0 and 1 only, state 1 finds nothing at 2 and returns to 0.
void HXToggle::SendActivationEvent() { SwitchTo(HasValue(current + 1) ? current + 1 : 0); }

void HXToggle::KeyboardHandler(RKEvent* event)
{
    auto* key = Cast<RKKeyboardEvent>(event);
    const std::int32_t released =
        key && IsEnabled() && key->GetKeyState() == RKKeyboardEvent::KS_KEYUP ? key->GetUnicode() : 0;
    if (released == WC_RIGHT) {
        SendActivationEvent();
    } else if (released == WC_HOME) {
        SwitchTo(0);
    } else if (released == WC_END) {
        std::int32_t last = MAX_STATES - 1;
        // Searches down from the highest index for a state with a value and settles for 0 if there
        // is none.
        while (last > 0 && !HasValue(last))
            --last;
        SwitchTo(last);
    } else {
        CallNextHandler(event);
        return;
    }
    key->SetHandled();
}

NiPoint2 HXToggle::GetDesiredSize()
{
    const auto pieces = GetPieces();
    const RKFontGroup* font = pieces ? pieces->caption->GetFontGroup() : nullptr;
    if (!font)
        return HXButton::GetDesiredSize();
    float widest = 0;
    TextLayout layout;
    // Measuring all states keeps the desired width the same whichever one is current.
    for (const State& state : states) {
        layout.Lay((primaryCaption + state.value).GetText(), *font, {});
        widest = std::max(widest, layout.GetWidth());
    }
    return {2 * pieces->leftCap->GetWidth() + pieces->marker->GetWidth() + 5 * DEFAULT_HX_INDENT_HORIZ + widest,
            pieces->marker->GetHeight()};
}

void HXToggle::Fields(Record& record)
{
    HXButton::Fields(record);
    record.WideText(primaryCaption);
    for (State& state : states) {
        record.WideText(state.value);
        state.event.Fields(record);
    }
    record.Values(current);
    // A bad index from a record would reach outside `states`, so it is reset and the record is
    // marked as failed.
    if (!IsStateIndex(current)) {
        current = 0;
        record.Fail();
    }
}
