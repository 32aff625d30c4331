/*
 * Keeps the handlers of each event type in a chain, and the chains sorted by type.
 * `CreateClassTables` must run before the class tables are filled: it makes the tables and
 * registers the names that `AddHandler` looks up. For a dispatch, `HandlerPosition` finds the
 * newest handler in the nearest table that has one, and `GetNext` goes on through older ones and
 * then up the parents.
 */
#include "framework/events/RKHandlerTable.h"

#include "framework/events/RKEventManager.h"
#include "framework/streams/RKFileStream.h"
#include "platform/Format.h"

#include <algorithm>
#include <stdexcept>
#include <utility>

std::vector<RKHandlerTable::Chain>::const_iterator RKHandlerTable::FindChain(std::int32_t eventType) const
{
    // Relies on the chains being sorted, which `Add` maintains by inserting at this place. With
    // chains for 3 and 7, a search for 5 yields the chain of 7, and the new one goes before it.
    return std::lower_bound(chains.begin(), chains.end(), eventType,
                            [](const Chain& chain, std::int32_t type) { return chain.eventType < type; });
}

RKHandlerTable::Place RKHandlerTable::Find(std::int32_t eventType) const
{
    const auto chain = FindChain(eventType);
    return chain != chains.end() && chain->eventType == eventType ? chain->handlers.Newest() : Place();
}

RKHandlerTable::Place RKHandlerTable::Find(std::int32_t eventType, const char* name) const
{
    Place place = Find(eventType);
    // A null name matches no handler, so the walk ends with an empty place.
    while (place && !place.Get().IsNamed(name))
        place = place.Older();
    return place;
}

bool RKHandlerTable::Add(std::int32_t eventType, const RKHandler& handler)
{
    if (!handler)
        return false;
    // Going through the index turns the const iterator into one that can modify the chain.
    auto chain = chains.begin() + (FindChain(eventType) - chains.begin());
    if (chain == chains.end() || chain->eventType != eventType)
        chain = chains.insert(chain, Chain{eventType, {}});
    chain->handlers.Add(handler);
    return true;
}

bool RKHandlerTable::AddHandler(std::int32_t eventType, const char* name)
{
    // Only this table is searched, not its parents, so a class can add a handler that its parent
    // class has too.
    return (owner == CLASS && Find(eventType, name)) || Add(eventType, RKHandler(RKHandler::PROGRAM, name));
}

bool RKHandlerTable::AddPythonFuncHandler(std::int32_t eventType, const char* name)
{
    return Add(eventType, RKHandler(RKHandler::SCRIPT_FUNCTION, name));
}

bool RKHandlerTable::AddPythonMethodHandler(std::int32_t eventType, const char* name)
{
    return Add(eventType, RKHandler(RKHandler::SCRIPT_METHOD, name));
}

bool RKHandlerTable::RemoveHandler(std::int32_t eventType, const char* name)
{
    const Place place = Find(eventType, name);
    if (!place)
        return false;
    const auto chain = chains.begin() + (FindChain(eventType) - chains.begin());
    chain->handlers.Remove(place);
    // Chains must not stay behind empty: `Find` stops at the chain for a type, and the save writes
    // each one.
    if (chain->handlers.IsEmpty())
        chains.erase(chain);
    return true;
}

void RKHandlerTable::RemoveHandlersOfGame()
{
    for (Chain& chain : chains)
        chain.handlers.Remove([](const RKHandler& handler) { return handler.IsOfGame(); });
    // A separate pass, since erasing moves the later chains.
    std::erase_if(chains, [](const Chain& chain) { return chain.handlers.IsEmpty(); });
}

// -- Tables of classes ------------------------------------------------------------------------------------------------

RKHandlerTable& RKHandlerTable::OfClass(const ClassRecord& type) { return **type.handlers; }

static void RegisterHandler(const ClassRecord& type, const HandlerEntry& entry)
{
    // An unbound entry only makes its name known. A bound one needs a table to go into, so the
    // class must have its own.
    if (entry.eventType != HandlerEntry::UNBOUND && !type.ownHandlers)
        throw std::logic_error(Format("%s binds \"%s\" but lacks OwnHandlers.", type.name, entry.name));
    HandlerRegistry& registry = g_kEventManager.GetHandlers();
    // Several classes may list the same function under the same name. Only a different function
    // under a name already taken is an error.
    if (entry.function && !registry.Register(entry.name, entry.function) &&
        registry.Find(entry.name)->function != entry.function)
        throw std::logic_error(Format("Two event handlers are named \"%s\".", entry.name));
}

