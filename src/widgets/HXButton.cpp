/*
 * Builds a button from child pieces and keeps their places and colours in step with its caption,
 * flags and parent. Resize computes a row and places the pieces in it; Layout wraps the caption
 * first, then resizes, and then lets the list around the button refit itself. State changes go
 * through SetColorBasedOnFlags, which picks a colour from bodyColors for SetColor and then updates
 * the marker. The pieces are looked up anew by position on each call, and methods that need the
 * full set fall back or return early when GetPieces is empty.
 */
#include "widgets/HXButton.h"

#include "framework/objects/Record.h"
#include "ui/controls/RKIcon.h"
#include "ui/text/RKParagraph.h"
#include "widgets/HXCheckbox.h"
#include "widgets/HXStylizedWindow.h"
#include "widgets/HXSubPane.h"
#include "widgets/RowPieces.h"

#include <algorithm>

HXButton::HXButton(const RKString& name, RKEvent* event, std::int32_t buttonFlags, float width, float height,
                   std::int32_t bodyIcon)
    : StateColoredButton(g_kHXMenuTextHighlightColor), markerNormalColor(g_kHXButtonMarkerDefault),
      markerHighlightedColor(g_kHXButtonMarkerHighlighted), markerSelectedColor(g_kHXButtonMarkerSelected)
{
    // The children must be added in the order of Child, because GetPieces looks them up by
    // position.
    auto* captionPane = new RKPane;
    std::uint32_t textFlags = RKParagraph::RKPF_READ_ONLY;
    if (buttonFlags & HXBSF_WRAP_BUTTON_TEXT)
        textFlags |= RKParagraph::RKPF_WORD_WRAP;
    auto* caption = new RKParagraph(name, 1, nullptr, nullptr, 0, textFlags);
    captionPane->AddChild(caption, DEFAULT_HX_INDENT_HORIZ, DEFAULT_HX_INDENT_VERT, false);
    AddChild(captionPane, 0, 0, false);
    AddChild(WidgetIcons::Create(WidgetIcons::LEFT_CAP), 0, 0, false);
    AddChild(new HXCheckbox(0, 0), 0, 0, false);
    for (const std::int32_t icon :
         std::initializer_list<std::int32_t>{WidgetIcons::FOCUS_MARKER, bodyIcon, WidgetIcons::RIGHT_CAP})
        AddChild(WidgetIcons::Create(icon), 0, 0, false);

    // The flags must be in place first: the next two calls read them back to show either the check
    // box or the left cap and to set the mark.
    SetFlag(static_cast<std::uint32_t>(buttonFlags), true);
    SetChoosable(IsChoosable(), false);
    SetChosen(IsChosen(), false);
    SetActivationEvent(event);
    // Virtual calls do not reach a subclass from a constructor. GetReservedWidth therefore gives 0
    // here, and a subclass that reserves space has to resize again.
    HXButton::Resize(width, height, false);
    HXButton::SetColorBasedOnFlags();
}

std::optional<HXButton::Pieces> HXButton::GetPieces() const
{
    const Pieces pieces{GetOwnChild<RKPane>(CAPTION_PANE),
                        GetText(),
                        GetOwnChild<RKIcon>(LEFT_CAP),
                        GetOwnChild<RKIcon>(FOCUS_MARKER),
                        GetOwnChild<RKIcon>(RIGHT_CAP),
                        GetOwnChild<HXCheckbox>(CHECK_BOX),
                        GetTrueNthChild(BODY)};
    if (pieces.caption && pieces.leftCap && pieces.marker && pieces.rightCap && pieces.checkBox)
        return pieces;
    return std::nullopt;
}

HXStylizedWindow* HXButton::GetContainingWindow() const { return HXStylizedWindow::FindAround(*this); }

// -- Caption ----------------------------------------------------------------------------------------------------------

