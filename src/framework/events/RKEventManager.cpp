/*
 * Takes events from the queue and sends each to its destination's handlers, then to the broadcast
 * handlers, and then to the log if it is marked for that. Events added by handlers join the same
 * queue and are handled in the same pass. For a saved game the events themselves are written by
 * SaveEvents, while SaveToStream writes the state of the queue, log and broadcast handlers that
 * refer to them. After loading, FixupComplete lets these three finish their part.
 */
#include "framework/events/RKEventManager.h"

#include "framework/events/BroadcastHandlers.h"

#include <algorithm>
#include <utility>

RKEventManager::RKEventManager() : broadcasts(std::make_unique<BroadcastHandlers>()) {}
RKEventManager::~RKEventManager() = default;

bool RKEventManager::AddEvent(RKEvent* event)
{
    if (event)
        queue.Add(*event);
    return event;
}

bool RKEventManager::ProcessEvents()
{
    constexpr int most = 20000; // far more than a frame has, unless two handlers answer each other for ever
    bool result = true;
    // Ends when the queue is empty, or after 20000 events; what is left then waits for the next
    // call.
    for (int left = most; left > 0; --left) {
        // This reference replaces the queue's. It ends with each round, and the event dies with it
        // unless somebody else holds it.
        const EventRef event = queue.TakeFirst();
        if (!event)
            break;
        // Every event is dispatched even after a failure; a single false makes the whole result
        // false.
        result &= DispatchEvent(event);
    }
    return result;
}

bool RKEventManager::DispatchEvent(RKEvent* event)
{
    if (!event)
        return false;
    // Such an event counts as done: neither broadcast handlers nor the log get it.
    if (event->HasLostDestination())
        return true;
    // Handlers may call Destroy on the event. It is then deleted only when this function returns,
    // so the steps below can still use it.
    const EventInUse inUse(*event);
    // Handlers may end it, or take it from the event.
    const ObjRef<RKEventHandlerObject> destination = event->destination;
    // Without a destination the result is false, but the broadcast handlers are called all the
    // same.
    bool result = destination && destination->ProcessEvent(event);
    if (!event->IsPrivate()) {
        // The event may be dispatched again by one of its own handlers. That outer handler still
        // needs its position for CallNextHandler, so it is put back afterwards.
        const HandlerPosition* outer = std::exchange(event->position, nullptr); // these handlers have no next one
        broadcasts->Call(*event, destination);
        event->position = outer;
    }
    // Asked after the handlers have run, so they can still switch logging on or off.
    if (event->IsLogged())
        log.Add(*event);
    return result;
}

bool RKEventManager::RemoveEvent(std::int32_t id)
{
    RKEvent* event = RKObject::GetObjectByID<RKEvent>(id);
    // The ID finds any living event, also one that only a timer or the log holds, so it must be in
    // the queue as well.
    if (!event || !queue.Has(*event))
        return false;
    queue.Remove(*event);
    return true;
}

bool RKEventManager::RemoveEventsForDestination(const RKEventHandlerObject* object, std::int32_t eventType)
{
    // Type 0 removes the object's events of all types. A null object matches nothing, so events
    // without a destination stay.
    const std::int32_t before = queue.GetCount();
    for (RKEvent* event : queue.GetAll())
        if (event->IsFor(object, eventType))
            queue.Remove(*event);
    return queue.GetCount() != before;
}

bool RKEventManager::HasEventForDestination(const RKEventHandlerObject* object, std::int32_t eventType) const
{
    return std::ranges::any_of(queue.GetAll(), [=](const RKEvent* event) { return event->IsFor(object, eventType); });
}

// -- Broadcast handlers -----------------------------------------------------------------------------------------------

bool RKEventManager::AddBroadcastHandler(std::int32_t eventType, RKEventHandlerObject* receiver, const char* name,
                                         RKHandler::Kind kind, RKEventHandlerObject* target)
{
    const RKHandler handler(kind, name);
    // A name that gives no usable handler adds nothing and returns false. A sentinel as receiver
    // is stored as null, but the target is passed on unchanged.
    if (handler)
        broadcasts->Add(eventType, IsNoObject(receiver) ? nullptr : receiver, handler, target);
    return static_cast<bool>(handler);
}

bool RKEventManager::RemoveBroadcastHandler(std::int32_t eventType, const RKEventHandlerObject* receiver,
                                            const char* name, const RKEventHandlerObject* target)
{
    return broadcasts->Remove(eventType, receiver, name, target);
}

bool RKEventManager::RemoveAllBroadcastHandlersForObject(const RKEventHandlerObject* object)
{
    if (!IsNoObject(object))
        broadcasts->RemoveAllForObject(object);
    return true;
}

std::size_t RKEventManager::GetNumBroadcastHandlers() const { return broadcasts->GetCount(); }
void RKEventManager::ClearBroadcastHandlers() { broadcasts->Clear(); }
void RKEventManager::RemoveHandlersOfGame() { broadcasts->RemoveHandlersOfGame(); }

// -- Saved games ------------------------------------------------------------------------------------------------------

bool RKEventManager::SaveEvents(RKFileStream& stream)
{
    // Linking comes before writing, because each event saves its storedNext with its other fields.
    queue.LinkForSaving();
    log.LinkForSaving();
    std::vector<RKEvent*> events = RKObject::GetAllObjects<RKEvent>();
    // Filtered before counting, since the number written must match the events that follow: of 5
    // events with 2 not saved, it is 3.
    std::erase_if(events, [](const RKEvent* event) { return !event->IsSaved(); });
    stream.WriteInt(static_cast<std::int32_t>(events.size()));
    bool ok = true;
    for (RKEvent* event : events)
        ok &= event->Serialize(stream);
    return ok;
}

// The events come back with their saved counts unclaimed, until their holders adopt them.
bool RKEventManager::LoadEvents(RKFileStream& stream) { return RKObject::LoadAll<RKEvent>(stream); }

bool RKEventManager::SaveToStream(RKFileStream& stream) const
{
    queue.SaveToStream(stream);
    log.SaveToStream(stream);
    stream.WriteInt(0); // a table of handlers that has none
    broadcasts->SaveToStream(stream);
    return !stream.GetError();
}

bool RKEventManager::LoadFromStream(RKFileStream& stream)
{
    // Reads in the order in which SaveToStream writes.
    queue.LoadFromStream(stream);
    log.LoadFromStream(stream);
    // Any number but 0 would mean that entries follow which nothing here reads, so loading stops
    // before the broadcast handlers.
    return stream.ReadInt() == 0 && broadcasts->LoadFromStream(stream);
}

void RKEventManager::FixupComplete()
{
    queue.FixupComplete();
    log.FixupComplete();
    broadcasts->FixupComplete();
}

void RKEventManager::AbandonLoad()
{
    // Empties all three, so that nothing of a half-loaded game is dispatched later.
    queue.Clear();
    log.Clear();
    broadcasts->Clear();
}
