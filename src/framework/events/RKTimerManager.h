#pragma once

#include "framework/events/RKTimer.h"
#include "framework/events/SavedChain.h"

#include <map>

class RKEventManager;

// Owns the timers of one clock, ordered by due time. Of equal times the one added last fires first.
class RKTimerManager {
public:
    static constexpr ClassRecord ms_RTTI{{"RKTimerManager", nullptr}};

    explicit RKTimerManager(RKEventManager& events_) : events(events_) {}

    // Takes the timer from the manager that has it. False for null and for a timer without an event.
    bool AddTimer(RKTimer* timer);
    // Adds a new timer that sends the event once, at that time on this clock. Null if `AddTimer` refuses it.
    RKTimer* SendAt(float time, RKEvent* event);
    // Hands it back to the caller. False when it is not here.
    bool RemoveTimer(std::int32_t id);
    bool DeleteTimer(std::int32_t id);
    bool DeleteTimersForDestination(const RKEventHandlerObject* object, std::int32_t eventType = 0); // 0: all types
    void DeleteAllTimers();
    // At the end of a game: those that are younger than it and that it would have saved.
    void DeleteTimersOfGame(std::int32_t gameID);

    // Sends what is due. A timer that is late by several delays fires several times; one that cannot get past `now` (no
    // delay, or one too small for the clock) once.
    bool Update(float now);
    // The clock was set: all timers move with it.
    void ShiftTimes(float now);
    void ResetTime() { currentTime = 0; }
    float GetCurrentTime() const { return currentTime; }

    // `LinkForSaving` comes before the timers are saved, the rest after them.
    void LinkForSaving() const { SavedChain::Link(GetAll()); }
    void SaveToStream(RKFileStream& stream) const;
    void LoadFromStream(RKFileStream& stream);
    bool FixupReferences() const { return loaded.Find<RKTimer>().has_value(); } // false when a timer is missing
    void FixupComplete();

private:
    friend class RKTimer;
    struct Turn {
        float time;
        std::uint64_t order;
        bool operator<(const Turn& other) const { return time != other.time ? time < other.time : order > other.order; }
    };
    using Timers = std::map<Turn, RKTimer*>;

    static Turn TurnOf(const RKTimer& timer) { return {timer.nextFireTime, timer.order}; }
    std::vector<RKTimer*> GetAll() const; // the next one first
    RKTimer* Find(std::int32_t id) const;
    void Link(RKTimer& timer);
    void LinkAll(const std::vector<RKTimer*>& ordered);
    void Unlink(RKTimer& timer);

    Timers timers;
    std::uint64_t lastOrder = 0;
    float currentTime = 0;
    RKEventManager& events;
    SavedChain loaded; // until the fix-up
};

extern RKTimerManager& g_kTimerManager;         // game time: stands still in a pause
extern RKTimerManager& g_kRealtimeTimerManager; // real time
