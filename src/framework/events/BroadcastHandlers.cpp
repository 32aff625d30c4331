/*
 * Keeps listeners in lists by event type and target, and calls those that an event concerns. Add
 * puts a listener into its list at once, or into `waiting` while its type is being dispatched;
 * Call lets the waiting ones join when the outermost dispatch of that type ends. `placesOf`
 * mirrors the lists by receiver, so whatever adds or removes a listener must update both. Loading
 * only collects IDs, which FixupComplete turns into listeners once the objects can be looked up.
 */
#include "framework/events/BroadcastHandlers.h"

#include "framework/streams/RKFileStream.h"

#include <algorithm>
#include <utility>

SweptList<BroadcastHandlers::Listener>* BroadcastHandlers::FindList(const Place& place)
{
    // Only looks and never makes a list, unlike Join. Null means that nobody has such a place.
    OfType* const type = types.Find(place.eventType);
    if (!type || place.target.IsNone())
        return type ? &type->toAll : nullptr;
    const auto toOne = type->toOne.find(place.target);
    return toOne != type->toOne.end() ? &toOne->second : nullptr;
}

void BroadcastHandlers::EraseIfEmpty(const Place& place)
{
    // The list of `toAll` stays even when it is empty; only lists for a single target are erased.
    const SweptList<Listener>* const list = place.target.IsNone() ? nullptr : FindList(place);
    if (list && list->IsEmpty())
        types.Find(place.eventType)->toOne.erase(place.target);
}

void BroadcastHandlers::ForgetPlace(const RKEventHandlerObject* receiver, const Place& place)
{
    const auto found = placesOf.find(receiver);
    if (found == placesOf.end())
        return;
    std::vector<Place>& places = found->second;
    // Takes out one entry only, since a receiver with two handlers in the same list has that place
    // twice. Listeners without a receiver were never entered, so a null receiver finds nothing.
    if (const auto it = std::ranges::find(places, place); it != places.end())
        places.erase(it);
    if (places.empty())
        placesOf.erase(found);
}

// Null and ANY_TARGET are both no single object. Their listeners share `toAll`, where
// `hearsEverybody` tells them apart.
static bool IsOneObject(const RKEventHandlerObject* target) { return target && !IsNoObject(target); }

void BroadcastHandlers::Add(std::int32_t eventType, RKEventHandlerObject* receiver, const RKHandler& handler,
                            RKEventHandlerObject* target)
{
    const WaitingListener added{{eventType, IsOneObject(target) ? target : nullptr},
                                {receiver != nullptr, IsNoObject(target), receiver, handler}};
    if (receiver)
        receiver->isInBroadcasts = true;
    if (added.place.target)
        target->isInBroadcasts = true;
    // A listener that is added by a handler does not hear the event under way, and the lists do
    // not grow while they are being walked.
    if (IsBeingDispatched(eventType))
        waiting.push_back(added);
    else
        Join(added);
}

void BroadcastHandlers::Join(const WaitingListener& added)
{
    const auto& [place, listener] = added;
    if (listener.receiver)
        placesOf[listener.receiver].push_back(place);
    OfType& type = types[place.eventType];
    (place.target ? type.toOne[place.target] : type.toAll).Add(listener);
}

void BroadcastHandlers::JoinAll(std::int32_t eventType)
{
    // Going backwards lets entries be erased without skipping one, and gives the reverse order: A,
    // B and C, added in this order during a dispatch, join as C, B, A.
    for (std::size_t i = waiting.size(); i-- > 0;)
        if (waiting[i].place.eventType == eventType) {
            Join(waiting[i]);
            waiting.erase(waiting.begin() + static_cast<std::ptrdiff_t>(i));
        }
}

