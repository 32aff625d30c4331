#include "framework/events/RKTimer.h"

#include "framework/events/RKTimerManager.h"
#include "framework/objects/Record.h"

#include <algorithm>
#include <cmath>
#include <limits>

RKTimer::~RKTimer()
{
    if (manager)
        manager->Unlink(*this);
}

void RKTimer::SetTimerStart(float time)
{
    RKTimerManager* const armedIn = manager;
    if (armedIn)
        armedIn->Unlink(*this);
    start = nextFireTime = time;
    if (armedIn)
        armedIn->AddTimer(this);
}

void RKTimer::SetEvent(RKEvent* newEvent)
{
    if (newEvent || !manager)
        event = newEvent;
}

// After a leap of the clock a timer skips what lies further back, or its events would fill the memory.
constexpr float MOST_PERIODS_BEHIND = 10000;

bool RKTimer::Rearm(float now)
{
    constexpr float for_ever = -1;
    if (duration != for_ever && !(now > nextFireTime && now < start + duration))
        return false;
    // Without a delay worth the name it fires again as soon as the clock has moved.
    // The time stays finite, or a saved game would not load.
    const float next = std::min(nextFireTime + delay, std::numeric_limits<float>::max());
    nextFireTime = next > nextFireTime ? std::max(next, now - MOST_PERIODS_BEHIND * delay)
                                       : std::nextafter(now, std::numeric_limits<float>::infinity());
    return true;
}

void RKTimer::Fields(Record& record)
{
    RKObject::Fields(record);
    record.Values(delay, duration, nextFireTime, start);
    event.Fields(record);
    record.Values(storedNext);
    if (record.IsLoading() && !std::isfinite(nextFireTime))
        record.GetStream().Refuse();
}

bool RKTimer::SaveTimers(RKFileStream& stream)
{
    g_kTimerManager.LinkForSaving();
    g_kRealtimeTimerManager.LinkForSaving();
    bool ok = true;
    for (RKTimer* timer : GetAllObjects<RKTimer>())
        if (timer->IsSaved()) {
            stream.WriteBool(true);
            ok &= timer->Serialize(stream);
        }
    stream.WriteBool(false);
    return ok;
}

bool RKTimer::LoadTimers(RKFileStream& stream)
{
    while (stream.ReadBool())
        if (!LoadObject<RKTimer>(stream))
            return false;
    return !stream.GetError();
}
