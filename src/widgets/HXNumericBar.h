#pragma once

#include "framework/math/RKColorA.h"
#include "ui/RKPane.h"

#include <optional>

class HXRoundedButton;
class RKFrame;
class RKIcon;
class RKParagraph;

// A slider. The player changes its value by pressing or dragging on the track, with the two arrow buttons, or with the
// menu keys; each such change queues a copy of the update event (an RKFloatEvent) with the new value.
//
// The setters only store their values, unless noted: `UpdateGauge` shows them. The arrow buttons get their size in
// `Resize`.
class HXNumericBar : public RKPane {
    RK_CLASS(HXNumericBar, RKPane, CT_HX_NUMERIC_BAR, Creatable{}, OwnHandlers{})

    explicit HXNumericBar(std::int32_t id = 0) : RKPane(id) {}
    HXNumericBar(float width, float height);

    float GetMinimum() const { return minimum; }
    float GetMaximum() const { return maximum; }
    void SetRange(float from, float to) { minimum = from, maximum = to; }
    float GetValue() const { return value; }
    void SetValue(float newValue); // not clamped; clicks when it crosses a multiple of the key interval
    float GetKeyInterval() const { return keyInterval; }
    void SetKeyInterval(float interval) { keyInterval = interval; }
    void SetUpdateEvent(const RKEvent* event); // keeps a copy

    // The marker stands at a reference value. While it is used, that value counts as 100%, and setting it redraws the
    // bar.
    void SetMarkerValue(float newValue);
    void SetUseMarker(bool on) { useMarker = on; }
    // The part of the fill above the alternate value is drawn as a separate section.
    void SetAlternateValue(float newValue) { alternateValue = newValue; }
    void SetUseAlternateColor(bool on) { useAlternateColor = on; }
    // These show at once.
    void SetUseButtons(bool on);
    void SetNormalColor(const NiColorA& color);
    void SetEmptyColor(const NiColorA& color);

    RKParagraph* GetText() const; // a label on the track, for scripts to fill
    RKParagraph* GetPercentageText() const;
    RKIcon* GetMarker() const;
    // The x of the thumb's left edge for this fraction of the range.
    float GetPositionFromAbsolutePercentage(float fraction) const;

    void UpdateGauge(bool update = false);
    void UpdateIconGroup();
    void Step(bool up); // by the key interval, as the player does

    void Resize(float width, float height, bool update = true) override;
    void GotTrueFocusPath(bool update) override;
    void LostTrueFocusPath(bool update) override;
    void SetDisabled(bool update = true) override;
    void IconGroupsSwitched() override { UpdateIconGroup(); }
    void Fields(Record& record) override;

    static ClassHandlers Handlers();

private:
    enum Child { TEXT, PERCENTAGE, LEFT_BUTTON, RIGHT_BUTTON, THUMB, MARKER, FRAME, TRACK };
    enum TrackChild { ALTERNATE_SECTION, FILL, BACKGROUND };
    struct Pieces {
        RKParagraph *text, *percentage;
        HXRoundedButton *leftButton, *rightButton;
        RKIcon *thumb, *marker;
        RKFrame* frame;
        RKPane* track;
        RKIcon *alternateSection, *fill, *background;
    };
    std::optional<Pieces> GetPieces() const; // empty when a script has taken the bar apart

    float ToFraction(float number) const; // of the range
    float Clamp(float number) const;
    float Snap(float fraction) const;
    std::int32_t GetPercentage() const;
    void ChangeByPlayer(float newValue);
    void ShowThumb(std::int32_t iconNumber, bool update);

    void HandleKeyboard(RKEvent* event);
    void HandleSelectOption(RKEvent* event);
    void HandleMouse(RKEvent* event);
    void HandleArrow(RKEvent* event);

    float minimum = 0, maximum = 1, value = 0;
    bool useMarker = true, useAlternateColor = false, useButtons = true;
    float markerValue = 0.5f, alternateValue = 0, keyInterval = 0.1f;
    RKColorA normalColor{1, 1, 1, 1}, emptyColor{0, 0, 0, 1};
    EventRef updateEvent;
};
