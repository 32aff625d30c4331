/*
 * Gives actions their common life: they enter the action manager when built, note a start time,
 * and end by sending their completed events, telling their sequence and deleting themselves. Skip
 * and Abort are other ways to that end, with and without the events. Delayed starts go through a
 * timer that runs on the same clock as the action.
 */
#include "framework/actions/RKAction.h"

#include "framework/EventTypes.h"
#include "framework/GameClock.h"
#include "framework/actions/RKActionManager.h"
#include "framework/actions/RKSequence.h"
#include "framework/events/RKEventManager.h"
#include "framework/events/RKTimerManager.h"
#include "framework/events/TypedEvents.h"
#include "framework/objects/Record.h"

#include <utility>

// Derived parts do not exist yet here and are already gone in the destructor, so virtual calls
// made by Enter or Leave cannot reach them.
RKAction::RKAction(std::int32_t id) : RKObject(id) { g_kRKActionManager.Enter(*this); }
RKAction::~RKAction() { g_kRKActionManager.Leave(*this); }

float RKAction::GetTime() const { return gameClock.GetTime(useRealTime); }

void RKAction::Play() { startTime = GetTime(); }
// Puts the start into the past: at time 100 with 3 seconds elapsed it becomes 97.
void RKAction::Restart(float elapsed) { startTime = GetTime() - elapsed; }

void RKAction::Completed()
{
    // The list is emptied before the first event is queued, so none can be sent twice.
    for (const EventRef& event : std::exchange(completedEvents, {}))
        g_kEventManager.AddEvent(event);
    const ObjRef<RKAction> self = this;
    if (sequence)
        sequence->ActionCompleted(*this);
    // The action may be gone after this, so callers must not touch it once Completed has returned.
    delete self.Get();
}

// The qualified name runs this version even where a subclass has its own.
void RKAction::Skip() { RKAction::Completed(); }

void RKAction::Abort()
{
    // Must come first, or Completed below would send the events of an action that was broken off.
    ReleaseCompletedEvents();
    if (sequence)
        sequence->Abort();
    else
        Completed();
}

void RKAction::AddCompletedEvent(RKEvent* event)
{
    if (event)
        completedEvents.emplace_back(event);
}

void RKAction::ReleaseCompletedEvents() { completedEvents.clear(); }

RKSequence* RKAction::GetSequence() const { return sequence; }
void RKAction::SetSequence(RKSequence* owner) { sequence = owner; }

bool RKAction::IsPartOfSequence(const RKSequence* whole) const
{
    const RKSequence* outer = sequence;
    // Climbs through nested sequences: an action in B, with B in A, is part of both.
    while (outer && outer != whole)
        outer = outer->GetSequence();
    return outer == whole;
}

RKEvent* RKAction::NewCommand(std::int32_t eventType)
{
    return NewEvent<RKObjPtrEvent>(eventType, nullptr, &g_kRKActionManager, this);
}

void RKAction::PlayAfter(float delay)
{
    RKTimer* timer = ArmTimer(NewCommand(ET_SEQUENCE_PLAY_ACTION), delay);
    if (sequence && timer)
        sequence->AddTimer(*timer);
}

RKTimer* RKAction::ArmTimer(RKEvent* event, float delay) const
{
    // Timer manager and GetTime must use the same clock, as SendAt takes a point in time: at 100,
    // a delay of 2.5 means 102.5.
    return (useRealTime ? g_kRealtimeTimerManager : g_kTimerManager).SendAt(GetTime() + delay, event);
}

void RKAction::Fields(Record& record)
{
    RKObject::Fields(record);
    record.List(completedEvents, [&](EventRef& event) { event.Fields(record); }, 4);
    record.Values(isSkippable, startTime, useRealTime, surviveGlobalAbort);
}
