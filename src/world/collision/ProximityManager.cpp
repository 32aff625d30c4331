/*
 * Finds the objects whose boxes overlap, by sweep and prune, and runs the matching test for each
 * pair. An object occupies a slot, and each axis has a sorted list of interval endpoints. A table
 * counts the axes on which two slots overlap; a count of 3 makes a pair if the collision flags
 * allow it. Update refreshes the boxes, sorts the lists and then walks a copy of the pairs,
 * because a test may change the manager. The queries by sphere and by line read the same slots.
 */
#include "world/collision/ProximityManager.h"

#include "engine/objects/LivingAddresses.h"
#include "framework/LocalMachine.h"
#include "framework/objects/Ownership.h"
#include "framework/streams/RKFileStream.h"
#include "network/PeerMessage.h"
#include "world/collision/ProximityCheck.h"
#include "world/objects/DamageableObject.h"

#include <algorithm>

std::vector<ProximityManager*> ProximityManager::managers;

ProximityManager::ProximityManager(SetClass* owner) : set(owner)
{
    managers.push_back(this);
    LivingAddresses::Add(this, [](const void*) -> const NiRTTI* { return &ms_RTTI; });
}

ProximityManager::~ProximityManager()
{
    // Leave may also take out checks carried by the object, so each slot is looked at again when
    // its turn comes.
    for (std::size_t i = 0; i < slots.size(); ++i)
        if (slots[i].object)
            Leave(static_cast<int>(i), false);
    std::erase(managers, this);
    LivingAddresses::Remove(this);
}

// -- Objects ----------------------------------------------------------------------------------------------------------

int ProximityManager::FindSlot(const ObjectClass& object) const
{
    const auto found =
        std::find_if(slots.begin(), slots.end(), [&](const Slot& slot) { return slot.object == &object; });
    return found == slots.end() ? -1 : static_cast<int>(found - slots.begin());
}

int ProximityManager::TakeFreeSlot()
{
    // Endpoints and pairs refer to slots by index, so slots are emptied and reused rather than
    // erased.
    const auto free = std::find_if(slots.begin(), slots.end(), [](const Slot& slot) { return !slot.object; });
    if (free != slots.end())
        return static_cast<int>(free - slots.begin());
    slots.emplace_back();
    // The table has one entry per pair of slots: going from 3 slots to 4 enlarges it from 3
    // entries to 6.
    overlaps.resize(slots.size() * (slots.size() - 1) / 2);
    return static_cast<int>(slots.size()) - 1;
}

// On how many axes two slots overlap. A triangular table, so growing it moves nothing.
std::uint8_t& ProximityManager::OverlapOf(int a, int b)
{
    const auto low = static_cast<std::size_t>(std::min(a, b)), high = static_cast<std::size_t>(std::max(a, b));
    // The two slots must differ. Slots 0 and 1 use entry 0, 0 and 2 use entry 1, 1 and 2 use entry
    // 2, and 0 and 3 use entry 3, so the entries of a new slot go at the end.
    return overlaps[low + high * (high - 1) / 2];
}

void ProximityManager::AddObject(ObjectClass& object)
{
    if (!(object.GetCollisionFlags() & ObjectClass::CFB_IN_PROXIMITY_MANAGER) || FindSlot(object) >= 0)
        return;
    const int index = TakeFreeSlot();
    Slot& own = slots[static_cast<std::size_t>(index)];
    own = {&object, object.IsTypeOf(CT_PROXIMITY_CHECK), {}, {}, {}, false};
    Refresh(own);
    object.isInProximityManager = true;
    if (own.isCheck)
        static_cast<ProximityCheck&>(object).EnterManager(this);

    // Before an interval that begins at the same coordinate, and after one that ends there: consistent with the box
    // test below.
    const auto isBefore = [](const Endpoint& a, const Endpoint& b) { return a.coordinate < b.coordinate; };
    // The lowest bit tells an end from a beginning: slot 3 has the codes 6 and 7.
    const auto code = static_cast<std::uint32_t>(index) * 2;
    for (int axis = 0; axis < 3; ++axis) {
        std::vector<Endpoint>& list = axes[axis];
        const Endpoint begin{own.low[axis], code}, end{own.high[axis], code + 1};
        list.insert(std::lower_bound(list.begin(), list.end(), begin, isBefore), begin);
        list.insert(std::upper_bound(list.begin(), list.end(), end, isBefore), end);
    }
    for (int other = 0; other < static_cast<int>(slots.size()); ++other) {
        const Slot& slot = slots[static_cast<std::size_t>(other)];
        if (!slot.object || other == index)
            continue;
        int shared = 0;
        // Inserting endpoints does not go through Cross, so the overlaps are counted from the
        // boxes here. Touching counts: 0 to 2 and 2 to 5 overlap.
        for (int axis = 0; axis < 3; ++axis)
            shared += own.low[axis] <= slot.high[axis] && slot.low[axis] <= own.high[axis];
        OverlapOf(index, other) = static_cast<std::uint8_t>(shared);
        if (shared == 3)
            AddPair(index, other);
    }
}