bool BroadcastHandlers::Remove(std::int32_t eventType, const RKEventHandlerObject* receiver, const char* name,
                               const RKEventHandlerObject* target)
{
    const auto isIt = [&](const Listener& listener) {
        return listener.receiver == receiver && listener.hearsEverybody == IsNoObject(target) &&
               listener.handler.IsNamed(name);
    };
    const Place place{eventType, IsOneObject(target) ? target : nullptr};
    SweptList<Listener>* const list = FindList(place);
    // Waiting listeners are looked at only if no joined one matches. Even when some of them are
    // erased, the result is false.
    if (!list || !list->Remove(isIt, 1)) {
        std::erase_if(waiting,
                      [&](const WaitingListener& added) { return added.place == place && isIt(added.listener); });
        return false;
    }
    ForgetPlace(receiver, place);
    EraseIfEmpty(place);
    return true;
}

void BroadcastHandlers::RemoveAllForObject(const RKEventHandlerObject* object)
{
    std::erase_if(waiting, [object](const WaitingListener& added) {
        return added.listener.receiver == object || added.place.target == object;
    });
    // The places are taken out of the map as a whole, so the loop need not call ForgetPlace. If a
    // place is in there twice, the first pass removes all listeners of the object from that list,
    // and the second finds no list or nothing more to remove.
    if (const auto own = placesOf.extract(object))
        for (const Place& place : own.mapped())
            if (SweptList<Listener>* const list = FindList(place)) {
                list->Remove([object](const Listener& listener) { return listener.receiver == object; });
                EraseIfEmpty(place);
            }
    // Now the object as a target. No index leads from a target to its types, so each type is
    // asked. The receivers must forget the place before the list goes, or `placesOf` would name a
    // list that no longer exists.
    for (auto& [eventType, type] : types)
        if (const auto toOne = type.toOne.find(object); toOne != type.toOne.end()) {
            toOne->second.ForEach([&, place = Place{eventType, object}](const Listener& listener) {
                ForgetPlace(listener.receiver, place);
            });
            type.toOne.erase(toOne);
        }
}

void BroadcastHandlers::RemoveHandlersOfGame()
{
    std::erase_if(waiting, [](const WaitingListener& added) { return added.listener.handler.IsOfGame(); });
    const auto removeFrom = [this](SweptList<Listener>& list, const Place& place) {
        list.Remove([&](const Listener& listener) {
            if (listener.handler.IsOfGame())
                ForgetPlace(listener.receiver, place);
            return listener.handler.IsOfGame();
        });
    };
    for (auto& [eventType, type] : types) {
        removeFrom(type.toAll, {eventType, nullptr});
        for (auto& [target, listeners] : type.toOne)
            removeFrom(listeners, {eventType, target});
        // Empty lists are erased only after the loop over `toOne`, because erasing the current one
        // inside it would invalidate the iterator.
        std::erase_if(type.toOne, [](const auto& one) { return one.second.IsEmpty(); });
    }
}

bool BroadcastHandlers::IsBeingDispatched(std::int32_t eventType) const
{
    return std::ranges::find(dispatchedTypes, eventType) != dispatchedTypes.end();
}

void BroadcastHandlers::Call(RKEvent& event, const Object& destination)
{
    const std::int32_t eventType = event.GetEventType();
    const OfType* type = types.Find(eventType);
    if (!type)
        return;
    const auto call = [&event](const Listener& listener) {
        // A listener whose receiver has gone is passed over. One that was added without a receiver
        // is called with null.
        if (listener.receiver || !listener.hasReceiver)
            listener.handler.Call(listener.receiver, &event);
    };
    // This is a stack, since a handler can cause another dispatch. If type 5 is dispatched within
    // type 5, one entry is left after the inner call, and the waiting listeners go on waiting
    // until the outer one ends.
    dispatchedTypes.push_back(eventType);
    // An event with a destination reaches those that hear everybody and then those of its target.
    // One without a destination reaches all of `toAll` and nobody else.
    type->toAll.ForEach([&](const Listener& listener) {
        if (listener.hearsEverybody || destination.IsNone())
            call(listener);
    });
    type = types.Find(eventType); // Those handlers may have cleared everything.
    if (type && !destination.IsNone())
        if (const auto toOne = type->toOne.find(destination); toOne != type->toOne.end())
            toOne->second.ForEach(call);
    dispatchedTypes.pop_back();
    if (!waiting.empty() && !IsBeingDispatched(eventType))
        JoinAll(eventType);
}

