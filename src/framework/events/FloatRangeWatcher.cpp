/*
 * Divides the numbers into ranges at sorted thresholds and sends events when a value passes from
 * one to another. Range 0 is open downwards and has no threshold; each other range starts at its
 * own and ends at the next one's. Cross walks from the current range to that of the value, while
 * adding and removing checks only adjusts the position and sends nothing. `low` and `high` are
 * copies of the current bounds, so each change of the ranges must be followed by Enter.
 */
#include "framework/events/FloatRangeWatcher.h"

#include "framework/events/RKEventManager.h"
#include "framework/objects/Record.h"

#include <algorithm>
#include <cmath>
#include <limits>

FloatRangeWatcher::RangeID FloatRangeWatcher::RID_INVALID = 0;

FloatRangeWatcher::FloatRangeWatcher(const float* watched_) : watched(watched_) { Enter(0); }

float FloatRangeWatcher::GetLow(std::size_t range) const
{
    return range > 0 ? ranges[range].threshold : -std::numeric_limits<float>::infinity();
}

float FloatRangeWatcher::GetHigh(std::size_t range) const
{
    return range + 1 < ranges.size() ? ranges[range + 1].threshold : std::numeric_limits<float>::infinity();
}

void FloatRangeWatcher::Enter(std::size_t range)
{
    current = range;
    low = GetLow(range);
    high = GetHigh(range);
}

void FloatRangeWatcher::Send(const Range& range, float value) const
{
    auto* event = Cast<RKFloatEvent>(range.event);
    if (!event)
        return;
    event->SetValue(value);
    // A copy is sent, so the range keeps its event for the next crossing.
    RKEvent* const sent = event->Duplicate();
    sent->SetNotSaved(false); // whatever its template is
    g_kEventManager.AddEvent(sent);
}

void FloatRangeWatcher::Cross(float value)
{
    // Falling from 25 to 5 past thresholds 20 and 10 sends the event of 20 and then that of 10.
    // Downwards the threshold belongs to the range being left, upwards to the one just entered.
    while (value < low) {
        if (ranges[current].kind & FRW_BELOW)
            Send(ranges[current], value);
        Enter(current - 1);
    }
    // A value equal to a threshold counts as above it. The second test stops an infinite value at
    // the last range.
    while (value >= high && current + 1 < ranges.size()) {
        Enter(current + 1);
        if (ranges[current].kind & FRW_ABOVE)
            Send(ranges[current], value);
    }
}

FloatRangeWatcher::RangeID FloatRangeWatcher::AddRangeCheck(float threshold, Kind kind, RKFloatEvent* event)
{
    const EventRef held = event;
    if (!std::isfinite(threshold))
        return RID_INVALID;

    // The new threshold cuts the range that it falls into. Among equal ones its place depends on the present range.
    std::size_t cut = current;
    while (threshold < GetLow(cut))
        --cut;
    while (threshold > GetHigh(cut))
        ++cut;
    ranges.insert(ranges.begin() + static_cast<std::ptrdiff_t>(cut) + 1, {threshold, kind, nextID, held});
    // With thresholds 10 and 20 and a value of 12, adding 15 first moves the current range to
    // 15..20; the watched value then brings it back to 10..15.
    Enter(current >= cut ? current + 1 : current);
    if (watched) {
        while (*watched < low)
            Enter(current - 1);
        while (*watched > high)
            Enter(current + 1);
    }
    return nextID++;
}

void FloatRangeWatcher::RemoveRangeCheck(RangeID id)
{
    // The search starts behind range 0, which must always exist.
    const auto range =
        std::find_if(ranges.begin() + 1, ranges.end(), [id](const Range& other) { return other.id == id; });
    if (range == ranges.end())
        return;
    const auto index = static_cast<std::size_t>(range - ranges.begin());
    ranges.erase(range);
    // The removed range merges into the one below it, and those above move down by one.
    Enter(current >= index ? current - 1 : current);
}

void FloatRangeWatcher::SetRangeEvent(RangeID id, RKFloatEvent* event)
{
    const EventRef held = event;
    for (Range& range : ranges)
        if (id != RID_INVALID && range.id == id)
            range.event = held;
}

void FloatRangeWatcher::Fields(Record& record)
{
    // The ranges from the lowest up, each behind a flag. Upper bounds follow from the next range.
    if (record.IsLoading())
        ranges.clear();
    for (std::size_t i = 0; record.Flag(i < ranges.size()); ++i) {
        if (record.IsLoading())
            ranges.emplace_back();
        Range& range = ranges[i];
        // Written for the file only; what is read back is dropped.
        float upperBound = i + 1 < ranges.size() ? ranges[i + 1].threshold : 1;
        record.Values(range.threshold, upperBound, range.kind, range.id);
        range.event.Fields(record);
    }
    RangeID currentID = record.IsLoading() ? 0 : ranges[current].id;
    record.Values(currentID, nextID);
    if (record.IsLoading()) {
        if (ranges.empty())
            ranges.emplace_back();
        // The current range is stored by ID. If none has that ID, the search ends at range 0.
        std::size_t found = ranges.size() - 1;
        while (found > 0 && ranges[found].id != currentID)
            --found;
        Enter(found);
    }
}