void ProximityManager::RemoveObject(ObjectClass& object)
{
    if (const int slot = FindSlot(object); slot >= 0)
        Leave(slot, false);
}

void ProximityManager::Forget(ObjectClass& dying)
{
    // The object is already being destroyed, so Leave is told not to queue a deletion for it.
    for (std::size_t i = 0; i < managers.size(); ++i)
        if (const int slot = managers[i]->FindSlot(dying); slot >= 0)
            managers[i]->Leave(slot, true);
}

void ProximityManager::Leave(int index, bool isDying)
{
    // A copy, because the slot is emptied below while its object is still needed.
    const Slot left = slots[static_cast<std::size_t>(index)];
    for (std::vector<Endpoint>& list : axes)
        std::erase_if(list, [index](const Endpoint& end) { return end.GetSlot() == index; });
    std::erase_if(pairs, [index](const Pair& pair) { return pair.first == index || pair.second == index; });
    // Cleared so that the next object in this slot does not inherit old counts.
    for (int other = 0; other < static_cast<int>(slots.size()); ++other)
        if (other != index)
            OverlapOf(index, other) = 0;
    slots[static_cast<std::size_t>(index)].object = nullptr;

    // Checks that hang under the object leave with it and are deleted. Its own slot is empty by
    // now, so the recursion cannot come back to it.
    for (std::size_t i = 0; i < slots.size(); ++i)
        if (slots[i].object && slots[i].isCheck && left.object->IsChildObject(slots[i].object))
            Leave(static_cast<int>(i), false);
    if (left.isCheck && !isDying) {
        auto& check = static_cast<ProximityCheck&>(*left.object);
        // This must come first: with a manager still set, RemoveAndDelete would call RemoveObject,
        // which finds no slot any more, and the deletion would not be queued.
        check.EnterManager(nullptr);
        check.RemoveAndDelete();
    }
}

// -- Pairs ------------------------------------------------------------------------------------------------------------

static bool FlagsAllowCollision(const ObjectClass& a, const ObjectClass& b)
{
    // Shifted down by one, the flag for colliding with a group falls on the flag for being a
    // member of it. It is enough if one of the two objects wants the collision.
    const auto collides = [](int flags, int others) { return (flags >> 1) & others & ObjectClass::CFB_MEMBER_MASK; };
    return collides(a.GetCollisionFlags(), b.GetCollisionFlags()) ||
           collides(b.GetCollisionFlags(), a.GetCollisionFlags());
}

void ProximityManager::AddPair(int a, int b)
{
    ObjectClass *first = slots[static_cast<std::size_t>(a)].object, *second = slots[static_cast<std::size_t>(b)].object;
    if (!FlagsAllowCollision(*first, *second))
        return;
    // The lower ID comes first, so the order in Dispatch does not depend on which slots were free.
    // The slot numbers are swapped along to keep matching their objects.
    if (first->GetObjID() > second->GetObjID())
        std::swap(first, second), std::swap(a, b);
    pairs.push_back({a, b, first, second});
}

// -- Following the objects --------------------------------------------------------------------------------------------

void ProximityManager::Refresh(Slot& slot)
{
    const BoundingBox box = slot.object->GetSweptBoundingBox();
    for (int axis = 0; axis < 3; ++axis) {
        // This also keeps low from exceeding high. Sort relies on that: a slot's own two endpoints
        // must not cross, since the table has no entry for a slot with itself.
        if (!(box.minimum[axis] <= box.maximum[axis])) // no number: it stays where it was
            continue;
        slot.low[axis] = box.minimum[axis];
        slot.high[axis] = box.maximum[axis];
    }
}

