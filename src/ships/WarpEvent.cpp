/*
 * Passes a warp event's values through one record in a fixed order, for saving, loading and
 * messages.
 */
#include "ships/WarpEvent.h"

#include "framework/objects/Record.h"

void WarpEvent::Fields(Record& record)
{
    RKEvent::Fields(record);
    if (record.IsCopying())
        return;
    record.ShortText(destinationSetName);
    record.Values(exitPoint);
    if (!record.IsMessage())
        record.ShortText(placementName);
    record.Values(duration);
}
