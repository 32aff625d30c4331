/*
 * Gives each object an ID and a slot, and finds objects through both. The constructor enters the
 * object in the ID table and takes a slot; the destructor undoes this and raises the slot's
 * generation, which turns references to the object null. SetObjID changes the ID but not the slot,
 * so references follow. RequestDestroy is the way to delete an object that may be owned or in use.
 * The registry and the slot table are shared by all objects.
 */
#include "framework/objects/RKObject.h"

#include "engine/objects/FlatTable.h"
#include "engine/objects/LivingAddresses.h"
#include "framework/objects/ObjRef.h"
#include "framework/objects/RKPoolManager.h"

#include <algorithm>
#include <cstdlib>

_object* (*RKObject::makePythonObject)(RKObject&) = nullptr;

ObjectSlot* ObjRefBase::slots = nullptr;
std::uint32_t ObjRefBase::slotCount = 0;

namespace {

// Everything that outlives single objects. Never destroyed: static objects of other files may be RKObjects.
struct ObjectRegistry {
    FlatTable<RKObject*> byID;
    std::vector<std::uint32_t> freeSlots;
    std::int32_t nextID = RKObject::FIRST_FREE_ID;
    // While this is set, an object created with a given ID at or above `nextID` moves `nextID`
    // past it.
    bool incrementID = true;
};

} // namespace

static ObjectRegistry& Objects()
{
    static ObjectRegistry* const registry = new ObjectRegistry;
    return *registry;
}

// The step through 32 unsigned bits keeps a negative ID from being sign-extended: -1 becomes
// 0xFFFFFFFF, which casts back to -1.
static std::uintptr_t KeyOf(std::int32_t id) { return static_cast<std::uint32_t>(id); }

static const NiRTTI* ClassOfRKObject(const void* address) { return &static_cast<const RKObject*>(address)->GetClass(); }

std::int32_t RKObject::TakeFreeID()
{
    ObjectRegistry& objects = Objects();
    std::int32_t free;
    do {
        // IDs from FIRST_PLAYER_ID up are not handed out here. After the return to FIRST_FREE_ID
        // many IDs may be in use, so the loop goes on to the first free one.
        if (objects.nextID >= FIRST_PLAYER_ID)
            objects.nextID = FIRST_FREE_ID;
        free = objects.nextID++;
    } while (objects.byID.Find(KeyOf(free)));
    constexpr std::int32_t soon = 4; // prefetch distance: consecutive IDs are scattered over a large table
    objects.byID.Prefetch(KeyOf(free + soon));
    return free;
}

// An ID from 1 to FIRST_FREE_ID - 1 makes the object owned from the start, so RequestDestroy
// leaves it alone. ID 0 asks for a free one.
RKObject::RKObject(std::int32_t id) : objID(id), isOwned(id > 0 && id < FIRST_FREE_ID)
{
    ObjectRegistry& objects = Objects();
    if (objID == 0)
        objID = TakeFreeID();
    else if (objects.incrementID && objID >= objects.nextID && objID < FIRST_PLAYER_ID)
        objects.nextID = objID + 1;
    firstID = objID;
    // If another object has this ID, lookups by ID now find the new one, while references still
    // find the old one by its slot.
    objects.byID.Set(KeyOf(objID), this);

    if (objects.freeSlots.empty()) {
        const std::uint32_t old = ObjRefBase::slotCount, grown = old ? old * 2 : 1024;
        // The table may move as it grows, from 1024 slots to 2048 and so on. References survive
        // that because they hold an index, not an address.
        void* memory = std::realloc(static_cast<void*>(ObjRefBase::slots), grown * sizeof(ObjectSlot));
        if (!memory)
            throw std::bad_alloc();
        ObjRefBase::slots = static_cast<ObjectSlot*>(memory);
        ObjRefBase::slotCount = grown;
        // Counts down, so that the lowest new slot ends on top of the free list: the first object
        // gets slot 0.
        for (std::uint32_t i = grown; i-- > old;) {
            ObjRefBase::slots[i] = {};
            objects.freeSlots.push_back(i);
        }
    }
    slotIndex = objects.freeSlots.back();
    objects.freeSlots.pop_back();
    ObjRefBase::slots[slotIndex].object = this;

    LivingAddresses::Add(this, ClassOfRKObject);
}

RKObject::~RKObject()
{
    LivingAddresses::Remove(this);
    ObjectRegistry& objects = Objects();
    ObjRefBase::slots[slotIndex].object = nullptr;
    // A reference made with generation 2 no longer matches generation 3, even when the slot holds
    // another object.
    ++ObjRefBase::slots[slotIndex].generation;
    objects.freeSlots.push_back(slotIndex);
    objects.byID.Remove(KeyOf(objID), this); // unless another object has taken over the ID
}

void RKObject::RequestDestroy()
{
    // A request for an owned object is dropped, not remembered. One for an object in use is
    // remembered, and the last ObjectInUse repeats it.
    isDestroyPending = !isOwned && useCount > 0;
    if (isOwned || isDestroyPending)
        return;
    // Destroy may free this object, so only a weak reference outside it can tell whether its
    // members may still be touched.
    const ObjRef<RKObject> self = this;
    isOwned = true; // scripts that run during the destructor must not delete it again
    Destroy();
    if (self)
        isOwned = false;
}

