/*
 * Shows a single icon through at most one quad. Layout drops the old quad and places a new one
 * from the group, number, bounds, colour and clamp mode; the group is looked up again each time,
 * so no pointer to it is kept. Colour changes, offsets and clips work on the quad at hand and do
 * nothing to the screen when there is none.
 */
#include "ui/controls/RKIcon.h"

#include "framework/objects/Record.h"
#include "ui/drawing/QuadPlacer.h"
#include "ui/drawing/RKIconManager.h"

RKIcon::RKIcon(const char* name, std::int32_t number_, const NiColorA* color_) : number(number_)
{
    // Comes before the early return, so that an icon without a name has its colour too.
    SetColor(color_);
    if (!name)
        return;
    groupName = name;
    SizeToArtwork(false);
    SetNoFocus();
}

NiPoint2 RKIcon::GetArtworkSize() const
{
    const RKIconGroup* group = g_kIconManager.GetIconGroup(GetIconGroupName());
    const RKIconLocation* icon = group ? group->GetIcon(number) : nullptr;
    return icon ? NiPoint2{g_kIconManager.ToScreenWidth(icon->width), g_kIconManager.ToScreenHeight(icon->height)}
                : NiPoint2::ZERO;
}

void RKIcon::SizeToArtwork(bool update)
{
    // With an unknown group the size stays as it was.
    if (const RKIconGroup* group = g_kIconManager.GetIconGroup(GetIconGroupName()))
        Resize(group->GetIconScreenWidth(number), group->GetIconScreenHeight(number), update);
}

void RKIcon::SetIconNum(std::int32_t newNumber, bool update)
{
    // Without the update the quad goes on showing the old icon until the next layout.
    number = newNumber;
    if (update)
        Layout();
}

void RKIcon::SetIconGroupName(const char* name, bool update)
{
    groupName = name;
    if (update)
        Layout();
}

void RKIcon::SetColor(const NiColorA* newColor)
{
    color = newColor ? *newColor : NiColorA::WHITE;
    if (quad)
        quad->SetColor(color);
}

void RKIcon::SetPosition(float x, float y, bool update)
{
    RKUIObject::SetPosition(x, y, update);
    // Without a quad there is nothing to shift. The icon may have been out of view, where
    // QuadPlacer makes none, and the new position may bring it into view.
    if (!quad && update)
        Layout();
}

void RKIcon::Move(float dx, float dy, bool update)
{
    RKUIObject::Move(dx, dy, update);
    if (!quad && update)
        Layout();
}

void RKIcon::Layout()
{
    // Must come first: when the icon is hidden or its group is unknown, nothing below replaces the
    // old quad, and it would stay on the screen.
    ReleaseQuads();
    PropagateVisibility();
    const RKIconGroup* const group = IsCompletelyVisible() ? g_kIconManager.GetIconGroup(GetIconGroupName()) : nullptr;
    if (group)
        quad = QuadPlacer(*this).Place(group->GetIcon(number), GetBounds(), color, clamp);
}

void RKIcon::OffsetQuads(NiPoint2 delta)
{
    if (quad)
        quad->Offset(delta.x, delta.y);
}

void RKIcon::ClipQuads(const RKRect& clip)
{
    if (quad)
        quad->ClipTo(clip);
}

void RKIcon::Fields(Record& record)
{
    RKUIObject::Fields(record);
    record.TextOrNull(groupName);
    record.Values(number, clamp, color);
}
