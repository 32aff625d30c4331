/*
 * Keeps track of who belongs to a set. Enter and Leave are the two ends of a membership: they
 * maintain the name table, the list for the member's kind, the class lists and the member's own
 * memberOf and membership, which must agree. Objects added while defersAdds is set wait as PENDING
 * until MergePendingObjects files them. AddObjectToSet and RemoveObjectByID wrap this with events,
 * the proximity manager and lights; DeleteObjectByID takes the object out at once and leaves
 * destroying it to an event.
 */
#include "world/sets/SetClass.h"
#include "framework/EventTypes.h"
#include "framework/GameClock.h"
#include "framework/events/RKEventManager.h"
#include "framework/events/TypedEvents.h"
#include "framework/objects/Ownership.h"
#include "world/cameras/CameraObjectClass.h"
#include "world/collision/ProximityManager.h"
#include "world/objects/LightObjectClass.h"
#include "world/objects/ObjectClass.h"
#include "world/scenery/StarSphere.h"

// Membership and names.

// -- Names ------------------------------------------------------------------------------------------------------------

BaseObjectClass* SetClass::FindMember(std::string_view memberName) const
{
    const auto found = names.find(memberName);
    return found == names.end() ? nullptr : found->second;
}

BaseObjectClass* SetClass::FindMember(std::string_view memberName, Membership in) const
{
    // A pending object is in the name table too, but its membership is PENDING, so a search for
    // OBJECT gives null.
    BaseObjectClass* member = FindMember(memberName);
    return member && member->membership == in ? member : nullptr;
}

// An entry goes only with its own member: another one may have taken over the name.
void SetClass::ForgetName(const BaseObjectClass& member)
{
    if (!member.ownName)
        return;
    const auto found = names.find(*member.ownName);
    if (found != names.end() && found->second == &member)
        names.erase(found);
}

// Has to run while ownName still holds the old name, since ForgetName looks the entry up by it. A
// null newName leaves the member without an entry.
void SetClass::RenameObject(BaseObjectClass& member, const char* newName)
{
    ForgetName(member);
    if (newName)
        names.insert_or_assign(newName, &member);
}

// -- All members ------------------------------------------------------------------------------------------------------

// The member gets its name-change event before it can be found by that name.
bool SetClass::Enter(BaseObjectClass& member, const char* memberName, Membership as)
{
    if (IsNameTaken(memberName) || member.IsOwned())
        return false;
    // It leaves its former set before it is renamed, so that the old entry goes under the old
    // name. If the name check below then fails, it stays out of the former set too.
    if (member.membership != NO_MEMBER)
        member.memberOf->Expel(member);
    member.SetName(memberName);
    // The handlers of the name change may have renamed it, or given the name to another object.
    if (IsNameTaken(member.GetName()))
        return false;
    if (member.GetName())
        names.insert_or_assign(member.GetName(), &member);
    member.memberOf = this;
    // Only objects are deferred; cameras and lights are filed at once. A pending one stays out of
    // classObjects, so searches by class pass it over.
    member.membership = as == OBJECT && defersAdds ? PENDING : as;
    lists[member.membership].Add(member);
    if (member.membership != PENDING)
        classObjects.Add(member);
    return true;
}

void SetClass::Leave(BaseObjectClass& member)
{
    ForgetName(member);
    // List and class entries are found through membership, so it is reset only after both
    // removals.
    lists[member.membership].Remove(member);
    if (member.membership != PENDING)
        classObjects.Remove(member);
    member.memberOf = nullptr;
    member.membership = NO_MEMBER;
    if (nebula.Get() == &member)
        nebula = nullptr;
    if (starSphere.Get() == &member)
        starSphere = nullptr;
    member.SetContainingSet(nullptr);
}

// It is being put into another set, or into this one again.
void SetClass::Expel(BaseObjectClass& member)
{
    // Objects need the exit event and their removal from the proximity manager, cameras must hand
    // on the active flag; a light needs neither.
    if (member.membership == OBJECT || member.membership == PENDING)
        RemoveObjectByID(member.GetObjID());
    else if (member.membership == CAMERA)
        TakeOut(static_cast<CameraObjectClass*>(&member));
    else
        Leave(member);
}

// The member was deleted directly; only its base class is still alive.
void SetClass::Strike(BaseObjectClass& dying)
{
    ForgetName(dying);
    lists[dying.membership].Remove(dying);
    classObjects.Strike(dying);
    lightsDirty |= dying.membership == LIGHT;
    // `MakeActive` would ask which camera the view screen shows, and that may be the dying one.
    if (dying.membership == CAMERA && !GetActiveCamera() && GetCameras().First())
        GetCameras().First()->active = true;
}

void SetClass::MergePendingObjects()
{
    // Cleared first, so that objects added from here on are filed directly. Neither name nor event
    // is dealt with here: Enter and AddObjectToSet did that when the object came in.
    defersAdds = false;
    while (BaseObjectClass* object = lists[PENDING].First()) {
        lists[PENDING].Remove(*object);
        object->membership = OBJECT;
        lists[OBJECT].Add(*object);
        classObjects.Add(*object);
    }
}