void ObjRefBase::Refer(const RKObject* object)
{
    // This test comes first because the sentinel is not null and would be dereferenced below.
    if (IsNoObject(object)) {
        SetGone();
        return;
    }
    slot = object ? object->slotIndex : NONE;
    generation = object ? slots[slot].generation : 0;
}

std::int32_t ObjRefBase::GetID() const
{
    const RKObject* object = Find();
    return object ? object->GetObjID() : 0;
}

// Under the address sanitizer every object comes from the heap, because pools would hide use-after-free.
#ifdef __SANITIZE_ADDRESS__
void* RKObject::operator new(std::size_t size) { return ::operator new(size); }
void RKObject::operator delete(void* block, std::size_t size) { ::operator delete(block, size); }
#else
void* RKObject::operator new(std::size_t size) { return RKPoolManager::Get().Alloc(size); }
void RKObject::operator delete(void* block, std::size_t size) { RKPoolManager::Get().Free(block, size); }
#endif

// For the class name Torpedo this gives _p_Torpedo, and the next function gives TorpedoPtr.
std::string RKObject::GetPointerTypeName() const { return std::string("_p_") + GetClassName(); }
std::string RKObject::GetScriptClassName() const { return std::string(GetClassName()) + "Ptr"; }

// `nextID` stays as it is; TakeFreeID skips the new ID if it comes to it.
void RKObject::SetObjID(std::int32_t newID)
{
    ObjectRegistry& objects = Objects();
    objects.byID.Remove(KeyOf(objID), this); // unless another object has taken over the ID
    objID = newID;
    objects.byID.Set(KeyOf(objID), this);
}

RKObject* RKObject::GetObjectByID(std::int32_t id)
{
    RKObject* const* found = Objects().byID.Find(KeyOf(id));
    return found ? *found : nullptr;
}

std::size_t RKObject::GetObjectCount() { return Objects().byID.GetCount(); }

void RKObject::SetIncrementID(bool on) { Objects().incrementID = on; }
bool RKObject::IsIncrementID() { return Objects().incrementID; }

static std::int32_t FindHighestLivingID()
{
    // With no ordinary object alive, the next ID thus becomes FIRST_FREE_ID. Player IDs are left
    // out, or they would push the count into their own range.
    std::int32_t highest = RKObject::FIRST_FREE_ID - 1;
    for (const auto& entry : Objects().byID.GetEntries())
        if (const auto used = static_cast<std::int32_t>(entry.key); used < RKObject::FIRST_PLAYER_ID)
            highest = std::max(highest, used);
    return highest;
}

// Makes the IDs of dead objects above the highest living one available again.
void RKObject::ResetNextID() { Objects().nextID = FindHighestLivingID() + 1; }

// Also covers IDs that were handed out to objects which have died since.
std::int32_t RKObject::GetHighestID() { return std::max(FindHighestLivingID(), Objects().nextID - 1); }

// In the order of their IDs, so that lists which are sorted by ID stay sorted.
void RKObject::VacateIDsUpTo(std::int32_t highestID)
{
    // Starts above both the IDs used so far and the given one: with 120 and 200, the first object
    // moved gets 201.
    Objects().nextID = std::max(GetHighestID(), highestID) + 1;
    // The loop runs over a separate list, so SetObjID may change the ID table meanwhile.
    for (RKObject* object : GetAllObjectsOfClass(ms_RTTI))
        if (object->objID >= FIRST_FREE_ID)
            object->SetObjID(TakeFreeID());
}

void RKObject::DestroyObjectsUpTo(std::int32_t highestID)
{
    const std::vector<RKObject*> all = GetAllObjectsOfClass(ms_RTTI);
    // Destroying one object can take others with it. Weak references read as null for those, where
    // plain pointers would dangle. Owned objects refuse the request and stay.
    for (RKObject* object : std::vector<ObjRef<RKObject>>(all.begin(), all.end()))
        if (object && object->objID >= FIRST_FREE_ID && object->objID <= highestID)
            object->RequestDestroy();
}

std::vector<RKObject*> RKObject::GetAllObjectsOfClass(const ClassRecord& wanted)
{
    constexpr std::size_t soon = 16; // prefetch distance: the objects are scattered over the heap
    const auto& entries = Objects().byID.GetEntries();
    std::vector<RKObject*> found;
    for (std::size_t i = 0; i < entries.size(); ++i) {
        __builtin_prefetch(entries[std::min(i + soon, entries.size() - 1)].value);
        // Key 0 is skipped before the value is dereferenced; the constructor gives no object that
        // ID.
        if (entries[i].key && entries[i].value->GetClass().IsKindOf(wanted))
            found.push_back(entries[i].value);
    }
    // The table is not kept in ID order, and VacateIDsUpTo needs that order to hand out rising
    // IDs.
    std::sort(found.begin(), found.end(), [](const RKObject* a, const RKObject* b) { return a->objID < b->objID; });
    return found;
}

_object* RKObject::GetPythonObject() { return makePythonObject ? makePythonObject(*this) : nullptr; }

void RKObject::Print(int, int) const {}

std::string RKObject::GetIndentString(int level)
{
    // Four spaces a level and one more: level 2 gives 9. The clamp turns a negative level into 0
    // and stops at 257 spaces.
    return std::string(static_cast<std::size_t>(4 * std::clamp(level, 0, 64) + 1), ' ');
}
