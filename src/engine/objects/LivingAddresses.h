#pragma once

#include "engine/objects/NiRTTI.h"

#include <cstddef>
#include <cstdint>
#include <functional>

// A registry of live objects by address, with their class. Scripts hold objects as addresses in strings, so every
// address that comes back from a script is validated here before it is used. The root classes of the engine and the
// framework register their instances; anything else that scripts may hold must do the same.
namespace LivingAddresses {

// Returns the dynamic class of the object at the address. It is a callback so that the table need not be updated while
// constructors run.
using ClassOf = const NiRTTI* (*)(const void* address);

void Add(const void* address, ClassOf classOf);
void Remove(const void* address);
const NiRTTI* Find(const void* address); // null when nothing lives there
// Tells objects apart that live at one address one after the other. 0 when nothing lives there.
std::uint64_t GetGeneration(const void* address);
std::size_t Count();
void ForEach(const std::function<void(const void* address, const NiRTTI& type)>& visit); // in no order

} // namespace LivingAddresses

// A weak pointer to an object that is in that table and is no RKObject (those have ObjRef): null once it is deleted.
template <class T> class LivingRef {
public:
    LivingRef() = default;
    LivingRef(T* object_) : object(object_), generation(LivingAddresses::GetGeneration(object_)) {}

    T* Get() const { return generation && LivingAddresses::GetGeneration(object) == generation ? object : nullptr; }
    operator T*() const { return Get(); }
    T* operator->() const { return Get(); }
    bool IsGone() const { return object && !Get(); }

private:
    T* object = nullptr;
    std::uint64_t generation = 0;
};
