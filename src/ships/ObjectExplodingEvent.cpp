/*
 * Extends the base event's record by two fields, except when copying.
 */
#include "ships/ObjectExplodingEvent.h"

#include "framework/objects/Record.h"

void ObjectExplodingEvent::Fields(Record& record)
{
    RKEvent::Fields(record);
    if (!record.IsCopying())
        record.Values(firingPlayerID, lifetime);
}
