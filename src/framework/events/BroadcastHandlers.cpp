#include "framework/events/BroadcastHandlers.h"

#include "framework/streams/RKFileStream.h"

#include <utility>

void BroadcastHandlers::Add(std::int32_t eventType, RKEventHandlerObject* receiver, const RKHandler& handler,
                            RKEventHandlerObject* target)
{
    if (receiver)
        receiver->isInBroadcasts = true;
    const bool isForOne = target && !IsNoObject(target);
    if (isForOne)
        target->isInBroadcasts = true;
    OfType& type = types[eventType];
    (isForOne ? type.toOne[target] : type.toAll)
        .Add({receiver != nullptr, IsNoObject(target), receiver, handler, ++added});
}

bool BroadcastHandlers::Remove(std::int32_t eventType, const RKEventHandlerObject* receiver, const char* name,
                               const RKEventHandlerObject* target)
{
    OfType* type = types.Find(eventType);
    if (!type)
        return false;
    const auto isIt = [&](const Listener& listener) {
        return listener.receiver == receiver && listener.hearsEverybody == IsNoObject(target) &&
               listener.handler.IsNamed(name);
    };
    if (!target || IsNoObject(target))
        return type->toAll.Remove(isIt, 1);
    const auto toOne = type->toOne.find(target);
    if (toOne == type->toOne.end() || !toOne->second.Remove(isIt, 1))
        return false;
    if (toOne->second.IsEmpty())
        type->toOne.erase(toOne);
    return true;
}

void BroadcastHandlers::RemoveAllForObject(const RKEventHandlerObject* object)
{
    const auto isIt = [object](const Listener& listener) { return listener.receiver == object; };
    for (auto& [eventType, type] : types) {
        type.toAll.Remove(isIt);
        type.toOne.erase(object);
        for (auto toOne = type.toOne.begin(); toOne != type.toOne.end();) {
            toOne->second.Remove(isIt);
            toOne = toOne->second.IsEmpty() ? type.toOne.erase(toOne) : std::next(toOne);
        }
    }
}

void BroadcastHandlers::Call(RKEvent& event, const Object& destination) const
{
    const std::int32_t eventType = event.GetEventType();
    const auto call = [&event, newest = added](const Listener& listener) {
        if (listener.number <= newest && (listener.receiver || !listener.hasReceiver))
            listener.handler.Call(listener.receiver, &event);
    };
    if (const OfType* type = types.Find(eventType))
        type->toAll.ForEach([&](const Listener& listener) {
            if (listener.hearsEverybody || destination.IsNone())
                call(listener);
        });
    // Those handlers may have cleared everything.
    if (const OfType* type = destination.IsNone() ? nullptr : types.Find(eventType))
        if (const auto toOne = type->toOne.find(destination); toOne != type->toOne.end())
            toOne->second.ForEach(call);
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
    std::size_t count = 0;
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
    for (const StoredListener& stored : std::exchange(loaded, {})) {
        auto* receiver = RKObject::GetObjectByID<RKEventHandlerObject>(stored.receiver);
        auto* target =
            stored.target == ANY_TARGET_ID ? ANY_TARGET : RKObject::GetObjectByID<RKEventHandlerObject>(stored.target);
        const bool isMissing = (stored.hasReceiver && !receiver) || (stored.target && !target);
        if (stored.handler && !isMissing)
            Add(stored.eventType, receiver, stored.handler, target);
    }
}
