#pragma once

#include "framework/containers/HashMap.h"
#include "framework/events/RKEventHandlerObject.h"
#include "framework/events/RKHandler.h"
#include "framework/events/SweptList.h"

#include <map>
#include <unordered_map>
#include <vector>

// The broadcast handlers, indexed by event type and target. A handler listens to the events of all objects, to those
// without a destination, or to those of one object; the last kind is not even visited for the events of others.
//
// Those that are added while their type is being dispatched wait for the end of the outermost dispatch, and then join
// in reverse order.
class BroadcastHandlers {
public:
    using Object = ObjRef<RKEventHandlerObject>;

    // The target may be ANY_TARGET, or null for events without a destination.
    void Add(std::int32_t eventType, RKEventHandlerObject* receiver, const RKHandler& handler,
             RKEventHandlerObject* target);
    // The oldest one that matches. If there is none, all that match and still wait to join, and the result is false.
    bool Remove(std::int32_t eventType, const RKEventHandlerObject* receiver, const char* name,
                const RKEventHandlerObject* target);
    void RemoveAllForObject(const RKEventHandlerObject* object); // as receiver or as target
    void RemoveHandlersOfGame();
    void Clear() { types.Clear(), placesOf.clear(), waiting.clear(); }
    std::size_t GetCount() const;

    void Call(RKEvent& event, const Object& destination);

    void SaveToStream(RKFileStream& stream) const;
    bool LoadFromStream(RKFileStream& stream);
    void FixupComplete(); // those whose objects have not come back are dropped

private:
    struct Listener {
        bool hasReceiver; // else the handler is called with none
        bool hearsEverybody;
        Object receiver;
        RKHandler handler;
    };
    struct OfType {
        SweptList<Listener> toAll; // to everybody or to nobody in particular
        std::map<Object, SweptList<Listener>> toOne;
        std::size_t GetCount() const;
    };
    struct Place { // a list of listeners
        std::int32_t eventType;
        Object target; // none for `toAll`
        bool operator==(const Place&) const = default;
    };
    struct WaitingListener {
        Place place;
        Listener listener;
    };
    struct StoredListener {
        std::int32_t eventType;
        bool hasReceiver;
        std::int32_t receiver, target; // IDs
        RKHandler handler;
    };

    bool IsBeingDispatched(std::int32_t eventType) const;
    void Join(const WaitingListener& added);
    void JoinAll(std::int32_t eventType); // those that have waited
    SweptList<Listener>* FindList(const Place& place);
    void EraseIfEmpty(const Place& place);
    void ForgetPlace(const RKEventHandlerObject* receiver, const Place& place);

    HashMap<std::int32_t, OfType> types;
    // Where each receiver listens, once for each handler. In a battle there are thousands of listeners, and objects
    // that end must not search them all.
    std::unordered_map<const RKEventHandlerObject*, std::vector<Place>> placesOf;
    std::vector<std::int32_t> dispatchedTypes; // the outermost dispatch first
    std::vector<WaitingListener> waiting;      // the oldest first
    std::vector<StoredListener> loaded;        // until the fix-up
};
