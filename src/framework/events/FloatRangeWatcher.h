#pragma once

#include "framework/events/TypedEvents.h"

#include <cstdint>
#include <vector>

// Watches one float of its owner and sends events when it crosses thresholds: a hull below a quarter, a battery empty.
//
// The owner points it at the float, calls `CheckValue` after each change and names it in its own `Fields`. A threshold
// fires when the value reaches it on the way up, or falls below it on the way down. One check that crosses several
// sends their events in the order of crossing, all with the new value. Without a float it does nothing.
//
// Adding or removing a threshold sends nothing, also when the value has moved since the last check.
class FloatRangeWatcher {
public:
    static constexpr ClassRecord ms_RTTI{{"FloatRangeWatcher", nullptr}};

    enum Kind : std::int32_t { FRW_NONE, FRW_ABOVE, FRW_BELOW, FRW_BOTH };
    using RangeID = std::int32_t;
    static RangeID RID_INVALID; // names no threshold; scripts know it as a variable

    explicit FloatRangeWatcher(const float* watched_ = nullptr);

    void SetWatchedVariable(const float* variable) { watched = variable; }
    float GetWatchedVariable() const { return watched ? *watched : 0; }

    // Duplicates of the event are sent. With null nothing is, but the threshold has an ID all the same.
    RangeID AddRangeCheck(float threshold, Kind kind, RKFloatEvent* event);
    void RemoveRangeCheck(RangeID id); // nothing for an ID that is not there
    void SetRangeEvent(RangeID id, RKFloatEvent* event);

    void CheckValue()
    {
        if (watched && (*watched < low || *watched >= high))
            Cross(*watched);
    }

    void Fields(Record& record);

private:
    // From its threshold up to that of the next one. The lowest range has no threshold and no lower end.
    struct Range {
        float threshold = 0;
        Kind kind = FRW_NONE;
        RangeID id = RID_INVALID;
        EventRef event;
    };

    void Cross(float value);
    void Send(const Range& range, float value) const;
    void Enter(std::size_t range); // without sending events
    // Below the lowest and above the highest range there is nothing.
    float GetLow(std::size_t range) const;
    float GetHigh(std::size_t range) const;

    const float* watched;
    std::vector<Range> ranges{1}; // by rising threshold
    std::size_t current = 0;      // that of the value at the last check
    float low, high;              // its bounds, for a quick look
    RangeID nextID = RID_INVALID + 1;
};
