#pragma once

#include "framework/events/RKEventHandlerObject.h"
#include "framework/events/RKEventQueue.h"
#include "framework/events/RKHandler.h"

#include <memory>

class BroadcastHandlers;

// Delivers events: first to the handlers of their destination, then, unless they are private, to the broadcast handlers
// of their type, which listen to the events of all objects or of one.
//
// `AddEvent` is the normal way. The queue is emptied once a frame, and what handlers add meanwhile is handled in the
// same go. `DispatchEvent` runs the handlers inside the call, for senders that need the outcome.
//
// Handlers may do anything: send events, add and remove handlers, delete objects.
class RKEventManager {
public:
    static constexpr ClassRecord ms_RTTI{{"RKEventManager", nullptr}};

    RKEventManager();
    ~RKEventManager();

    bool AddEvent(RKEvent* event); // false for null
    // Until the queue is empty; true when every dispatch was. An endless chain of events goes on with the next call.
    bool ProcessEvents();
    // True if it reached all its handlers; false for an event without a destination.
    bool DispatchEvent(RKEvent* event);

    // Remove queued events. False if there were none.
    bool RemoveEvent(std::int32_t id);
    bool RemoveEventsForDestination(const RKEventHandlerObject* object, std::int32_t eventType = 0); // 0: all types
    // Whether an event of this type is still queued for the object.
    bool HasEventForDestination(const RKEventHandlerObject* object, std::int32_t eventType) const;

    // -- Broadcast handlers -------------------------------------------------------------------------------------------
    // The receiver is who the handler is called on; a script function can do without one. The target says whose events
    // it gets: ANY_TARGET everybody's, null only those that are sent to nobody. Oldest first. One that is added while
    // its type is being dispatched waits for the end of the outermost dispatch. Each add needs its remove, which is
    // false for one that still waits; both go with the receiver and with the target.
    bool AddBroadcastHandler(std::int32_t eventType, RKEventHandlerObject* receiver, const char* name,
                             RKHandler::Kind kind = RKHandler::PROGRAM, RKEventHandlerObject* target = ANY_TARGET);
    bool RemoveBroadcastHandler(std::int32_t eventType, const RKEventHandlerObject* receiver, const char* name,
                                const RKEventHandlerObject* target = ANY_TARGET);
    bool RemoveAllBroadcastHandlersForObject(const RKEventHandlerObject* object);
    std::size_t GetNumBroadcastHandlers() const;

    // -- Names of the program's handlers ------------------------------------------------------------------------------
    HandlerRegistry& GetHandlers() { return handlers; }

    // -- The end of a game --------------------------------------------------------------------------------------------
    void ClearEventQueue() { queue.Clear(); }
    void ClearLogQueue() { log.Clear(); }
    void ClearBroadcastHandlers();
    void RemoveHandlersOfGame(); // from the broadcast handlers, when a game ends

    // -- Saved games --------------------------------------------------------------------------------------------------
    // First all living events, then who waits for what. After the load: can everything be found, then put in place.
    // What cannot come back (a listener that has gone) is left out; only broken records fail.
    bool SaveEvents(RKFileStream& stream);
    static bool LoadEvents(RKFileStream& stream);
    bool SaveToStream(RKFileStream& stream) const;
    bool LoadFromStream(RKFileStream& stream);
    bool FixupReferences() const { return queue.FixupReferences() && log.FixupReferences(); }
    void FixupComplete();
    void AbandonLoad();

private:
    RKEventQueue queue, log;
    HandlerRegistry handlers;
    std::unique_ptr<BroadcastHandlers> broadcasts;
};

// Never destroyed, because objects that die late still unregister from it.
extern RKEventManager& g_kEventManager;