// -- Saved games ------------------------------------------------------------------------------------------------------

constexpr std::int32_t ANY_TARGET_ID = -1;

std::size_t BroadcastHandlers::OfType::GetCount() const
{
    std::size_t count = toAll.GetCount();
    for (const auto& [target, listeners] : toOne)
        count += listeners.GetCount();
    return count;
}

std::size_t BroadcastHandlers::GetCount() const
{
    // Those that still wait to join count too.
    std::size_t count = waiting.size();
    for (const auto& [eventType, type] : types)
        count += type.GetCount();
    return count;
}

void BroadcastHandlers::SaveToStream(RKFileStream& stream) const
{
    const auto save = [&stream](const Listener& listener, std::int32_t target) {
        stream.WriteBool(true); // the slot is in use
        stream.WriteBool(listener.hasReceiver);
        if (listener.hasReceiver)
            stream.WriteID(listener.receiver.GetID());
        listener.handler.Save(stream);
        stream.WriteID(target);
    };
    // Types and targets are sorted, so that the file does not depend on the order in which they got their listeners.
    std::map<std::int32_t, const OfType*> sortedTypes;
    for (const auto& [eventType, type] : types)
        sortedTypes[eventType] = &type;
    stream.WriteInt(static_cast<std::int32_t>(sortedTypes.size()));
    for (const auto& [eventType, type] : sortedTypes) {
        stream.WriteInt(eventType);
        stream.WriteInt(static_cast<std::int32_t>(type->GetCount()));
        type->toAll.ForEach(
            [&](const Listener& listener) { save(listener, listener.hearsEverybody ? ANY_TARGET_ID : 0); });
        // Lists whose targets give the same ID are all kept, which a plain map would not do.
        std::multimap<std::int32_t, const SweptList<Listener>*> sortedTargets;
        for (const auto& [target, listeners] : type->toOne)
            sortedTargets.emplace(target.GetID(), &listeners);
        for (const auto& [target, listeners] : sortedTargets)
            listeners->ForEach([&, id = target](const Listener& listener) { save(listener, id); });
    }
}

bool BroadcastHandlers::LoadFromStream(RKFileStream& stream)
{
    Clear();
    loaded.clear();
    for (std::int32_t left = stream.ReadCount(8); left > 0 && !stream.GetError(); --left) {
        const std::int32_t eventType = stream.ReadInt();
        for (std::int32_t listeners = stream.ReadCount(1); listeners > 0 && !stream.GetError(); --listeners) {
            // An unused slot consists of this flag alone.
            if (!stream.ReadBool())
                continue;
            StoredListener& stored = loaded.emplace_back();
            stored.eventType = eventType;
            stored.hasReceiver = stream.ReadBool();
            stored.receiver = stored.hasReceiver ? stream.ReadID() : 0;
            stored.handler = RKHandler::Load(stream);
            stored.target = stream.ReadID();
        }
    }
    return !stream.GetError();
}

void BroadcastHandlers::FixupComplete()
{
    // The list is emptied before the loop, so a second call adds nothing. Going through Add also
    // rebuilds `placesOf` and the marks on the objects.
    for (const StoredListener& stored : std::exchange(loaded, {})) {
        auto* receiver = RKObject::GetObjectByID<RKEventHandlerObject>(stored.receiver);
        auto* target =
            stored.target == ANY_TARGET_ID ? ANY_TARGET : RKObject::GetObjectByID<RKEventHandlerObject>(stored.target);
        // ID 0 as a target stands for events without a destination and is not missing; any other
        // ID must lead to an object.
        const bool isMissing = (stored.hasReceiver && !receiver) || (stored.target && !target);
        if (stored.handler && !isMissing)
            Add(stored.eventType, receiver, stored.handler, target);
    }
}