// The background model is recreated from its file's name.
bool SetClass::IsSavedWithSet(const BaseObjectClass& object)
{
    const auto* seen = object.IsTypeOf(CT_OBJECT) ? static_cast<const ObjectClass*>(&object) : nullptr;
    return (!seen || seen->IsSaved()) && !(object.GetName() && std::string_view(object.GetName()) == BACKGROUND_MODEL);
}

// -- Objects ----------------------------------------------------------------------------------------------------------

bool SetClass::AddObjectToSet(BaseObjectClass* object, const char* objectName)
{
    const ObjectInUse setInUse(this), objectInUse(object);
    if (!object || !Enter(*object, objectName, OBJECT))
        return false;
    auto* const seen = Cast<ObjectClass>(object);
    if (seen && seen->GetSceneFog())
        nebula = seen;
    object->SetContainingSet(this);
    // World position and bounds are brought up to date before the proximity manager gets the
    // object.
    object->GetNode()->UpdateProperties();
    object->GetNode()->Update(gameClock.gameTime);
    if (seen && proximityManager)
        proximityManager->AddObject(*seen);

    RKEvent* entered =
        NewEvent(object->IsTypeOf(CT_TORPEDO) ? ET_TORPEDO_ENTERED_SET : ET_ENTERED_SET, nullptr, object);
    // An object left out of the saved game takes its event with it; otherwise the event would
    // refer to an object that has no record.
    entered->SetNotSaved(!IsSavedWithSet(*object));
    g_kEventManager.AddEvent(entered);
    return true;
}

BaseObjectClass* SetClass::RemoveObjectFromSet(const char* objectName)
{
    // FindMember covers all kinds, but RemoveObjectByID looks only among objects and pending ones,
    // so the name of a camera or light gives null.
    const BaseObjectClass* object = objectName ? FindMember(objectName) : nullptr;
    return object ? RemoveObjectByID(object->GetObjID()) : nullptr;
}

BaseObjectClass* SetClass::RemoveObjectByID(std::int32_t id)
{
    BaseObjectClass* object = GetObjectByID(id);
    if (!object)
        object = lists[PENDING].Find(id);
    if (!object)
        return nullptr;

    g_kEventManager.AddEvent(NewEvent<RKStringEvent>(
        object->IsTypeOf(CT_TORPEDO) ? ET_TORPEDO_EXITED_SET : ET_EXITED_SET, nullptr, object, RKString(GetName())));
    auto* const seen = Cast<ObjectClass>(object);
    if (seen && proximityManager)
        proximityManager->RemoveObject(*seen);
    // Its own lights go; those of the whole set shine on the root above it.
    if (!object->GetNode()->GetLights().empty())
        for (LightObjectClass* light : GetLights())
            if (seen && seen->IsLitBy(light->GetLight()))
                light->RemoveIlluminatedObject(object);
    Leave(*object);
    return object;
}

void SetClass::DeleteObjectFromSet(const char* objectName)
{
    if (const BaseObjectClass* object = objectName ? FindMember(objectName) : nullptr)
        DeleteObjectByID(object->GetObjID());
}

void SetClass::DeleteObjectByID(std::int32_t id)
{
    BaseObjectClass* const object = RemoveObjectByID(id);
    if (!object)
        return;
    object->SetDeleteMe(true);
    g_kEventManager.AddEvent(NewEvent(ET_DELETE_OBJECT_PUBLIC, nullptr, object));
}

BaseObjectClass* SetClass::GetObject(std::string_view objectName) const { return FindMember(objectName, OBJECT); }
BaseObjectClass* SetClass::GetObjectByID(std::int32_t id) const { return lists[OBJECT].Find(id); }

BaseObjectClass* SetClass::GetNextObject(const BaseObjectClass* object) const
{
    // Past the end, At gives null and the walk starts over: of three objects, the one at index 2
    // asks for At(3) and gets the first. GetPreviousObject does the same with At(-1) and the last.
    BaseObjectClass* const next = lists[OBJECT].At(lists[OBJECT].IndexOf(object) + 1);
    return next ? next : lists[OBJECT].First();
}

BaseObjectClass* SetClass::GetPreviousObject(const BaseObjectClass* object) const
{
    BaseObjectClass* const previous = lists[OBJECT].At(lists[OBJECT].IndexOf(object) - 1);
    return previous ? previous : lists[OBJECT].Last();
}

BaseObjectClass* SetClass::GetClassObjectByName(std::int32_t type, std::string_view memberName) const
{
    // Looks up the name first, then the ID within the class, so a member of another type gives
    // null just as an unknown name does.
    const BaseObjectClass* member = FindMember(memberName);
    return member ? GetClassObjectByID(type, member->GetObjID()) : nullptr;
}
