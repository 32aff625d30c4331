/*
 * Keeps a list of names and follows the objects that bear them. Handlers for entering a set,
 * destruction and deletion keep the list of active objects up to date, and adding or removing
 * names adjusts it directly. The group sends its own events only for the flags that are set, while
 * its revision rises whether or not an event goes out. ObjectGroupWithInfo can attach a script
 * value to a name, which is dropped together with that name.
 */
#include "world/objects/ObjectGroup.h"

#include "framework/EventTypes.h"
#include "framework/GameClock.h"
#include "framework/events/RKEventManager.h"
#include "framework/events/TypedEvents.h"
#include "framework/objects/Record.h"
#include "script/PyEmbed.h"
#include "script/PyEmbed_State.h"
#include "world/objects/ObjectClass.h"
#include "world/sets/SetManager.h"

#include <algorithm>

ClassHandlers ObjectGroup::Handlers()
{
    return {
        Unbound<&ObjectGroup::EnteredSet>("ObjectGroup::EnteredSet"),
        Unbound<&ObjectGroup::ExitedSet>("ObjectGroup::ExitedSet"),
        Unbound<&ObjectGroup::ObjectDestroyed>("ObjectGroup::ObjectDestroyed"),
        Unbound<&ObjectGroup::ObjectDeleted>("ObjectGroup::ObjectDeleted"),
    };
}

// Registers no handlers of its own, unlike the constructor without arguments.
ObjectGroup::ObjectGroup(std::int32_t id) : RKEventHandlerObject(id) {}

ObjectGroup::ObjectGroup()
{
    g_kEventManager.AddBroadcastHandler(ET_ENTERED_SET, this, HandlerName<&ObjectGroup::EnteredSet>());
    g_kEventManager.AddBroadcastHandler(ET_OBJECT_DESTROYED, this, HandlerName<&ObjectGroup::ObjectDestroyed>());
}

void ObjectGroup::SetEventFlag(std::uint8_t flags)
{
    // Registers only when the bit is new, so the test has to come before eventFlags changes.
    // Otherwise setting the flag twice would ask for the same handler twice.
    if (flags & ~eventFlags & EXITED_SET)
        g_kEventManager.AddBroadcastHandler(ET_EXITED_SET, this, HandlerName<&ObjectGroup::ExitedSet>());
    eventFlags |= flags;
}

void ObjectGroup::ClearEventFlag(std::uint8_t flags)
{
    // The mirror of SetEventFlag: there is a handler to remove only if the bit was set.
    if (flags & eventFlags & EXITED_SET)
        g_kEventManager.RemoveBroadcastHandler(ET_EXITED_SET, this, HandlerName<&ObjectGroup::ExitedSet>());
    eventFlags &= static_cast<std::uint8_t>(~flags);
}

// -- Names ------------------------------------------------------------------------------------------------------------

// Compares backwards, because the names of a squadron differ at the end.
bool ObjectGroup::IsNameInGroup(const char* name) const
{
    // Read from the end, "Alpha 1" and "Alpha 2" differ at the first character compared. The
    // lengths must match too, so a name is not found by its ending alone. Null is in no group.
    const std::string_view wanted = name ? name : "";
    return name && std::ranges::any_of(names, [wanted](const std::string& known) {
               return std::equal(known.rbegin(), known.rend(), wanted.rbegin(), wanted.rend());
           });
}

void ObjectGroup::AddName(const char* name)
{
    if (!name || IsNameInGroup(name))
        return;
    names.emplace_back(name);
    // An object that is in a set already may not enter one again for long, so it is looked up now.
    // If there is none yet, EnteredSet adds it later.
    AddActiveObject(g_kSetManager.FindObject<ObjectClass>(names.back()));
    NotifyChanged();
}

bool ObjectGroup::RemoveName(const char* name)
{
    const std::string wanted = name ? name : "";
    const bool removed = name && std::erase(names, wanted) > 0;
    // GetActiveObjects returns a copy, so the list itself can shrink during the loop.
    if (removed)
        for (const ObjectClass* object : GetActiveObjects())
            if (object->GetName() && object->GetName() == wanted)
                RemoveActiveObject(object);
    NotifyChanged();
    return removed;
}

