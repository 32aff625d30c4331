/*
 * Shows a number as a filled gauge with a thumb, a percentage, a marker and optional arrow
 * buttons, and lets the player change it by mouse or key. Changes by the player go through
 * ChangeByPlayer, which sends a copy of the update event, stores the value and redraws, while
 * SetValue alone stores without redrawing. UpdateGauge derives the fill, thumb, marker and label
 * from the present values, and Resize runs it once the pieces have their sizes. Both place the
 * pieces only if GetPieces finds the complete set.
 */
#include "widgets/HXNumericBar.h"

#include "framework/EventTypes.h"
#include "framework/events/HandlerRegistry.h"
#include "framework/events/RKEventManager.h"
#include "framework/events/TypedEvents.h"
#include "framework/input/RKIEvent.h"
#include "framework/math/ToInt.h"
#include "framework/objects/Record.h"
#include "platform/Format.h"
#include "ui/RKRootPane.h"
#include "ui/controls/RKFrame.h"
#include "ui/controls/RKIcon.h"
#include "ui/drawing/RKIconManager.h"
#include "ui/text/RKParagraph.h"
#include "widgets/HXRoundedButton.h"
#include "widgets/HXSubPane.h"
#include "widgets/InterfaceSounds.h"
#include "widgets/KeyboardBinding.h"
#include "widgets/WidgetIcons.h"

#include <algorithm>
#include <cmath>

ClassHandlers HXNumericBar::Handlers()
{
    return {
        On<&HXNumericBar::HandleKeyboard>(ET_KEYBOARD, "HXNumericBar::HandleKeyboard"),
        On<&HXNumericBar::HandleSelectOption>(ET_INPUT_SELECT_OPTION, "HXNumericBar::HandleSelectOption"),
        On<&HXNumericBar::HandleSelectOption>(ET_INPUT_CLOSE_MENU, "HXNumericBar::HandleSelectOption"),
        On<&HXNumericBar::HandleMouse>(ET_MOUSE, "HXNumericBar::HandleMouse"),
        On<&HXNumericBar::HandleArrow>(ET_POWER_CONTROL_ARROW, "HXNumericBar::HandleArrow"),
    };
}

// The order of the AddChild calls sets the positions by which GetPieces and other methods look up
// the children, both here and inside the track. A piece added in between would shift those after
// it. UpdateGauge comes after all of them because it needs the complete set.
HXNumericBar::HXNumericBar(float width, float height) : RKPane(width, height)
{
    constexpr NiColorA black{0, 0, 0, 1}, shade{0.1f, 0.1f, 0.1f, 0.15f};
    const auto add = [this](RKUIObject* piece, float pieceWidth) {
        piece->Resize(pieceWidth, GetHeight(), false);
        AddChild(piece, 0, 0, false);
    };
    AddChild(new RKParagraph("", 1, &black), 0, 0, false);
    AddChild(new RKParagraph("", 1, &black), 0, 0, false);
    for (const bool up : {false, true})
        AddChild(
            new HXRoundedButton(up ? ">" : "<", NewEvent<RKBoolEvent>(ET_POWER_CONTROL_ARROW, this, this, up), 0, 0), 0,
            0, false);
    for (const std::int32_t icon : {WidgetIcons::BAR_THUMB, WidgetIcons::BAR_MARKER})
        add(WidgetIcons::Create(icon), WidgetIcons::GetSize(icon).x);

    auto* frame = new RKFrame(WidgetIcons::GetGroupName(), WidgetIcons::BAR_FRAME, {});
    frame->SetEdgeStretch(NineSlice::NO_STRETCH_TB | NineSlice::NO_STRETCH_LR, false);
    add(frame, width);

    auto* track = new RKPane;
    track->SetBatchChildPolys(false);
    for (const NiColorA* color : std::initializer_list<const NiColorA*>{&shade, &normalColor, &emptyColor})
        track->AddChild(WidgetIcons::Create(WidgetIcons::PLATE, color), 0, 0, false);
    track->GetTrueNthChild(BACKGROUND)->Resize(width, height, false);
    add(track, width);

    UpdateGauge();
    // The argument is the update flag, as in SetDisabled: the bar becomes enabled, without a
    // layout.
    SetEnabled(false);
}