// All pairs that have parted leave together: hundreds of objects may have been made at one point and then moved apart.
void ProximityManager::SortAll()
{
    for (int axis = 0; axis < 3; ++axis)
        Sort(axis);
    // A box that leaps over another in one update starts an overlap and ends it again. If the
    // other two axes overlap, the count goes 2, 3, 2, and the pair entered on the way is removed
    // here.
    std::erase_if(pairs, [this](const Pair& pair) { return OverlapOf(pair.first, pair.second) != 3; });
}

// Insertion sort, because nearly nothing moves from one update to the next. Equal coordinates keep their order.
void ProximityManager::Sort(int axis)
{
    std::vector<Endpoint>& list = axes[axis];
    for (Endpoint& end : list) {
        const Slot& slot = slots[static_cast<std::size_t>(end.GetSlot())];
        // Endpoints take their new coordinates but keep their old places, so each swap below
        // stands for a real change of order since the last sort.
        end.coordinate = end.IsEnd() ? slot.high[axis] : slot.low[axis];
    }
    for (std::size_t i = 1; i < list.size(); ++i) {
        const Endpoint moving = list[i];
        std::size_t to = i;
        // With coordinates 1, 4 and 3, the 3 passes the 4 and stops at the 1. Only unlike
        // endpoints go to Cross, because two beginnings or two ends that swap change no overlap.
        for (; to > 0 && list[to - 1].coordinate > moving.coordinate; --to) {
            list[to] = list[to - 1];
            if (moving.IsEnd() != list[to].IsEnd())
                Cross(moving, list[to]);
        }
        list[to] = moving;
    }
}

// Two endpoints have swapped: a minimum that passes the other's maximum starts an overlap on this axis, the reverse
// ends it.
void ProximityManager::Cross(Endpoint lower, Endpoint upper)
{
    const int a = lower.GetSlot(), b = upper.GetSlot();
    std::uint8_t& shared = OverlapOf(a, b);
    // An end at 3 that moves below a beginning at 4 parts the boxes; a beginning at 3 that moves
    // below an end at 4 joins them. A parted pair stays in the list until SortAll removes it.
    if (lower.IsEnd())
        --shared;
    else if (++shared == 3)
        AddPair(a, b);
}

void ProximityManager::UpdateObject(ObjectClass& object)
{
    const int index = FindSlot(object);
    if (index < 0)
        return;
    Refresh(slots[static_cast<std::size_t>(index)]);
    // This brings the pairs up to date but tests nothing; that waits for the next Update.
    SortAll();
}

void ProximityManager::Update()
{
    for (Slot& slot : slots) {
        if (!slot.object)
            continue;
        if (slot.isCheck && !slot.object->GetContainingSet())
            slot.object->UpdateNodeOnly(); // it follows what it hangs under
        Refresh(slot);
    }
    SortAll();

    // A test may remove objects from the manager, or delete them.
    std::vector<Pair> walk = std::move(dispatched);
    // The buffer is borrowed from the member and handed back at the end, which saves an allocation
    // per update. An Update called from within a test gets a vector of its own.
    walk.assign(pairs.begin(), pairs.end());
    const auto isThere = [this](int slot, const ObjectClass* object) {
        // Only addresses are compared, so an object that an earlier test deleted is not read.
        return slots[static_cast<std::size_t>(slot)].object == object;
    };
    const LivingRef<ProximityManager> self = this; // a script may switch the set's manager off
    for (const Pair& pair : walk) {
        if (isThere(pair.first, pair.firstObject) && isThere(pair.second, pair.secondObject))
            Dispatch(*pair.firstObject, *pair.secondObject);
        // This has to be asked after each test, before `slots` or `dispatched` is touched again.
        if (!self)
            return;
    }
    dispatched = std::move(walk);
}

void ProximityManager::Dispatch(ObjectClass& first, ObjectClass& second)
{
    const ObjectInUse firstInUse(&first), secondInUse(&second);
    // The first branch that fits decides. A torpedo in reach of a check is therefore only looked
    // at by the check and does not collide with it.
    if (auto* check = Cast<ProximityCheck>(&first))
        check->CheckProximity(second);
    else if (auto* otherCheck = Cast<ProximityCheck>(&second))
        otherCheck->CheckProximity(first);
    else if (first.IsTypeOf(CT_TORPEDO))
        first.DetectCollision(second);
    else if (second.IsTypeOf(CT_TORPEDO))
        second.DetectCollision(first);
    else if (auto* a = Cast<DamageableObject>(&first), *b = Cast<DamageableObject>(&second); a && b)
        TestDamageablePair(*a, *b);
}

// -- Queries ----------------------------------------------------------------------------------------------------------

