/*
 * Draws a check mark inside a frame by colouring and scaling two icon children. Both mark colours
 * are stored and ColorMark applies the one for the current state, so the colour for the other
 * state can be changed without showing yet. Resize scales both icons together.
 */
#include "widgets/HXCheckbox.h"

#include "framework/objects/Record.h"
#include "ui/controls/RKIcon.h"
#include "widgets/Palette.h"
#include "widgets/WidgetIcons.h"

HXCheckbox::HXCheckbox(float width, float height)
    : RKPane(width, height), checkedColor(g_kHXButtonCheckmarkOn), uncheckedColor(g_kHXButtonCheckmarkOff)
{
    SetBatchChildPolys(false);
    // The order must match Child, by which the icons are looked up.
    AddChild(WidgetIcons::Create(WidgetIcons::CHECK_MARK, &uncheckedColor), 0, 0, false);
    AddChild(WidgetIcons::Create(WidgetIcons::LEFT_CAP, &g_kHXMenu1NormalBase), 0, 0, false);
    Resize(width, height, false);
}

void HXCheckbox::SetChecked(bool on)
{
    checked = on;
    ColorMark();
}

void HXCheckbox::SetCheckedColor(const NiColorA& color)
{
    checkedColor = color;
    ColorMark();
}

void HXCheckbox::SetUncheckedColor(const NiColorA& color)
{
    uncheckedColor = color;
    ColorMark();
}

void HXCheckbox::ColorMark()
{
    if (auto* mark = GetOwnChild<RKIcon>(MARK))
        mark->SetColor(checked ? &checkedColor : &uncheckedColor);
}

void HXCheckbox::SetFrameColor(const NiColorA& color)
{
    if (auto* frame = GetOwnChild<RKIcon>(FRAME))
        frame->SetColor(&color);
}

void HXCheckbox::Resize(float width, float height, bool update)
{
    RKUIObject::Resize(width, height, false);
    auto *mark = GetOwnChild<RKIcon>(MARK), *frame = GetOwnChild<RKIcon>(FRAME);
    if (mark && frame) {
        const NiPoint2 frameArtwork = frame->GetArtworkSize(), markArtwork = mark->GetArtworkSize();
        frame->Resize(width, height, false);
        // Scales the mark as much as the frame on each axis: with a frame artwork 0.02 wide, a
        // mark artwork of 0.01 and a width of 0.04, the mark becomes 0.02 wide and starts 0.01
        // from the frame's left edge. A frame artwork of size zero gives an empty mark instead of
        // a division by zero.
        mark->Resize(frameArtwork.x > 0 ? markArtwork.x * width / frameArtwork.x : 0,
                     frameArtwork.y > 0 ? markArtwork.y * height / frameArtwork.y : 0, false);
        mark->SetPosition(frame->GetLeft() + (frame->GetWidth() - mark->GetWidth()) / 2,
                          frame->GetTop() + (frame->GetHeight() - mark->GetHeight()) / 2, false);
    }
    if (update)
        Layout();
}

void HXCheckbox::Fields(Record& record)
{
    RKPane::Fields(record);
    record.Values(checked, checkedColor, uncheckedColor);
}
