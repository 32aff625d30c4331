/*
 * Stores the check and the object with the event, except in messages.
 */
#include "world/collision/ProximityEvent.h"

#include "framework/objects/Record.h"

void ProximityEvent::Fields(Record& record)
{
    RKEvent::Fields(record);
    if (record.IsMessage())
        return;
    record.NeededRef(check);
    record.NeededRef(object);
}
