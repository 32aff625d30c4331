#pragma once

#include "framework/events/RKEvent.h"
#include "framework/texts/OptionalText.h"

// An event that names a spoken line. The program sends none, but saved games may hold one.
class SayLineEvent : public RKEvent {
    RK_CLASS(SayLineEvent, RKEvent, CT_SAY_LINE_EVENT, Creatable{})
    using RKEvent::RKEvent;

    void Fields(Record& record) override;

    OptionalText line;
    bool flag = false;
};