void ProximityManager::GetNearObjects(const NiPoint3& center, float radius, std::vector<ObjectClass*>& found,
                                      bool withAtmosphere) const
{
    found.clear();
    for (const Slot& slot : slots) {
        if (!slot.object || slot.isCheck)
            continue;
        const float reach = radius + (withAtmosphere ? slot.object->GetAtmosphereRadius() : 0);
        bool isBoxNear = true;
        // The distance from the centre to the box on this axis, 0 within it: an interval from 4 to
        // 6 and a centre at 1 give 3. This cheap filter spares most objects the square root below.
        for (int axis = 0; axis < 3; ++axis)
            isBoxNear &= std::max({slot.low[axis] - center[axis], center[axis] - slot.high[axis], 0.0f}) < reach;
        if (isBoxNear && reach >= (center - slot.object->GetWorldLocation()).Length() - slot.object->GetRadius())
            found.push_back(slot.object);
    }
    // Sorted by ID because the order of the slots depends on which were free when the objects
    // came.
    std::sort(found.begin(), found.end(),
              [](const ObjectClass* a, const ObjectClass* b) { return a->GetObjID() < b->GetObjID(); });
}

void ProximityManager::SetAtRest(bool on)
{
    areAtRest = on;
    // Bounds kept from before are dropped on either switch. While it is on, line queries reuse
    // each bound, so a moved object would still be found at its old place.
    for (const Slot& slot : slots)
        slot.hasBound = false;
}

void ProximityManager::GetLineIntersectObjects(const NiPoint3& start, const NiPoint3& end, float radius,
                                               std::vector<ObjectClass*>& found, bool withAtmosphere) const
{
    found.clear();
    NiPoint3 direction = end - start;
    const float length = direction.Unitize();
    for (const Slot& slot : slots) {
        if (!slot.object || slot.isCheck)
            continue;
        // The old mark decides and `areAtRest` becomes the new one: at rest the first query works
        // out the bound and later ones reuse it, otherwise every query works it out again.
        if (!std::exchange(slot.hasBound, areAtRest))
            slot.bound = slot.object->GetWorldBound();
        const NiBound& bound = slot.bound;
        const float reach = radius + bound.radius + (withAtmosphere ? slot.object->GetAtmosphereRadius() : 0);
        // The nearest point of the segment: from x = 0 to x = 10, a centre at (12, 1, 0) is
        // clamped from 12 to 10. The squared distance is then 4 + 1 = 5, so a reach of 2 misses
        // and one of 3 hits.
        const float along = std::clamp((bound.center - start).Dot(direction), 0.0f, length);
        if (reach * reach >= (bound.center - (start + direction * along)).SqrLength())
            found.push_back(slot.object);
    }
}

// -- Collisions of the player's ship ----------------------------------------------------------------------------------

void ProximityManager::SetMultiplayerPlayerCollisionsEnabled(bool on)
{
    // Only the host of a multiplayer game decides this and tells the others; for anyone else the
    // call changes nothing.
    if (!localMachine.IsMultiplayer() || !localMachine.IsHost())
        return;
    multiplayerPlayerCollisions = on;
    PeerMessage::Send(
        PeerMessage::Make(COLLISION_ENABLED_MESSAGE, [on](RKFileStream& stream) { stream.WriteBool(on); }));
}

bool ProximityManager::ArePlayerCollisionsOn()
{
    // The two settings are separate, so changing the multiplayer one leaves the single-player one
    // as it was.
    return localMachine.IsMultiplayer() ? multiplayerPlayerCollisions : playerCollisions;
}

// -- Saved games ------------------------------------------------------------------------------------------------------

bool ProximityManager::SaveProximityChecks(RKFileStream& stream)
{
    for (const Slot& slot : slots) {
        if (!slot.object || !slot.isCheck || slot.object->GetContainingSet())
            continue;
        // A true precedes each check and a false ends the list, which is what the loading loop
        // waits for. Checks that are in a set are left out.
        stream.WriteBool(true);
        if (!slot.object->Serialize(stream))
            return false;
    }
    stream.WriteBool(false);
    return true;
}

bool ProximityManager::LoadProximityChecks(RKFileStream& stream)
{
    while (stream.ReadBool()) {
        auto* check = RKObject::LoadObject<ProximityCheck>(stream);
        if (!check)
            return false;
        // Loading has cleared the check's manager; this gives it a slot and enters this manager.
        AddObject(*check);
    }
    return stream.GetError() == 0;
}
