#pragma once

#include "framework/events/RKEvent.h"

class RKTimerManager;

// A timer: sends an event when it is due, once or repeatedly. The event carries the time at which it was due, not that
// of the frame that noticed.
//
//   duration  0    once; the event itself is sent
//            -1    for ever, every `delay` seconds
//           > 0    every `delay` seconds until so many after the first time; it also ends when it fires exactly when due
//
// A repeating timer sends duplicates. A timer belongs to its manager once it is added. The code that arms a repeating
// timer keeps its ID and must delete it; deleting one that is gone is harmless.
class RKTimer : public RKObject {
    RK_CLASS(RKTimer, RKObject, CT_RKTIMER, Creatable{})

    explicit RKTimer(std::int32_t id = 0) : RKObject(id) {}
    ~RKTimer() override; // leaves its manager

    // Seconds on the manager's clock.
    float GetTimerStart() const { return start; }
    void SetTimerStart(float time);
    float GetDelay() const { return delay; }
    void SetDelay(float seconds) { delay = seconds; }
    float GetDuration() const { return duration; }
    void SetDuration(float seconds) { duration = seconds; }

    RKEvent* GetEvent() const { return event; }
    void SetEvent(RKEvent* newEvent); // null only while no manager has the timer

    // All living timers that a saved game can hold, whether a manager has them or not.
    static bool SaveTimers(RKFileStream& stream);
    static bool LoadTimers(RKFileStream& stream);

    void Fields(Record& record) override;

private:
    friend class RKTimerManager;
    friend class SavedChain;

    bool IsSaved() const { return event && event->IsSaved(); }
    // Sets the next time. False when the timer has fired for the last time.
    bool Rearm(float now);

    float nextFireTime = 0;
    float delay = 0;
    float duration = 0;
    float start = 0;
    EventRef event;
    RKTimerManager* manager = nullptr;
    std::uint64_t order = 0;     // among timers of the same time, the greater one fires first
    std::int32_t storedNext = 0; // see SavedChain
};