RKParagraph* HXButton::GetText() const
{
    const auto* pane = GetOwnChild<RKPane>(CAPTION_PANE);
    return pane ? pane->GetOwnChild<RKParagraph>(0) : nullptr;
}

RKString HXButton::GetName() const
{
    const RKParagraph* caption = GetText();
    return caption ? caption->GetString() : RKString();
}

void HXButton::SetName(const RKString& name, bool update)
{
    if (RKParagraph* caption = GetText())
        caption->SetString(name, false);
    Resize(GetWidth(), GetHeight(), update);
}

void HXButton::SetJustification(std::int32_t newJustification)
{
    justification = newJustification;
    if (const auto pieces = GetPieces()) {
        PlaceCaption(*pieces);
        pieces->captionPane->Layout();
    }
}

void HXButton::PlaceCaption(const Pieces& pieces) const
{
    // For a pane 0.2 wide and a caption 0.12 wide, the spare width is 0.08: centred text starts at
    // 0.04, and right-aligned text at 0.08 less the indent. Left-aligned text keeps the top indent
    // instead of being centred vertically.
    const float spareWidth = pieces.captionPane->GetWidth() - pieces.caption->GetWidth();
    const float middle = (pieces.captionPane->GetHeight() - pieces.caption->GetHeight()) / 2;
    if (justification == LEFT)
        pieces.caption->SetPosition(DEFAULT_HX_INDENT_HORIZ, DEFAULT_HX_INDENT_VERT, false);
    else if (justification == CENTER)
        pieces.caption->SetPosition(spareWidth / 2, middle, false);
    else if (justification == RIGHT)
        pieces.caption->SetPosition(spareWidth - DEFAULT_HX_INDENT_HORIZ, middle, false);
}

void HXButton::SetUseEndCapSpace(bool on, bool update)
{
    SetFlag(HXB_DONT_USE_END_CAP_SPACE, !on);
    Resize(GetWidth(), GetHeight(), update);
}

void HXButton::SetUseEndCaps(bool on, bool update)
{
    useEndCaps = on;
    if (update)
        Layout();
}

// -- Size and layout --------------------------------------------------------------------------------------------------

EndCapRow::Artwork HXButton::GetArtwork(const Pieces& pieces)
{
    return {pieces.leftCap->GetArtworkSize(), pieces.rightCap->GetArtworkSize()};
}

void HXButton::Resize(float width, float height, bool update)
{
    const auto pieces = GetPieces();
    if (!pieces)
        return;
    const RKPane* widthGiver = HasFlag(HXBSF_SIZE_TO_PARENT) ? GetParent() : nullptr;
    if (HasFlag(HXBSF_SIZE_TO_PARENT | HXBSF_SIZE_TO_TEXT))
        height = pieces->caption->GetHeight() + 2 * DEFAULT_HX_INDENT_VERT;
    const EndCapRow::Artwork artwork = GetArtwork(*pieces);
    // The reserved strip is taken off before the row is built and added back afterwards. With a
    // parent 0.3 wide and 0.05 reserved, the row gets 0.25 and the button ends up 0.3 wide, apart
    // from pixel rounding.
    const float rowWidth = (widthGiver ? widthGiver->GetWidth() : width) - GetReservedWidth();
    const EndCapRow row =
        HasFlag(HXBSF_SIZE_TO_TEXT) && !widthGiver
            ? EndCapRow::WithBodyWidth(artwork, pieces->caption->GetWidth() + 2 * DEFAULT_HX_INDENT_HORIZ, height)
        : HasFlag(HXBSF_WRAP_BUTTON_TEXT) ? EndCapRow::Tall(artwork, rowWidth, height)
                                          : EndCapRow::WithWidth(artwork, rowWidth, height);

    RKUIObject::Resize(row.GetWidth() + GetReservedWidth(), height, false);
    pieces->leftCap->SetBounds(row.leftCap, false);
    // The check box shares the left cap's bounds, so SetChoosable can swap the two without a
    // resize.
    pieces->checkBox->SetBounds(row.leftCap, false);
    pieces->marker->SetBounds(row.marker, false);
    pieces->body->SetBounds(row.body, false);
    pieces->rightCap->SetBounds(row.rightCap, false);
    pieces->captionPane->SetBounds(row.GetCaptionArea(IsUseEndCapSpace()), false);
    PlaceCaption(*pieces);
    if (update)
        Layout();
}

