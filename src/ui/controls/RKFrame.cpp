/*
 * Draws a frame by handing its own object to `slices`, which holds the icon group, scale, fit and
 * colour; the methods here fill, lay out and store those settings.
 */
#include "ui/controls/RKFrame.h"

#include "framework/objects/Record.h"

RKFrame::RKFrame(const char* groupName, std::int32_t firstIcon, const RKRect& rect, float scale,
                 std::int32_t stretchType)
{
    // No update yet: first icon, scale and fit are set only below.
    SetIconGroupName(groupName, false);
    SetBounds(rect, false);
    slices.firstIcon = firstIcon;
    slices.scale = scale;
    slices.fit = stretchType;
}

void RKFrame::SetIconGroupName(const char* name, bool update)
{
    slices.groupName = name;
    if (update)
        Layout();
}

void RKFrame::Layout()
{
    UpdateCompletelyVisible();
    slices.Layout(*this);
}

void RKFrame::Fields(Record& record)
{
    RKUIObject::Fields(record);
    record.TextOrNull(slices.groupName);
    record.Values(slices.firstIcon, slices.scale, slices.fit);
    slices.inner.Fields(record);
    record.Values(slices.color, slices.edgeStretch);
}