// Returns the complete set or nothing, so callers test once and then use the pointers unchecked.
// The track is tested first because three of the pieces are its own children.
std::optional<HXNumericBar::Pieces> HXNumericBar::GetPieces() const
{
    auto* track = GetOwnChild<RKPane>(TRACK);
    if (!track)
        return std::nullopt;
    const Pieces pieces{GetText(),
                        GetPercentageText(),
                        GetOwnChild<HXRoundedButton>(LEFT_BUTTON),
                        GetOwnChild<HXRoundedButton>(RIGHT_BUTTON),
                        GetOwnChild<RKIcon>(THUMB),
                        GetMarker(),
                        GetOwnChild<RKFrame>(FRAME),
                        track,
                        track->GetOwnChild<RKIcon>(ALTERNATE_SECTION),
                        track->GetOwnChild<RKIcon>(FILL),
                        track->GetOwnChild<RKIcon>(BACKGROUND)};
    if (pieces.text && pieces.percentage && pieces.leftButton && pieces.rightButton && pieces.thumb && pieces.marker &&
        pieces.frame && pieces.alternateSection && pieces.fill && pieces.background)
        return pieces;
    return std::nullopt;
}

RKParagraph* HXNumericBar::GetText() const { return GetOwnChild<RKParagraph>(TEXT); }
RKParagraph* HXNumericBar::GetPercentageText() const { return GetOwnChild<RKParagraph>(PERCENTAGE); }
RKIcon* HXNumericBar::GetMarker() const { return GetOwnChild<RKIcon>(MARKER); }

// -- The value --------------------------------------------------------------------------------------------------------

void HXNumericBar::SetValue(float newValue)
{
    // Clicks when the value enters another step of keyInterval: with 10, going from 19 to 20
    // clicks and going from 12 to 18 does not. Because trunc rounds toward zero, -9 to 9 counts as
    // one step. The test for 0 also prevents a division by zero.
    if (keyInterval != 0 && IsCompletelyVisible() &&
        std::trunc(value / keyInterval) != std::trunc(newValue / keyInterval))
        InterfaceSounds::PlayUnlessPlaying("UINumericBarClick");
    value = newValue;
}

void HXNumericBar::SetMarkerValue(float newValue)
{
    markerValue = newValue;
    if (useMarker)
        UpdateGauge(true);
}

void HXNumericBar::SetUpdateEvent(const RKEvent* event) { updateEvent = event ? event->Duplicate() : nullptr; }

float HXNumericBar::ToFraction(float number) const
{
    // An empty range gives 0 instead of a division by zero. The result is not clamped, so a number
    // outside the range gives a fraction below 0 or above 1.
    return maximum == minimum ? 0 : (number - minimum) / (maximum - minimum);
}
float HXNumericBar::Clamp(float number) const { return std::min(std::max(number, minimum), maximum); }

// The value at this fraction of the range, rounded to the nearest twentieth of the marker value.
float HXNumericBar::Snap(float fraction) const
{
    // Steps count from the minimum. For a range of 0 to 200 and a marker value of 100 the step is
    // 5: fraction 0.262 gives the offset 52.4, which rounds to 10 steps, or 50. A marker value of
    // 0 turns snapping off.
    const float offset = fraction * (maximum - minimum), step = markerValue / 20;
    return Clamp(minimum + (step == 0 ? offset : std::round(offset / step) * step));
}

std::int32_t HXNumericBar::GetPercentage() const
{
    // The marker, when used, stands for 100 percent, so the reading can go higher: with minimum 0
    // and marker 100, a value of 150 reads 150.
    const float whole = (useMarker ? markerValue : maximum) - minimum;
    const std::int32_t percentage = whole == 0 ? 0 : ToInt((value - minimum) / whole * 100 + 0.5f);
    // A value just above the minimum that rounds to 0 is shown as 1, so 0 never appears while
    // something is left.
    return percentage == 0 && value > minimum ? 1 : percentage;
}

