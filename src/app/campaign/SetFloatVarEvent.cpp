/*
 * Saves and loads the event's scope, name and number after the base class's own fields.
 */
#include "app/campaign/SetFloatVarEvent.h"

#include "framework/objects/Record.h"

void SetFloatVarEvent::Fields(Record& record)
{
    RKEvent::Fields(record);
    if (record.IsMessage())
        return;
    record.TextOrNull(scope);
    record.TextOrNull(name);
    record.Values(value);
}
