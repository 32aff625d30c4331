#pragma once

#include "framework/events/RKEvent.h"

// A ship has begun to explode. Duplicates name neither who did it nor how long it takes.
class ObjectExplodingEvent : public RKEvent {
    RK_CLASS(ObjectExplodingEvent, RKEvent, CT_OBJECT_EXPLODING_EVENT, Creatable{})
    using RKEvent::RKEvent;

    std::int32_t GetFiringPlayerID() const { return firingPlayerID; } // 0: no player
    void SetFiringPlayerID(std::int32_t id) { firingPlayerID = id; }
    float GetLifetime() const { return lifetime; } // seconds until it is gone
    void SetLifetime(float seconds) { lifetime = seconds; }

    void Fields(Record& record) override;

private:
    std::int32_t firingPlayerID = 0;
    float lifetime = 0;
};
