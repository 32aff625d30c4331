/*
 * Watches objects by ID or by class and queues events while they lie inside or outside a sphere.
 * CheckProximity holds the test; the manager calls it for overlapping pairs, and Sweep calls it
 * for objects not looked at since the last sweep, which the marks in `seen` tell. The list of
 * checks and the current round are shared by all instances, so that SweepChecks can spread the
 * work over several calls. A check leaves its manager first and is then deleted by a queued event.
 */
#include "world/collision/ProximityCheck.h"

#include "framework/EventTypes.h"
#include "framework/events/RKEventManager.h"
#include "framework/objects/Record.h"
#include "world/collision/ProximityEvent.h"
#include "world/collision/ProximityManager.h"
#include "world/sets/SetClass.h"

#include <algorithm>

std::vector<ProximityCheck*> ProximityCheck::checks;

ProximityCheck::ProximityCheck(std::int32_t id) : ObjectClass(id)
{
    SetCollisionFlags(CFB_IN_PROXIMITY_MANAGER | CFB_COLLIDES_WITH_GROUP_1 | CFB_COLLIDES_WITH_GROUP_2 |
                      CFB_MEMBER_GROUP_3);
    checks.push_back(this);
}

ProximityCheck::ProximityCheck(std::int32_t eventType_, RKEventHandlerObject* receiver_) : ProximityCheck(0)
{
    eventType = eventType_;
    receiver = receiver_;
}

ProximityCheck::ProximityCheck(RKEvent* event_) : ProximityCheck(0) { event = event_; }

ProximityCheck::~ProximityCheck() { std::erase(checks, this); }

// -- Who is watched ---------------------------------------------------------------------------------------------------

void ProximityCheck::AddObjectToCheckListByID(std::int32_t id, TriggerType type)
{
    watched[id] = type;
    // Sweep finds objects through `seen`, so an object watched by ID needs its mark at once. One
    // watched by class gets its mark when CheckProximity first meets it.
    seen[id] = false;
}

void ProximityCheck::RemoveObjectFromCheckListByID(std::int32_t id)
{
    watched.Remove(id);
    seen.Remove(id);
}

void ProximityCheck::ClearCheckList()
{
    // The marks in `seen` may stay: CheckProximity ignores objects no longer watched, and Sweep
    // drops the marks of those that no longer exist.
    watched.Clear();
    classTypes.clear();
}

ProximityCheck::TriggerType ProximityCheck::GetTriggerType(const ObjectClass& object) const
{
    // The entry by ID wins: an object listed as TT_OUTSIDE is not reported inside, even if its
    // class is watched.
    if (const TriggerType* type = watched.Find(object.GetObjID()))
        return *type;
    const auto isOne = [&object](std::int32_t classType) { return object.IsTypeOf(classType); };
    return std::any_of(classTypes.begin(), classTypes.end(), isOne) ? TT_INSIDE : TT_INVALID;
}

void ProximityCheck::SetTriggerType(const ObjectClass& object, TriggerType type)
{
    if (TriggerType* old = watched.Find(object.GetObjID()))
        *old = type;
}

// -- Looking ----------------------------------------------------------------------------------------------------------

void ProximityCheck::CheckProximity(ObjectClass& object)
{
    const TriggerType type = GetTriggerType(object);
    if (type == TT_INVALID)
        return;
    seen[object.GetObjID()] = true;
    // Measured from the sphere's surface: centres 12 apart, a radius of 5 and an object radius of
    // 3 give 4, which is outside. At exactly 0 neither type triggers.
    float distance = (object.GetWorldLocation() - GetWorldLocation()).Length() - radius;
    if (!ignoreObjectSize)
        distance -= object.GetRadius();
    if ((type == TT_INSIDE && distance < 0) || (type == TT_OUTSIDE && distance > 0))
        Trigger(object);
}

void ProximityCheck::Trigger(ObjectClass& object)
{
    if (eventType != 0 && !receiver.IsGone()) {
        auto* found = NewEvent<ProximityEvent>(eventType, nullptr, receiver ? receiver.Get() : &object);
        found->SetProximityCheck(this);
        found->SetObject(&object);
        g_kEventManager.AddEvent(found);
    }
    // A duplicate goes out each time, so the check keeps its own event for the next trigger.
    if (event)
        g_kEventManager.AddEvent(event->Duplicate());
}

