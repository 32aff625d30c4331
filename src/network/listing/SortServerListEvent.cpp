/*
 * Hands over the base class's fields and, except in messages, the sort property and its kind.
 */
#include "network/listing/SortServerListEvent.h"

#include "framework/objects/Record.h"

void SortServerListEvent::Fields(Record& record)
{
    RKEvent::Fields(record);
    if (record.IsMessage())
        return;
    record.TextOrNull(sortBy);
    record.Values(isStringField);
}
