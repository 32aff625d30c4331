/*
 * Keeps events in a doubly linked list whose pointers live in the events themselves. Linking and
 * reference counting are separate steps: `Add` takes a reference after linking, and `Remove` gives
 * it back after unlinking. Loading has two halves, as the saved chain is read first and turned
 * into links only in `FixupComplete`.
 */
#include "framework/events/RKEventQueue.h"

#include <utility>

void RKEventQueue::Add(RKEvent& event)
{
    RKEvent* added = event.queue ? event.Duplicate() : &event;
    if (!added)
        return;
    Link(*added);
    added->IncRefCount();
}

void RKEventQueue::Link(RKEvent& event)
{
    event.queue = this;
    event.previous = last;
    (last ? last->next : first) = &event;
    last = &event;
    ++count;
}

void RKEventQueue::Unlink(RKEvent& event)
{
    (event.previous ? event.previous->next : first) = event.next;
    (event.next ? event.next->previous : last) = event.previous;
    // Both neighbours must be patched before this, since that reads the event's own pointers.
    event.next = event.previous = nullptr;
    event.queue = nullptr;
    --count;
}

void RKEventQueue::Remove(RKEvent& event)
{
    Unlink(event);
    event.DecRefCount();
}

EventRef RKEventQueue::TakeFirst()
{
    // Holds the event while `Remove` gives up the queue's reference.
    const EventRef event = first;
    if (event)
        Remove(*event);
    return event;
}

void RKEventQueue::Clear()
{
    // Starts again from the front each time, because a removed event may be gone along with its
    // `next`.
    while (first)
        Remove(*first);
}

// -- Saved games ------------------------------------------------------------------------------------------------------

std::vector<RKEvent*> RKEventQueue::GetAll() const
{
    std::vector<RKEvent*> events;
    for (RKEvent* event = first; event; event = event->next)
        events.push_back(event);
    return events;
}

void RKEventQueue::LoadFromStream(RKFileStream& stream)
{
    Clear();
    loaded.LoadFromStream(stream);
}

void RKEventQueue::FixupComplete()
{
    for (RKEvent* event : std::exchange(loaded, {}).Find<RKEvent>().value_or(std::vector<RKEvent*>()))
        if (!event->queue) {
            Link(*event);
            event->AdoptReference();
        }
}
