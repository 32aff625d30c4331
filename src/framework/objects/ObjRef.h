#pragma once

#include <compare>
#include <cstdint>

class RKObject;

// A pointer with all bits set stands for no object, or for one that has died. It is compared, never looked at;
// references may be set to it.
inline bool IsNoObject(const void* pointer) { return reinterpret_cast<std::uintptr_t>(pointer) == ~std::uintptr_t{0}; }

// The places of living objects. Each object keeps one from its construction to its end, whatever happens to its ID; the
// number of the place's tenants tells whether a reference means the present one.
struct ObjectPlace {
    RKObject* object = nullptr;
    std::uint32_t tenant = 0;
};

// What all references share: which object is meant, or which ID stood in the file until the fix-up finds its object.
class ObjRefBase {
public:
    bool IsNone() const { return place == NONE; }
    // It referred to an object, which has died.
    bool IsGone() const { return place != NONE && place != STORED && !Find(); }
    auto operator<=>(const ObjRefBase&) const = default; // an order without meaning, for tables

    // The ID read from a stream; the reference is empty until `Resolve`.
    void SetStoredID(std::int32_t id)
    {
        place = id ? STORED : NONE;
        tenant = static_cast<std::uint32_t>(id);
    }
    bool IsStored() const { return place == STORED; }
    std::int32_t GetStoredID() const { return IsStored() ? static_cast<std::int32_t>(tenant) : 0; }

    // As if it had referred to an object that died.
    void SetGone()
    {
        place = GONE;
        tenant = 0;
    }

    // The ID of the living object, 0 when there is none.
    std::int32_t GetID() const;

protected:
    void Refer(const RKObject* object);

    RKObject* Find() const
    {
        return place < placeCount && places[place].tenant == tenant ? places[place].object : nullptr;
    }

private:
    friend class RKObject;
    static constexpr std::uint32_t NONE = 0xFFFFFFFF, STORED = 0xFFFFFFFE, GONE = 0xFFFFFFFD;

    // Plain memory, never given back: references stand in static objects too.
    static ObjectPlace* places;
    static std::uint32_t placeCount;

    std::uint32_t place = NONE;
    std::uint32_t tenant = 0;
};

// Refers to an object that somebody else owns. It is null once the object has died and never finds a stranger that took
// over its ID; it follows the object when that gets another ID. Read it anew after every call that can run scripts or
// handlers.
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