bool ObjectGroup::RemoveAllNames()
{
    names.clear();
    for (const ObjectClass* object : GetActiveObjects())
        RemoveActiveObject(object);
    NotifyChanged();
    return true;
}

void ObjectGroup::NotifyChanged()
{
    // Three names added within one frame raise the revision by 3 but send at most one event.
    ++revision;
    if (!IsEventFlagSet(GROUP_CHANGED) || lastChangedFrame == gameClock.frame)
        return;
    lastChangedFrame = gameClock.frame;
    g_kEventManager.AddEvent(NewEvent(ET_OBJECT_GROUP_CHANGED, nullptr, this));
}

ScriptRef ObjectGroup::GetKeptScriptObject()
{
    if (!scriptObject)
        scriptObject = ScriptRef::Take(GetPythonObject());
    return scriptObject;
}

ObjectGroup* ObjectGroup::FromModule(const char* module, const char* attribute)
{
    return PyEmbed_GetModuleValue<ObjectGroup*>(module, attribute).value_or(nullptr);
}

// -- Active objects ---------------------------------------------------------------------------------------------------

std::vector<ObjectClass*> ObjectGroup::GetActiveObjects() const
{
    std::vector<ObjectClass*> living;
    // References that have become null are left out, so the count of active objects can be smaller
    // than the list.
    for (ObjectClass* object : activeObjects)
        if (object)
            living.push_back(object);
    return living;
}

std::int32_t ObjectGroup::GetNumActiveObjects() const { return static_cast<std::int32_t>(GetActiveObjects().size()); }

std::vector<ObjectClass*> ObjectGroup::GetActiveObjectsInSet(const SetClass* set) const
{
    std::vector<ObjectClass*> found;
    CollectActiveObjectsInSet(set, found);
    return found;
}

void ObjectGroup::CollectActiveObjectsInSet(const SetClass* set, std::vector<ObjectClass*>& found) const
{
    found.clear();
    for (ObjectClass* object : activeObjects)
        if (set && object && object->GetContainingSet() == set)
            found.push_back(object);
}

void ObjectGroup::AddActiveObject(ObjectClass* object)
{
    const auto isIt = [object](const auto& ref) { return ref.Get() == object; };
    if (!object || std::any_of(activeObjects.begin(), activeObjects.end(), isIt))
        return;
    activeObjects.emplace_back(object);
    // Listens for the deletion of this one object. The check above keeps it to one handler per
    // listed object, which RemoveActiveObject takes away again.
    g_kEventManager.AddBroadcastHandler(ET_DELETE_OBJECT_PUBLIC, this, HandlerName<&ObjectGroup::ObjectDeleted>(),
                                        RKHandler::PROGRAM, object);
}

void ObjectGroup::RemoveActiveObject(const ObjectClass* object, bool keepOrder)
{
    // Goes first, because erasing would invalidate the iterator found below. It happens for a null
    // object as well.
    std::erase_if(activeObjects, [](const ObjRef<ObjectClass>& ref) { return ref.IsGone(); });
    const auto found = std::ranges::find(activeObjects, object, &ObjRef<ObjectClass>::Get);
    if (!object || found == activeObjects.end())
        return;
    // Taking B from A, B, C, D leaves A, C, D when the order is kept and A, D, C otherwise, where
    // the last one fills the gap.
    if (keepOrder)
        std::rotate(found, found + 1, activeObjects.end());
    else
        *found = activeObjects.back();
    activeObjects.pop_back();
    g_kEventManager.RemoveBroadcastHandler(ET_DELETE_OBJECT_PUBLIC, this, HandlerName<&ObjectGroup::ObjectDeleted>(),
                                           object);
}

