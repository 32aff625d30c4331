#pragma once

#include "ui/controls/RKButtonBase.h"
#include "widgets/Palette.h"

class RKBoolEvent;

// What HXButton and HXRoundedButton have in common: a body colour and a text colour for each state, a highlight that
// follows the keyboard focus, and a click that is heard and reported to the button's ancestors. Scripts and saved games
// do not know this class.
class StateColoredButton : public RKButtonBase {
public:
    // These take effect at the next change of state or `SetColorBasedOnFlags`.
    void SetNormalColor(const NiColorA& color) { bodyColors.normal = color; }
    void SetSelectedColor(const NiColorA& color) { bodyColors.selected = color; }
    void SetHighlightedColor(const NiColorA& color) { bodyColors.highlighted = color; }
    void SetDisabledColor(const NiColorA& color) { bodyColors.disabled = color; }
    void SetTextColor(const NiColorA& color) { textColors.normal = color; }
    void SetSelectedTextColor(const NiColorA& color) { textColors.selected = color; }
    void SetHighlightedTextColor(const NiColorA& color) { textColors.highlighted = color; }
    void SetDisabledTextColor(const NiColorA& color) { textColors.disabled = color; }
    virtual void SetColorBasedOnFlags() = 0;

    void SetEnabled(bool = true) override { ChangeState(RKUIO_ENABLED, true); }
    void SetDisabled(bool update = true) override;
    void SetSelected(bool = true) override { ChangeState(RKUIO_SELECTED, true); }
    void SetNotSelected(bool = true) override { ChangeState(RKUIO_SELECTED, false); }
    void SetHighlighted(bool update = true) override;
    void SetNotHighlighted(bool = true) override { ChangeState(RKUIO_HIGHLIGHTED, false); }

    // Takes the focus from another button, so that Enter works this one.
    void MouseEntered(RKUIObject* previous) override;
    void GotTrueFocus(bool update) override;
    void LostTrueFocus(bool update) override;
    void SetFocus(RKUIObject*, bool = true) override {} // the pieces of a button never take the focus

    // Queues the activation event and plays the click. Then ET_HX_BUTTON_CLICKED goes to the ancestors.
    void SendActivationEvent() override;
    // Has one ancestor after another process the event, up to but excluding the top window, until one sets its value to
    // true. Returns whether one did.
    static bool OfferClickToAncestors(const RKUIObject& origin, RKBoolEvent& click);

protected:
    explicit StateColoredButton(std::int32_t id) : RKButtonBase(id) {}
    explicit StateColoredButton(const NiColorA& highlightedTextColor);

    const NiColorA& ForCurrentState(const LevelColors& colors) const;
    virtual void StateChanged(std::uint32_t /*flag*/) { SetColorBasedOnFlags(); }
    virtual void Activated() {} // runs just before the ancestors are told

    void BodyColorFields(Record& record);
    void TextColorFields(Record& record);

    LevelColors bodyColors, textColors;

private:
    void ChangeState(std::uint32_t flag, bool on);
};
