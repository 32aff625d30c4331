/*
 * Queues a copy of the stored event at each change of a condition; without an event it does
 * nothing.
 */
#include "framework/actions/ConditionEventCreator.h"

#include "framework/events/RKEventManager.h"
#include "framework/objects/Record.h"

void ConditionEventCreator::ConditionChanged(RKCondition*)
{
    // The copy leaves the stored event for the next change.
    if (event)
        g_kEventManager.AddEvent(event->Duplicate());
}

void ConditionEventCreator::Fields(Record& record)
{
    RKObject::Fields(record);
    RKConditionHandler::Fields(record);
    event.Fields(record);
}
