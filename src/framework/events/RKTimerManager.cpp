/*
 * Sorts timers by due time and, as the clock advances, queues the events of those that are due.
 * The map's key is made from a timer's time and order, so neither may change while the timer is
 * linked, except in `Update`, which replaces the key itself. Timers in the map belong to the
 * manager, and deleting one also takes it out of the map.
 */
#include "framework/events/RKTimerManager.h"

#include "framework/events/RKEventManager.h"
#include "framework/streams/RKFileStream.h"

#include <cmath>
#include <memory>
#include <utility>
#include <vector>

bool RKTimerManager::AddTimer(RKTimer* timer)
{
    // A NaN would break the ordering of the map, and an infinite time would never come due.
    if (!timer || !timer->event || !std::isfinite(timer->nextFireTime))
        return false;
    if (timer->manager)
        timer->manager->Unlink(*timer);
    Link(*timer);
    return true;
}

RKTimer* RKTimerManager::SendAt(float time, RKEvent* event)
{
    auto timer = std::make_unique<RKTimer>();
    timer->SetTimerStart(time);
    timer->SetEvent(event);
    // The manager takes the timer over only if it accepts it; otherwise it is deleted here and the
    // caller gets null.
    return AddTimer(timer.get()) ? timer.release() : nullptr;
}

void RKTimerManager::Link(RKTimer& timer)
{
    timer.manager = this;
    // A fresh number makes the timer linked last the first to fire among those of equal time.
    timer.order = ++lastOrder;
    timers.emplace(TurnOf(timer), &timer);
}

void RKTimerManager::Unlink(RKTimer& timer)
{
    // The key is computed anew, so it finds the entry only if time and order are still those of
    // the linking.
    timers.erase(TurnOf(timer));
    timer.manager = nullptr;
}

RKTimer* RKTimerManager::Find(std::int32_t id) const
{
    RKTimer* timer = RKObject::GetObjectByID<RKTimer>(id);
    return timer && timer->manager == this ? timer : nullptr;
}

bool RKTimerManager::RemoveTimer(std::int32_t id)
{
    RKTimer* timer = Find(id);
    if (timer)
        Unlink(*timer);
    return timer;
}

bool RKTimerManager::DeleteTimer(std::int32_t id)
{
    RKTimer* timer = Find(id);
    delete timer;
    return timer;
}

bool RKTimerManager::DeleteTimersForDestination(const RKEventHandlerObject* object, std::int32_t eventType)
{
    const std::size_t before = timers.size();
    // Walks a copy, because each deletion erases an entry from the map.
    for (RKTimer* timer : GetAll())
        if (timer->event && timer->event->IsFor(object, eventType))
            delete timer;
    return timers.size() != before;
}

void RKTimerManager::DeleteAllTimers()
{
    // The timer's destructor unlinks it, which is what moves the loop on.
    while (!timers.empty())
        delete timers.begin()->second;
}

void RKTimerManager::DeleteTimersOfGame(std::int32_t gameID)
{
    for (RKTimer* timer : GetAll())
        if (timer->GetObjID() > gameID && timer->IsSaved())
            delete timer;
}

bool RKTimerManager::Update(float now)
{
    bool result = true;
    // A timer due at 3 with a delay of 2 and no end fires three times when `now` is 7, with the
    // timestamps 3, 5 and 7, and then waits for 9.
    while (!timers.empty() && timers.begin()->first.time <= now) {
        RKTimer* timer = timers.begin()->second;
        RKEvent* event = timer->event;
        // A repeating timer keeps its own event as the pattern for later ones.
        if (event && timer->duration != 0)
            event = event->Duplicate();
        if (event) {
            event->SetTimestamp(timer->nextFireTime);
            result &= events.AddEvent(event);
        }
        if (!event || !timer->Rearm(now)) {
            delete timer;
            continue;
        }
        timer->order = ++lastOrder;
        // Taken out by position, as `Rearm` has changed the time and the old key no longer
        // matches. Adding the event only queues it, so this timer is still at the front.
        auto entry = timers.extract(timers.begin()); // its memory serves for the next turn
        entry.key() = TurnOf(*timer);
        timers.insert(std::move(entry));
    }
    currentTime = now;
    return result;
}

void RKTimerManager::ShiftTimes(float now)
{
    // If the clock goes from 100 to 40, a timer due at 105 moves to 45 and is still 5 seconds
    // away.
    const float difference = now - std::exchange(currentTime, now);
    const std::vector<RKTimer*> moved = GetAll();
    for (RKTimer* timer : moved) {
        // Must come before the times change, or the entry would not be found.
        Unlink(*timer);
        timer->start += difference;
        timer->nextFireTime += difference;
    }
    LinkAll(moved);
}

std::vector<RKTimer*> RKTimerManager::GetAll() const
{
    std::vector<RKTimer*> all;
    for (const auto& [turn, timer] : timers)
        all.push_back(timer);
    return all;
}

// From the back, so that timers with equal times keep their order. Skips those that a manager has.
void RKTimerManager::LinkAll(const std::vector<RKTimer*>& ordered)
{
    // For A before B at the same time, B is linked first and A gets the greater order, so A still
    // fires first.
    for (std::size_t i = ordered.size(); i-- > 0;)
        if (!ordered[i]->manager)
            Link(*ordered[i]);
}

// -- Saved games ------------------------------------------------------------------------------------------------------

void RKTimerManager::SaveToStream(RKFileStream& stream) const
{
    stream.WriteFloat(currentTime);
    // A timer's `order` is not saved; the sequence of the chain stands in for it.
    SavedChain::Link(GetAll()).SaveToStream(stream);
}

void RKTimerManager::LoadFromStream(RKFileStream& stream)
{
    DeleteAllTimers();
    currentTime = stream.ReadFloat();
    loaded.LoadFromStream(stream);
}

void RKTimerManager::FixupComplete()
{
    // If the chain cannot be found, no timer is linked.
    LinkAll(std::exchange(loaded, {}).Find<RKTimer>().value_or(std::vector<RKTimer*>()));
}