// Does not clamp; the callers do so first. The event goes out even if the value stays the same, as
// when Step runs at the maximum.
void HXNumericBar::ChangeByPlayer(float newValue)
{
    if (RKEvent* copy = updateEvent ? updateEvent->Duplicate() : nullptr) {
        copy->SetSource(this);
        if (auto* change = Cast<RKFloatEvent>(copy))
            change->SetValue(newValue);
        g_kEventManager.AddEvent(copy);
    }
    SetValue(newValue);
    UpdateGauge(true);
}

void HXNumericBar::Step(bool up) { ChangeByPlayer(Clamp(value + (up ? keyInterval : -keyInterval))); }

// -- Appearance -------------------------------------------------------------------------------------------------------

void HXNumericBar::SetUseButtons(bool on)
{
    useButtons = on;
    for (const Child position : {LEFT_BUTTON, RIGHT_BUTTON})
        if (RKUIObject* button = GetTrueNthChild(position))
            on ? button->SetVisible(false) : button->SetNotVisible(false);
    Resize(GetWidth(), GetHeight());
}

void HXNumericBar::SetNormalColor(const NiColorA& color)
{
    // Stored as well as shown, because UpdateGauge repaints the fill from this member.
    normalColor = color;
    if (const auto pieces = GetPieces()) {
        pieces->fill->SetColor(&color);
        pieces->alternateSection->SetColor(&color);
    }
}

void HXNumericBar::SetEmptyColor(const NiColorA& color)
{
    emptyColor = color;
    if (const auto pieces = GetPieces())
        pieces->background->SetColor(&color);
}

void HXNumericBar::UpdateIconGroup()
{
    if (const auto pieces = GetPieces()) {
        pieces->frame->SetIconGroupName(WidgetIcons::GetGroupName(), false);
        pieces->thumb->SetIconGroupName(WidgetIcons::GetGroupName(), false);
    }
}

float HXNumericBar::GetPositionFromAbsolutePercentage(float fraction) const
{
    const auto pieces = GetPieces();
    if (!pieces)
        return 0;
    return (pieces->track->GetWidth() - pieces->thumb->GetWidth()) * fraction +
           (useButtons ? pieces->leftButton->GetRight() : 0);
}

void HXNumericBar::Resize(float width, float height, bool update)
{
    RKUIObject::Resize(width, height, false);
    width = GetWidth(), height = GetHeight(); // in whole pixels, so that resizing to the present size changes nothing
    const float trackHeight = height - g_kIconManager.ToScreenHeight(2);

    // The buttons come first: they call a script for their shape.
    const ObjRef<HXNumericBar> self = this;
    const NiPoint2 cap = WidgetIcons::GetSize(WidgetIcons::LEFT_CAP);
    // Keeps the cap's proportions at the height of the bar. A cap 16 wide and 32 high, with an
    // indent of 2 and a bar 24 high, gives (20 + 4) * 24 / 32 = 18.
    const float buttonWidth = cap.y > 0 ? (1.25f * cap.x + 2 * DEFAULT_HX_INDENT_HORIZ) * height / cap.y : 0;
    for (const Child position : {LEFT_BUTTON, RIGHT_BUTTON})
        if (RKUIObject* button = self ? GetTrueNthChild(position) : nullptr)
            button->Resize(buttonWidth, 0.8f * trackHeight, false);
    const auto pieces = self ? GetPieces() : std::nullopt;
    if (!pieces)
        return;

    const float buttonTop = (height - pieces->leftButton->GetHeight()) / 2;
    pieces->leftButton->SetPosition(0, buttonTop, false);
    pieces->rightButton->SetPosition(GetWidth() - pieces->rightButton->GetWidth(), buttonTop, false);
    pieces->background->Resize(width, trackHeight, false);
    pieces->marker->Resize(pieces->marker->GetWidth(), trackHeight, false);
    pieces->thumb->Resize(pieces->thumb->GetArtworkSize().x, height, false);
    pieces->track->Resize(GetWidth() - (useButtons ? 2 * pieces->leftButton->GetWidth() : 0), trackHeight, false);
    // UpdateGauge moves the track, and the frame and text below are placed from the track's
    // bounds, so they must come after it.
    UpdateGauge();
    pieces->frame->SetBounds(pieces->track->GetBounds(), false);
    pieces->text->SetPosition(pieces->track->GetLeft() + 4 * DEFAULT_HX_INDENT_HORIZ,
                              (height - pieces->text->GetHeight()) / 2, false);
    if (update)
        Layout();
}

