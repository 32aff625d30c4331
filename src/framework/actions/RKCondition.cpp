/*
 * Holds a boolean and tells its handlers when it flips. Condition and handler each list the other,
 * so both lists must change together.
 */
#include "framework/actions/RKCondition.h"

#include "framework/actions/RKConditionHandler.h"
#include "framework/objects/Record.h"

void RKCondition::SetStatus(bool newStatus)
{
    if (newStatus == status)
        return;
    status = newStatus;
    handlers.ForEach([this](RKConditionHandler* handler) { handler->ConditionChanged(this); });
}

void RKCondition::AddHandler(RKConditionHandler* handler)
{
    if (!handler)
        return;
    handlers.Add(handler);
    handler->subscriptions.emplace_back(this);
}

void RKCondition::RemoveHandler(RKConditionHandler* handler)
{
    if (handler)
        std::erase(handler->subscriptions, ObjRef<RKCondition>(this));
    handlers.Remove([handler](RKConditionHandler* other) { return other == handler; });
    // Nothing may touch the condition after this, and callers must expect it to be gone.
    if (handlers.IsEmpty())
        delete this;
}

void RKCondition::Fields(Record& record)
{
    RKObject::Fields(record);
    record.Values(status, isActive);
    // Watchers add themselves again during the fix-up, so entries kept here would be doubled.
    if (record.IsLoading())
        handlers.Clear();
}
