#pragma once

#include "widgets/HXButton.h"

#include <array>

// A button that cycles through up to four states. Its caption is a fixed text followed by the current state's value,
// and each state has its own event, which is sent when the player switches to it. A state without a value ends the
// cycle.
class HXToggle : public HXButton {
    RK_CLASS(HXToggle, HXButton, CT_HX_TOGGLE, Creatable{}, OwnHandlers{})

    static constexpr std::int32_t MAX_STATES = 4;
    struct State {
        RKString value;
        EventRef event;
    };
    using States = std::array<State, MAX_STATES>;

    explicit HXToggle(std::int32_t id = 0) : HXButton(id) {}
    HXToggle(const RKString& caption, std::int32_t state, States newStates, std::int32_t buttonFlags = HXB_DEFAULTS);

    // None of these sends an event. An index that is out of range is ignored.
    std::int32_t GetState() const { return current; }
    void SetState(std::int32_t index, bool update = true);
    void SetStateValue(std::int32_t index, const RKString& value, RKEvent* event);
    void SetStateValues(const RKString& caption, std::int32_t state, States newStates);

    const RKString& GetPrimaryCaption() const { return primaryCaption; } // ends with a blank
    // Shows at the next change of state.
    void SetPrimaryCaption(const RKString& caption) { primaryCaption = caption + " "; }

    void SendActivationEvent() override; // moves to the next state first
    NiPoint2 GetDesiredSize() override;  // fits the widest state
    void Fields(Record& record) override;

    static ClassHandlers Handlers();

private:
    bool HasValue(std::int32_t index) const;
    void SwitchTo(std::int32_t index);

    void KeyboardHandler(RKEvent* event);

    RKString primaryCaption;
    States states;
    std::int32_t current = 0;
};