// Adds up the current widths of the pieces, so the result depends on the last Resize. The height
// is that of the marker, not of the caption.
NiPoint2 HXButton::GetDesiredSize()
{
    const auto pieces = GetPieces();
    if (!pieces)
        return RKUIObject::GetDesiredSize();
    return {pieces->leftCap->GetWidth() + pieces->marker->GetWidth() + pieces->caption->GetWidth() +
                pieces->rightCap->GetWidth() + 3 * DEFAULT_HX_INDENT_HORIZ + 2 * MARKER_INDENT_HORIZ,
            pieces->marker->GetHeight()};
}

// Returns whether the wrap width changed.
bool HXButton::WrapCaption(const Pieces& pieces, float width) const
{
    // The height of 0 does not matter here, because the caps of a tall row keep their natural
    // widths whatever its height.
    const EndCapRow row = EndCapRow::Tall(GetArtwork(pieces), width, 0);
    const float available = row.GetCaptionArea(IsUseEndCapSpace()).width - 2 * DEFAULT_HX_INDENT_HORIZ;
    // An unchanged width ends the exchange with the list: Layout asks the list to refit only after
    // a real change, so a refit that lays out this button again does not start another.
    if (pieces.caption->GetWrapWidth() == available)
        return false;
    pieces.caption->SetWrapWidth(available, false);
    return true;
}

void HXButton::Layout()
{
    const auto pieces = GetPieces();
    if (!pieces)
        return;
    if (useUIHeight)
        UpdateLevelColors();
    RKPane* pane = GetParent();
    const bool wraps = pane && HasFlag(HXBSF_SIZE_TO_PARENT) && HasFlag(HXBSF_WRAP_BUTTON_TEXT);
    const bool isRewrapped = wraps && WrapCaption(*pieces, pane->GetWidth() - GetReservedWidth());
    // Wrapping comes before this, since it can change the caption's height, from which Resize
    // derives the button's. Passing false keeps Resize from calling Layout again.
    if (HasFlag(HXBSF_SIZE_TO_PARENT | HXBSF_SIZE_TO_TEXT))
        Resize(GetWidth(), GetHeight(), false);
    // Refitting the list may destroy this button, so it is checked again before the base class
    // lays it out.
    const ObjRef<HXButton> self = this;
    if (auto* list = Cast<HXSubPane>(pane); list && isRewrapped)
        list->ResizeToContents();
    if (self)
        RKPane::Layout(); // in the room that the list has now
}

// -- Colours ----------------------------------------------------------------------------------------------------------

void HXButton::SetUseUIHeight(bool on)
{
    useUIHeight = on;
    Layout();
}

void HXButton::UpdateLevelColors()
{
    std::int32_t depth = 0;
    // Each turn climbs two parents, from a list past its menu to whatever holds that menu. A
    // button in a list whose menu sits in another list gets depth 2, or 1 when it is chosen and
    // has no check box.
    for (RKPane* list = GetParent(); Cast<HXSubPane>(list); ++depth) {
        const RKPane* menu = list->GetParent();
        list = menu ? menu->GetParent() : nullptr;
    }
    if (IsChosen() && !IsChoosable()) // without a check box, the colour shows the choice
        --depth;
    depth = std::clamp(depth, 0, HX_MAX_LEVEL_COLORS - 1);
    // The body colours are overwritten only when the level changes, so colours put there by other
    // means last until then.
    if (depth == level)
        return;
    level = depth;
    bodyColors = GetLevelColors(level);
    SetColorBasedOnFlags();
}