std::int32_t ProximityCheck::SweepChecks(std::int32_t maximum)
{
    // With 20 checks, 15 of them current, and a maximum of 12, the first pass sweeps the other 5,
    // the second finds all 20 current and starts a round, and the third sweeps 7.
    for (std::int32_t swept = 0;;) {
        std::size_t current = 0;
        for (ProximityCheck* check : checks) {
            if (swept >= maximum)
                return currentRound;
            if (check->round == currentRound)
                ++current;
            else
                check->Sweep(), ++swept;
        }
        // A count of 0 means that this pass swept every check, or that there are none. Without
        // this exit an empty list would start new rounds forever.
        if (current == 0 || swept >= maximum)
            return currentRound;
        if (current == checks.size())
            ++currentRound;
    }
}

void ProximityCheck::Sweep()
{
    // Set before the early return, because a check without a set must count as swept too;
    // otherwise the round could not be completed.
    round = currentRound;
    const SetClass* const set = manager ? manager->GetSet() : nullptr;
    if (!set)
        return;
    std::vector<std::int32_t> dead; // of classes that are watched: their marks would pile up
    for (auto& [id, wasSeen] : seen) {
        if (!watched.Find(id) && !RKObject::GetObjectByID(id))
            dead.push_back(id);
        else if (auto* object = wasSeen ? nullptr : set->GetClassObjectByID<ObjectClass>(id))
            CheckProximity(*object);
        wasSeen = false;
    }
    // Removal waits until the loop is over, as it would disturb the walk through the map.
    for (const std::int32_t id : dead)
        seen.Remove(id);
}

void ProximityCheck::RemoveAndDelete()
{
    if (manager) // which comes back here once it has let go
        return manager->RemoveObject(*this);
    g_kEventManager.AddEvent(NewEvent(ET_DELETE_OBJECT_PUBLIC, nullptr, this));
}

void ProximityCheck::Discard(ObjRef<ProximityCheck>& check)
{
    ProximityCheck* const old = std::exchange(check, {});
    if (!old)
        return;
    if (NiNode* const carrier = old->GetNode()->GetParent())
        carrier->DetachChild(old->GetNode());
    old->RemoveAndDelete();
}

// -- Saved games ------------------------------------------------------------------------------------------------------

void ProximityCheck::Fields(Record& record)
{
    ObjectClass::Fields(record);
    record.Values(eventType);
    record.Ref(receiver);
    event.Fields(record);
    std::int32_t roundsBehind = currentRound - round; // the count of rounds is this process's own
    record.Values(radius, ignoreObjectSize, roundsBehind);
    // Only whether it lagged matters: 0 stays current, while a lag of 7 becomes one round, enough
    // for the next pass to pick it up.
    if (record.IsLoading())
        round = currentRound - (roundsBehind != 0);

    // A true flag precedes each entry and a false one closes each list. The loops below must read
    // the same order: ID and type, then type and class.
    if (record.IsSaving()) {
        for (auto& [id, type] : watched) {
            std::int32_t number = id;
            record.Flag(true);
            record.Values(number, type);
        }
        record.Flag(false);
        for (std::int32_t classType : classTypes) {
            TriggerType type = TT_INSIDE;
            record.Flag(true);
            record.Values(type, classType);
        }
        record.Flag(false);
    }
    if (!record.IsLoading())
        return;
    manager = nullptr;
    ClearCheckList();
    seen.Clear();
    while (record.Flag(false) && record.IsOk()) {
        std::int32_t id = 0;
        TriggerType type = TT_INVALID;
        record.Values(id, type);
        AddObjectToCheckListByID(id, type);
    }
    while (record.Flag(false) && record.IsOk()) {
        std::int32_t classType = 0;
        TriggerType type = TT_INVALID;
        record.Values(type, classType);
        // Classes are watched for the inside only, which is all that GetTriggerType can answer for
        // them, so another type marks the record as bad.
        if (type != TT_INSIDE)
            record.Fail();
        AddObjectTypeToCheckList(classType);
    }
}
