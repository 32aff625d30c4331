/*
 * Builds a button from two children, a caption and a script-made shape, and keeps them coloured
 * and centred. `Resize` fetches a new shape and, unless told not to, ends in `Layout`, which
 * remeasures the caption, centres it and applies the state's colours again. The children are found
 * by index, so the caption has to be added before the shape.
 */
#include "widgets/HXRoundedButton.h"

#include "framework/objects/Record.h"
#include "script/PyEmbed.h"
#include "ui/controls/RKIcon.h"
#include "ui/text/RKParagraph.h"

HXRoundedButton::HXRoundedButton(const RKString& name, RKEvent* event, float width, float height, bool isRightRounded)
    : StateColoredButton(g_kTextHighlightColor), rightRounded(isRightRounded)
{
    AddChild(new RKParagraph(name), 0, 0, false);
    SetActivationEvent(event);
    HXRoundedButton::Resize(width, height);
}

RKString HXRoundedButton::GetName() const
{
    const auto* caption = GetOwnChild<RKParagraph>(CAPTION);
    return caption ? caption->GetString() : RKString();
}

void HXRoundedButton::SetName(const RKString& name, bool update)
{
    if (auto* caption = GetOwnChild<RKParagraph>(CAPTION))
        caption->SetString(name);
    if (update)
        Layout();
}

// The caption takes its normal colour here, whatever state the button is in.
void HXRoundedButton::SetColor(const NiColorA& color) { ApplyColors(color, textColors.normal); }
void HXRoundedButton::SetColorBasedOnFlags() { ApplyColors(ForCurrentState(bodyColors), ForCurrentState(textColors)); }

void HXRoundedButton::ApplyColors(const NiColorA& shapeColor, const NiColorA& textColor)
{
    if (auto* caption = GetOwnChild<RKParagraph>(CAPTION))
        caption->SetColor(textColor);
    const auto* shape = GetOwnChild<RKPane>(SHAPE);
    // Only direct children that are icons are tinted; without a shape the loop does not run.
    for (std::int32_t i = 0; shape && i < shape->GetTrueNumChildren(); ++i)
        if (auto* icon = shape->GetOwnChild<RKIcon>(i))
            icon->SetColor(&shapeColor);
}

void HXRoundedButton::Resize(float width, float height, bool update)
{
    // The script could delete the button, so members are off limits after the call until `self` is
    // tested.
    const ObjRef<HXRoundedButton> self = this;
    const std::optional<RKPane*> shape =
        PyEmbed_CallFunction<RKPane*>("UIHelpers", rightRounded ? "CreateRightRoundedButton" : "CreateRoundedButton",
                                      width, height, NiColorA(g_kHXMenu1HighlightedBase));
    if (!self)
        return;
    // An empty result differs from any old shape, so a failed call removes the old one too.
    if (RKUIObject* old = GetTrueNthChild(SHAPE); old != shape)
        DeleteChild(old, false);
    AddChild(shape.value_or(nullptr), 0, 0, false);
    RKUIObject::Resize(width, height, false);
    CenterCaption();
    if (update)
        Layout();
}

void HXRoundedButton::CenterCaption()
{
    const RKUIObject* shape = GetTrueNthChild(SHAPE);
    const RKRect& area = shape ? shape->GetBounds() : GetBounds();
    // A shape 0.3 wide and a caption 0.1 wide give x = 0.1. A caption wider than the shape gets a
    // negative x and sticks out equally on both sides.
    if (RKUIObject* caption = GetTrueNthChild(CAPTION))
        caption->SetPosition((area.width - caption->GetWidth()) / 2, (area.height - caption->GetHeight()) / 2, false);
}

void HXRoundedButton::Layout()
{
    if (auto* caption = GetOwnChild<RKParagraph>(CAPTION)) // its size may be that on another screen
        caption->RecalcBounds(false);
    CenterCaption();
    HXRoundedButton::SetColorBasedOnFlags();
    RKPane::Layout();
}

void HXRoundedButton::Fields(Record& record)
{
    RKButtonBase::Fields(record);
    BodyColorFields(record);
    TextColorFields(record);
    // The value means nothing here but holds a place in the record; without it, what follows would
    // be read from the wrong position.
    std::int32_t reserved = 0;
    record.Values(reserved, rightRounded);
}
