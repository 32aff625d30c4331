/*
 * Saves and loads the delay behind the fields of the base event.
 */
#include "framework/actions/RKSequenceEvent.h"

#include "framework/objects/Record.h"

void RKSequenceEvent::Fields(Record& record)
{
    RKObjPtrEvent::Fields(record);
    record.Values(delay);
}
