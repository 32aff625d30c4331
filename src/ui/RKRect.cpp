/*
 * Inclusive tests of points and corners against a rectangle, and the fields for saving it.
 */
#include "ui/RKRect.h"

#include "framework/objects/Record.h"

bool RKRect::IsWithin(float x, float y) const
{
    return width != 0 && height != 0 && x >= left && x <= GetRight() && y >= top && y <= GetBottom();
}

RKRect::Containment RKRect::GetContainment(const RKRect& other) const
{
    // Only the other one's corners count, so one that encloses this rectangle gives
    // `NOT_WITHIN_RECT`.
    const int corners = IsWithin(other.left, other.top) + IsWithin(other.left, other.GetBottom()) +
                        IsWithin(other.GetRight(), other.top) + IsWithin(other.GetRight(), other.GetBottom());
    return corners == 0 ? NOT_WITHIN_RECT : corners == 4 ? COMPLETELY_WITHIN_RECT : PARTIALLY_WITHIN_RECT;
}

void RKRect::Fields(Record& record) { record.Values(left, top, width, height); }
