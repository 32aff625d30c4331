#pragma once

#include "framework/actions/RKConditionHandler.h"
#include "framework/events/RKEvent.h"

// Sends a copy of its event whenever one of its conditions changes.
class ConditionEventCreator : public RKObject, public RKConditionHandler {
    RK_CLASS(ConditionEventCreator, RKObject, CT_CONDITION_EVENT_CREATOR, Creatable{}, SecondBase<RKConditionHandler>{})
    using RKObject::RKObject;

    void SetEvent(RKEvent* newEvent) { event = newEvent; }
    void ConditionChanged(RKCondition* condition) override;

    void Fields(Record& record) override;

private:
    EventRef event;
};
