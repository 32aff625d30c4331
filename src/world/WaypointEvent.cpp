/*
 * Records a waypoint event: the base fields first, then the placement.
 */
#include "world/WaypointEvent.h"

#include "framework/objects/Record.h"

void WaypointEvent::Fields(Record& record)
{
    RKEvent::Fields(record);
    if (!record.IsMessage())
        record.Ref(placement);
}
