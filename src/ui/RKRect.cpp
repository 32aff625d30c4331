#include "ui/RKRect.h"

#include "framework/objects/Record.h"

#include <algorithm>

bool RKRect::IsWithin(float x, float y) const
{
    return width != 0 && height != 0 && x >= left && x <= GetRight() && y >= top && y <= GetBottom();
}

bool RKRect::DoesIntersect(const RKRect& other) const
{
    return GetRight() > other.left && GetBottom() > other.top && other.GetRight() > left && other.GetBottom() > top;
}

RKRect::Containment RKRect::GetContainment(const RKRect& other) const
{
    const int corners = IsWithin(other.left, other.top) + IsWithin(other.left, other.GetBottom()) +
                        IsWithin(other.GetRight(), other.top) + IsWithin(other.GetRight(), other.GetBottom());
    return corners == 0 ? NOT_WITHIN_RECT : corners == 4 ? COMPLETELY_WITHIN_RECT : PARTIALLY_WITHIN_RECT;
}

void RKRect::ClipTo(const RKRect& other)
{
    if (!DoesIntersect(other)) {
        Clear();
        return;
    }
    if (left < other.left)
        width -= other.left - left, left = other.left;
    if (top < other.top)
        height -= other.top - top, top = other.top;
    width = std::min(width, other.GetRight() - left);
    height = std::min(height, other.GetBottom() - top);
}

void RKRect::Fields(Record& record) { record.Values(left, top, width, height); }
