/*
 * Stores the line's text and flag behind the base event's fields.
 */
#include "bridge/crew/SayLineEvent.h"

#include "framework/objects/Record.h"

void SayLineEvent::Fields(Record& record)
{
    RKEvent::Fields(record);
    record.TextOrNull(line);
    record.Values(flag);
}
