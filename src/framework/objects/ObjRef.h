#pragma once

#include <compare>
#include <cstdint>

class RKObject;

// The pointer with all bits set is a sentinel for no object, or for a dead one. It is only compared, never
// dereferenced; references may be set to it.
inline bool IsNoObject(const void* pointer) { return reinterpret_cast<std::uintptr_t>(pointer) == ~std::uintptr_t{0}; }

// A slot in the table of live objects. Each object keeps one slot for its whole life, whatever happens to its ID. Each
// slot has a generation counter, so a stale handle reads as null.
struct ObjectSlot {
    RKObject* object = nullptr;
    std::uint32_t generation = 0;
};

// The untyped part of ObjRef: a slot and generation, or an ID from a file until the fix-up resolves it.
class ObjRefBase {
public:
    bool IsNone() const { return slot == NONE; }
    // It referred to an object, which has died.
    bool IsGone() const { return slot != NONE && slot != STORED && !Find(); }
    auto operator<=>(const ObjRefBase&) const = default; // an arbitrary order, for use as a key

    // The ID read from a stream; the reference is empty until `Resolve`.
    void SetStoredID(std::int32_t id)
    {
        slot = id ? STORED : NONE;
        generation = static_cast<std::uint32_t>(id);
    }
    bool IsStored() const { return slot == STORED; }
    std::int32_t GetStoredID() const { return IsStored() ? static_cast<std::int32_t>(generation) : 0; }

    // As if it had referred to an object that died.
    void SetGone()
    {
        slot = GONE;
        generation = 0;
    }

    // The ID of the living object, 0 when there is none.
    std::int32_t GetID() const;

protected:
    void Refer(const RKObject* object);

    RKObject* Find() const
    {
        return slot < slotCount && slots[slot].generation == generation ? slots[slot].object : nullptr;
    }

private:
    friend class RKObject;
    static constexpr std::uint32_t NONE = 0xFFFFFFFF, STORED = 0xFFFFFFFE, GONE = 0xFFFFFFFD;

    // Never freed, because static objects hold references too.
    static ObjectSlot* slots;
    static std::uint32_t slotCount;

    std::uint32_t slot = NONE;
    std::uint32_t generation = 0; // with STORED, the ID
};

// A weak reference to an object that somebody else owns. It reads as null once the object has died, never finds another
// object that took over its ID, and follows the object when its ID changes. Read it again after every call that can run
// scripts or handlers.
template <class T> class ObjRef : public ObjRefBase {
public:
    ObjRef() = default;
    ObjRef(const T* object) { Refer(object); }
    ObjRef& operator=(const T* object)
    {
        Refer(object);
        return *this;
    }

    T* Get() const { return static_cast<T*>(Find()); }
    operator T*() const { return Get(); }
    T* operator->() const { return Get(); }

    // After a load: turns the stored ID into its object. False when no object of the right class has it; the reference
    // is then empty.
    bool Resolve();
};

#include "framework/objects/RKObject.h"

template <class T> bool ObjRef<T>::Resolve()
{
    if (!IsStored())
        return true;
    T* object = RKObject::GetObjectByID<T>(GetStoredID());
    Refer(object);
    return object != nullptr;
}