static NiColorA Brighten(const NiColorA& color, float factor)
{
    return {std::min(color.r * factor, 1.0f), std::min(color.g * factor, 1.0f), std::min(color.b * factor, 1.0f),
            color.a};
}

void HXNumericBar::UpdateGauge(bool update)
{
    const auto pieces = GetPieces();
    if (!pieces)
        return;
    const float buttonsWidth = useButtons ? pieces->leftButton->GetWidth() + pieces->rightButton->GetWidth() : 0;
    // The distance that the thumb's left edge can move. A width of 300, two buttons of 30 and a
    // thumb of 20 leave 220. At half the range the fill then ends at 110 and the thumb stands at
    // 30 + 110 = 140.
    const float travel = GetWidth() - buttonsWidth - pieces->thumb->GetWidth();
    pieces->track->SetPosition(useButtons ? pieces->leftButton->GetRight() : 0, g_kIconManager.ToScreenHeight(1),
                               false);
    const RKRect track = pieces->track->GetBounds();

    const float end = ToFraction(value) * travel;
    // Above alternateValue the fill stops there and the alternate section covers the rest. With a
    // travel of 220, the value at 0.5 and alternateValue at 0.4 of the range, the fill is 88 wide
    // and the section 22.
    const bool isAlternate = useAlternateColor && value > alternateValue;
    pieces->fill->SetBounds({0, 0, isAlternate ? ToFraction(alternateValue) * travel : end, track.height}, false);
    pieces->alternateSection->SetBounds({pieces->fill->GetRight(), 0, end - pieces->fill->GetRight(), track.height},
                                        false);
    isAlternate ? pieces->alternateSection->SetVisible(false) : pieces->alternateSection->SetNotVisible(false);
    pieces->thumb->SetPosition(track.left + end, 0, false);
    pieces->marker->SetPosition(track.left + ToFraction(markerValue) * travel - pieces->marker->GetWidth() / 2,
                                track.top, false);

    const float brightness = IsInTrueFocusPath() ? 1.2f : 1;
    const NiColorA fillColor = Brighten(normalColor, brightness), backgroundColor = Brighten(emptyColor, brightness);
    pieces->fill->SetColor(&fillColor);
    pieces->background->SetColor(&backgroundColor);

    RKParagraph& percentage = *pieces->percentage;
    percentage.SetString(Format("%3d%%", GetPercentage()), false);
    percentage.SetPosition(track.GetRight() - percentage.GetWidth() - 2 * DEFAULT_HX_INDENT_HORIZ,
                           track.top + (track.height - percentage.GetHeight()) / 2, false);
    update ? Layout() : percentage.Layout();
}

void HXNumericBar::GotTrueFocusPath(bool update)
{
    RKPane::GotTrueFocusPath(update);
    ShowThumb(WidgetIcons::BAR_THUMB_FOCUSED, update);
}

void HXNumericBar::LostTrueFocusPath(bool update)
{
    RKPane::LostTrueFocusPath(update);
    ShowThumb(WidgetIcons::BAR_THUMB, update);
}

void HXNumericBar::ShowThumb(std::int32_t iconNumber, bool update)
{
    if (auto* thumb = GetOwnChild<RKIcon>(THUMB))
        thumb->SetIconNum(iconNumber);
    UpdateGauge(update);
}

// -- Input ------------------------------------------------------------------------------------------------------------

void HXNumericBar::SetDisabled(bool update)
{
    // Released here because HandleMouse passes events on while the bar is disabled, and so would
    // not reach its own release of the grab.
    g_kRootWindow.ReleaseMouse(this);
    RKPane::SetDisabled(update);
}

void HXNumericBar::HandleArrow(RKEvent* event)
{
    if (const auto* up = Cast<RKBoolEvent>(event); up && IsEnabled())
        Step(up->GetValue());
    CallNextHandler(event);
}