void ObjectGroup::Tell(EventFlags flag, std::int32_t eventType, ObjectClass* object)
{
    if (IsEventFlagSet(flag))
        g_kEventManager.AddEvent(NewEvent<RKObjPtrEvent>(eventType, nullptr, this, ObjRef<RKObject>(object)));
}

void ObjectGroup::EnteredSet(RKEvent* event)
{
    auto* object = Cast<ObjectClass>(event->GetDestination());
    if (object && IsNameInGroup(object->GetName())) {
        AddActiveObject(object);
        Tell(ENTERED_SET, ET_OBJECT_GROUP_OBJECT_ENTERED_SET, object);
    }
    CallNextHandler(event);
}

void ObjectGroup::ExitedSet(RKEvent* event)
{
    // Only reports: the object stays in the active list, so it still counts while it is between
    // two sets.
    if (auto* object = Cast<ObjectClass>(event->GetDestination()); object && IsNameInGroup(object->GetName()))
        Tell(EXITED_SET, ET_OBJECT_GROUP_OBJECT_EXITED_SET, object);
    CallNextHandler(event);
}

void ObjectGroup::ObjectDestroyed(RKEvent* event)
{
    auto* object = Cast<ObjectClass>(event->GetDestination());
    if (!object || !IsNameInGroup(object->GetName()))
        return;
    RemoveActiveObject(object);
    Tell(DESTROYED, ET_OBJECT_GROUP_OBJECT_DESTROYED, object);
}

void ObjectGroup::ObjectDeleted(RKEvent* event)
{
    // The name stays in the group, so a later object with the same name joins when it enters a
    // set.
    RemoveActiveObject(Cast<ObjectClass>(event->GetDestination()), true);
    CallNextHandler(event);
}

// -- Saved games ------------------------------------------------------------------------------------------------------

void ObjectGroup::Fields(Record& record)
{
    RKEventHandlerObject::Fields(record);
    record.List(
        names,
        [&record](std::string& name) {
            // TextOrNull works on an optional; a null that is read becomes an empty name.
            std::optional<std::string> text = name;
            record.TextOrNull(text);
            name = text.value_or("");
        },
        4);
    record.List(activeObjects, [&record](auto& object) { record.Ref(object); }, 4);
    // The highest bit, which is no event's, tells that a script object follows.
    constexpr std::uint8_t hasScriptObject = 0x80;
    // Event flags 0x03 with a script object are stored as 0x83; on loading, the bit decides
    // whether to read the object and is then masked off.
    std::uint8_t flags = eventFlags & ~hasScriptObject;
    if (record.IsSaving() && scriptObject)
        flags |= hasScriptObject;
    record.Values(lastChangedFrame, flags);
    eventFlags = flags & ~hasScriptObject;
    if (flags & hasScriptObject)
        PyEmbed_Field(record, scriptObject);
}

// -- Groups with a script value for each name -------------------------------------------------------------------------

void ObjectGroupWithInfo::SetInfoForName(const char* name, ScriptRef info)
{
    // A value for a name outside the group is dropped, so the name has to be added first.
    if (IsNameInGroup(name))
        infos[std::string_view(name)] = std::move(info);
}

ScriptRef ObjectGroupWithInfo::GetInfo(const char* name) const
{
    const ScriptRef* info = name ? infos.Find(std::string_view(name)) : nullptr;
    return info ? *info : ScriptRef();
}

bool ObjectGroupWithInfo::RemoveName(const char* name)
{
    // The base returns false for a null name, which must not reach the string_view below.
    if (!ObjectGroup::RemoveName(name))
        return false;
    infos.Remove(std::string_view(name));
    return true;
}

bool ObjectGroupWithInfo::RemoveAllNames()
{
    infos.Clear();
    return ObjectGroup::RemoveAllNames();
}

void ObjectGroupWithInfo::Fields(Record& record)
{
    // The names come first in the record and the values after them, in both directions.
    ObjectGroup::Fields(record);
    record.Map(infos, [&record](ScriptRef& info) { PyEmbed_Field(record, info); });
}