void RKHandlerTable::CreateClassTables()
{
    for (const ClassRecord* type : ClassTable::GetAll()) {
        // The parent is passed as the address of its table pointer and read only at dispatch, so a
        // class may come before its parent here. A table that already exists is kept.
        if (type->ownHandlers && !*type->handlers)
            *type->handlers = new RKHandlerTable(CLASS, type->parentHandlers);
        for (const HandlerEntry& entry : type->ListHandlers())
            RegisterHandler(*type, entry);
    }
}

void RKHandlerTable::FillClassTables()
{
    for (const ClassRecord* type : ClassTable::GetAll()) {
        for (const HandlerEntry& entry : type->ListHandlers()) {
            // An entry without a C++ function names a script function.
            if (!entry.function)
                OfClass(*type).AddPythonFuncHandler(entry.eventType, entry.name);
            else if (entry.eventType != HandlerEntry::UNBOUND)
                OfClass(*type).AddHandler(entry.eventType, entry.name);
        }
    }
}

void RKHandlerTable::EmptyClassTables()
{
    // Only the contents go. The tables themselves stay, because other tables reach them as
    // parents.
    for (const ClassRecord* type : ClassTable::GetAll())
        if (type->ownHandlers && *type->handlers)
            (*type->handlers)->RemoveAllHandlers();
}

// -- Saved games ------------------------------------------------------------------------------------------------------

bool RKHandlerTable::SaveToStream(RKFileStream& stream) const
{
    constexpr std::int32_t noTarget = -1; // only broadcast handlers have one in this place
    stream.WriteInt(static_cast<std::int32_t>(chains.size()));
    for (const Chain& chain : chains) {
        stream.WriteInt(chain.eventType);
        stream.WriteInt(static_cast<std::int32_t>(chain.handlers.GetCount()));
        for (Place place = chain.handlers.Newest(); place; place = place.Older()) {
            place.Get().Save(stream);
            stream.WriteID(noTarget);
        }
    }
    return !stream.GetError();
}

bool RKHandlerTable::LoadFromStream(RKFileStream& stream)
{
    RemoveAllHandlers();
    for (std::int32_t left = stream.ReadCount(8); left > 0 && !stream.GetError(); --left) {
        const std::int32_t eventType = stream.ReadInt();
        std::vector<RKHandler> handlers(static_cast<std::size_t>(stream.ReadCount(11)));
        for (RKHandler& handler : handlers) {
            handler = RKHandler::Load(stream);
            // Takes up the target that `SaveToStream` writes after each handler; without this the
            // next read would start in the wrong place.
            stream.ReadID();
            if (stream.GetError())
                return false;
        }
        // The stream has the newest first, while the handler added last becomes the newest. Saved
        // as C, B, A, they are added as A, B, C, and C runs first again.
        for (std::size_t i = handlers.size(); i-- > 0;)
            Add(eventType, handlers[i]); // one that the program no longer has is left out
    }
    return !stream.GetError();
}

// -- Dispatch ---------------------------------------------------------------------------------------------------------

HandlerPosition::HandlerPosition(const RKHandlerTable* table, std::int32_t eventType)
{
    // `above` ends up at the parent of the table where the handler was found. If an object's table
    // has none and its class's has one, it points to the parent of the class's table, so `GetNext`
    // does not search the class twice.
    for (; table && !handler; table = above ? *above : nullptr) {
        handler = table->Find(eventType);
        above = table->parent;
    }
}

HandlerPosition HandlerPosition::GetNext(std::int32_t eventType) const
{
    // An older handler is in the same table, so `above` stays valid for it. After the oldest, the
    // search starts afresh one table up, and without a parent the result is empty.
    if (const auto older = handler.Older())
        return {older, above};
    return {above ? *above : nullptr, eventType};
}

void HandlerPosition::Call(RKEventHandlerObject& receiver, RKEvent& event) const
{
    const EventInUse inUse(event);
    const SweptListWalk walk;
    // Tells the event which handler is running, so that the next one can be found from there.
    // Calls nest when a handler passes the event on, so the outer position is put back afterwards.
    const HandlerPosition* outer = std::exchange(event.position, this);
    handler.Get().Call(&receiver, &event);
    event.position = outer;
}