void HXButton::SetColor(const NiColorA& color)
{
    const auto pieces = GetPieces();
    if (!pieces)
        return;
    // The caption does not take the given colour; it follows the text colour of the current state.
    pieces->caption->SetColor(ForCurrentState(textColors));
    pieces->checkBox->SetFrameColor(color);
    pieces->leftCap->SetColor(&color);
    pieces->rightCap->SetColor(&color);
    RowPieces::SetBodyColor(*pieces->body, color);
}

void HXButton::SetColorBasedOnFlags()
{
    SetColor(ForCurrentState(bodyColors));
    UpdateMarker();
}

void HXButton::UpdateMarker()
{
    auto* marker = GetOwnChild<RKIcon>(FOCUS_MARKER);
    if (!marker)
        return;
    // A null colour means that the current state shows no marker, so the icon is hidden.
    const NiColorA* color = RowPieces::GetMarkerColor(*this, markerNormalColor);
    marker->SetColor(color);
    color ? marker->SetVisible() : marker->SetNotVisible();
}

void HXButton::ReplaceBody(RKUIObject* body) { RowPieces::ReplaceBody(*this, BODY, body); }

void HXButton::LostTrueFocusPath(bool update)
{
    SetNotHighlighted(update);
    SetColorBasedOnFlags();
}

// The check mark of a disabled button is only a little brighter than its body.
static NiColorA GetDisabledCheckColor(RKUIObject& body)
{
    const auto* icon = Cast<RKIcon>(&body);
    if (!icon)
        return {0.3f, 0.3f, 0.3f, 1};
    // A channel of 0.5 becomes 0.65, while 0.9 would become 1.17 and is capped at 1.
    const auto brighten = [](float channel) { return std::min(1.3f * channel, 1.0f); };
    return {brighten(icon->GetColor().r), brighten(icon->GetColor().g), brighten(icon->GetColor().b), 1};
}

void HXButton::StateChanged(std::uint32_t flag)
{
    // The body is recoloured first, because the check mark of a disabled button is derived from
    // the body's colour at that moment.
    SetColorBasedOnFlags();
    if (const auto pieces = GetPieces(); pieces && flag == RKUIO_ENABLED)
        pieces->checkBox->SetCheckedColor(IsEnabled() ? NiColorA(g_kHXButtonCheckmarkOn)
                                                      : GetDisabledCheckColor(*pieces->body));
}

// -- Choosing ---------------------------------------------------------------------------------------------------------

void HXButton::SetChoosable(bool on, bool update)
{
    SetFlag(HXB_CHOOSABLE, on);
    if (const auto pieces = GetPieces()) {
        RKUIObject *shown = pieces->checkBox, *hidden = pieces->leftCap;
        if (!on)
            std::swap(shown, hidden);
        shown->SetVisible(false);
        hidden->SetNotVisible(false);
    }
    if (update)
        Layout();
}

void HXButton::SetChosen(bool on, bool update)
{
    SetFlag(HXB_CHOSEN, on);
    if (auto* checkBox = GetOwnChild<HXCheckbox>(CHECK_BOX))
        checkBox->SetChecked(on);
    // Only choosing is reported, after the flag and the mark are set. When a list then clears its
    // other items, those calls do not come back to it.
    if (auto* list = Cast<HXSubPane>(GetParent()); list && on)
        list->ItemChosen(*this);
    UpdateLevelColors();
    if (update)
        Layout();
}

void HXButton::Activated()
{
    if (IsAutoChoose())
        SetChosen(!IsChosen());
}

void HXButton::Fields(Record& record)
{
    RKButtonBase::Fields(record);
    BodyColorFields(record);
    record.Values(markerNormalColor, markerHighlightedColor, markerSelectedColor);
    TextColorFields(record);
    record.Values(level, useUIHeight, useEndCaps, justification);
}