void HXNumericBar::HandleKeyboard(RKEvent* event)
{
    const ObjRef<HXNumericBar> self = this;
    if (!g_kKeyboardBinding.HandleKey(event, this) && self)
        CallNextHandler(event);
}

// The select key steps up and the close-menu key steps down. Either is consumed, or the same key would steer the ship
// too.
void HXNumericBar::HandleSelectOption(RKEvent* event)
{
    const ObjRef<HXNumericBar> self = this;
    const auto* choice = Cast<RKIntEvent>(event);
    const bool isSelect = event->GetEventType() == ET_INPUT_SELECT_OPTION;
    // A select event with a nonzero number moves the focus of the list by that many places, which
    // needs a list but not an enabled bar. A close event or a number of 0 changes the value
    // instead.
    const std::int32_t focusSteps = isSelect && choice ? choice->GetValue() : 0;
    auto* list = Cast<HXSubPane>(GetParent());
    const bool acts = focusSteps != 0 ? list != nullptr : IsEnabled();
    if (acts)
        focusSteps != 0 ? list->StepFocus(focusSteps) : Step(isSelect);
    if (self)
        CallNextHandler(event);
    // Cleared only after the next handler has had the event. This stands outside the test of self
    // because the event must count as consumed even if the step destroyed the bar.
    if (acts)
        event->SetDestination(nullptr);
}

void HXNumericBar::HandleMouse(RKEvent* event)
{
    auto* mouse = Cast<RKMouseEvent>(event);
    const auto pieces = GetPieces();
    if (!IsCompletelyVisible()) { // a key may close its window while the mouse drags it
        g_kRootWindow.ReleaseMouse(this);
        return;
    }
    if (!mouse || !pieces || !IsEnabled()) {
        CallNextHandler(event);
        return;
    }
    const bool isHeld = g_kRootWindow.GetMouseGrabOwner() == this;
    const auto isOver = [mouse](const RKUIObject* button) {
        return button->IsWithin(mouse->GetPoint() - button->GetPosition());
    };
    // The arrow buttons get their own mouse events, except during a drag, which goes on when the
    // mouse passes over them.
    if (useButtons && !isHeld && (isOver(pieces->leftButton) || isOver(pieces->rightButton))) {
        CallNextHandler(event);
        mouse->SetHandled();
        return;
    }

    const float travel = pieces->track->GetWidth() - pieces->thumb->GetWidth();
    // Measured from the track's left edge: with the track at 30 and a travel of 200, x 130 gives
    // 0.5. Beyond the ends the fraction leaves the range 0 to 1, and Snap or Clamp brings the
    // value back.
    const float fraction = travel > 0 ? (mouse->GetX() - pieces->track->GetLeft()) / travel : 0;
    const bool isLeftButton = mouse->IsButtonEvent() && (mouse->GetButtonNum() & RKMouseEvent::MEF_BUTTON_LEFT);
    if (isLeftButton && (mouse->GetFlags() & RKMouseEvent::MEF_BUTTON_DOWN)) {
        ChangeByPlayer(Snap(fraction));
        g_kRootWindow.SetMouseOver(this);
        g_kRootWindow.GrabMouse(this);
        if (RKPane* pane = GetParent())
            pane->SetFocus(this);
    } else if (isLeftButton) {
        g_kRootWindow.ReleaseMouse(this);
    } else if (isHeld && !mouse->IsButtonEvent()) {
        // A drag is clamped but not snapped, unlike a press, so the value follows the mouse
        // without jumps between steps.
        ChangeByPlayer(Clamp(minimum + fraction * (maximum - minimum)));
    } else {
        CallNextHandler(event);
        return;
    }
    mouse->SetHandled();
}

void HXNumericBar::Fields(Record& record)
{
    RKPane::Fields(record);
    std::int32_t startMark = 7, endMark = 456654; // part of the file format; never checked
    // These calls fix the order of the stored data. Moving, adding or removing a value would shift
    // whatever follows it and make existing data read wrongly.
    record.Values(startMark, minimum, maximum, value, useMarker, useAlternateColor, useButtons);
    record.Values(markerValue, alternateValue, keyInterval);
    updateEvent.Fields(record);
    record.Values(normalColor, emptyColor, endMark);
}
