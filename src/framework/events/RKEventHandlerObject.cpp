/*
 * Gives each object a chain of event handlers and starts events on it. An object uses its class's
 * table until it gets a handler of its own; from then on its own table comes first and leads on to
 * the class's. Only the first handler is called from here, and each handler decides through
 * CallNextHandler whether the rest run. Deletion is built on the same chain, in two stages, so
 * that events already waiting are handled first.
 */
#include "framework/events/RKEventHandlerObject.h"

#include "framework/EventTypes.h"
#include "framework/events/RKEventManager.h"
#include "framework/events/RKHandlerTable.h"
#include "framework/objects/Record.h"

// Both sentinels have the same value, all bits set, so the parameter they are passed for decides
// which meaning applies.
RKEventHandlerObject* ANY_TARGET = reinterpret_cast<RKEventHandlerObject*>(~std::uintptr_t{0});
RKEventHandlerObject* INVALID_DESTINATION = reinterpret_cast<RKEventHandlerObject*>(~std::uintptr_t{0});

RKEventHandlerObject::RKEventHandlerObject(std::int32_t id) : RKTemplatedAttrObject(id) {}

RKEventHandlerObject::~RKEventHandlerObject()
{
    // Without this the broadcast handlers would keep pointers to a dead object. The flag spares
    // the search for objects that were never entered there.
    if (isInBroadcasts)
        g_kEventManager.RemoveAllBroadcastHandlersForObject(this);
}

RKHandlerTable& RKEventHandlerObject::GetInstanceHandlers()
{
    // The new table is given the class's handlers, so the chain can go on there after the object's
    // own.
    if (!instanceHandlers)
        instanceHandlers = std::make_unique<RKHandlerTable>(RKHandlerTable::OBJECT, GetClass().handlers);
    return *instanceHandlers;
}

bool RKEventHandlerObject::AddInstanceHandler(std::int32_t eventType, const char* name)
{
    return GetInstanceHandlers().AddHandler(eventType, name);
}

bool RKEventHandlerObject::AddPythonFuncHandlerForInstance(std::int32_t eventType, const char* name)
{
    return GetInstanceHandlers().AddPythonFuncHandler(eventType, name);
}

bool RKEventHandlerObject::AddPythonMethodHandlerForInstance(std::int32_t eventType, const char* name)
{
    return GetInstanceHandlers().AddPythonMethodHandler(eventType, name);
}

bool RKEventHandlerObject::RemoveHandlerForInstance(std::int32_t eventType, const char* name)
{
    // An object without a table has nothing to remove, and none is created just to find that out.
    return instanceHandlers && instanceHandlers->RemoveHandler(eventType, name);
}

bool RKEventHandlerObject::RemoveAllInstanceHandlers()
{
    instanceHandlers.reset();
    return true;
}

void RKEventHandlerObject::RemoveHandlersOfGame()
{
    if (instanceHandlers)
        instanceHandlers->RemoveHandlersOfGame();
}

HandlerPosition RKEventHandlerObject::GetFirstHandler(std::int32_t eventType) const
{
    return {instanceHandlers ? instanceHandlers.get() : *GetClass().handlers, eventType};
}

bool RKEventHandlerObject::HasHandlerFor(std::int32_t eventType) const
{
    return static_cast<bool>(GetFirstHandler(eventType));
}

bool RKEventHandlerObject::ProcessEvent(RKEvent* event)
{
    if (const HandlerPosition first = GetFirstHandler(event->GetEventType()); first)
        first.Call(*this, *event);
    return true;
}

bool RKEventHandlerObject::CallNextHandler(RKEvent* event)
{
    // DispatchEvent clears the position while broadcast handlers run, as they are not part of a
    // chain.
    if (!event->position)
        return false;
    if (const HandlerPosition next = event->position->GetNext(event->GetEventType()); next)
        next.Call(*this, *event);
    // Also true at the end of the chain, so the result does not tell whether another handler ran.
    return true;
}

void RKEventHandlerObject::Fields(Record& record)
{
    RKTemplatedAttrObject::Fields(record);
    // One byte tells whether a table follows. Copying and fixing up take neither branch, so a
    // copied object does not take over the other's handlers.
    if (record.IsSaving()) {
        record.GetStream().WriteChar(instanceHandlers != nullptr);
        if (instanceHandlers && !instanceHandlers->SaveToStream(record.GetStream()))
            record.Fail();
    } else if (record.IsLoading()) {
        // Handlers from before the load must not mix with the saved ones.
        instanceHandlers.reset();
        if (record.GetStream().ReadChar() && !GetInstanceHandlers().LoadFromStream(record.GetStream()))
            record.Fail();
    }
}

// -- Deletion ---------------------------------------------------------------------------------------------------------

ClassHandlers RKEventHandlerObject::Handlers()
{
    // Scripts use these names and saved games store their hashes, so a name has to stay the same
    // even if its method is renamed.
    return {
        On<&RKEventHandlerObject::DeleteMeStage1>(ET_DELETE_OBJECT_PUBLIC, "RKEventHandlerObject::DeleteMeStage1"),
        On<&RKEventHandlerObject::DeleteMeStage2>(ET_DELETE_OBJECT_PRIVATE, "RKEventHandlerObject::DeleteMeStage2"),
    };
}

// Queues the deletion behind the events that already wait for the object.
void RKEventHandlerObject::DeleteMeStage1(RKEvent* event)
{
    RKEvent* end = NewEvent(ET_DELETE_OBJECT_PRIVATE, nullptr, this);
    // The second stage is internal: broadcast handlers do not get to see it.
    end->SetPrivate(true);
    g_kEventManager.AddEvent(end);
    CallNextHandler(event);
}

void RKEventHandlerObject::DeleteMeStage2(RKEvent* event)
{
    // The rest of the chain runs before destruction is requested, and nothing uses the object
    // after that.
    CallNextHandler(event);
    RequestDestroy();
}
