#pragma once

#include "framework/events/TypedEvents.h"

// Has a member of a sequence played, after a delay in seconds if its type is ET_SEQUENCE_PLAY_ACTION_DELAYED. The
// member before it holds the event and sends it when it ends.
class RKSequenceEvent : public RKObjPtrEvent {
    RK_CLASS(RKSequenceEvent, RKObjPtrEvent, CT_RK_SEQUENCE_EVENT, Creatable{})
    using RKObjPtrEvent::RKObjPtrEvent;

    float GetDelay() const { return delay; }
    void SetDelay(float seconds) { delay = seconds; }

    void Fields(Record& record) override;

private:
    float delay = 0;
};
