#pragma once

#include "framework/objects/ObjRef.h"

#include <concepts>
#include <memory>
#include <utility>

// Scripts can ask for the deletion of any object that they can reach, at any time. These two classes keep that safe.
// Both work through RKObject::RequestDestroy.

// Sole ownership of an RKObject; use it where std::unique_ptr would stand. Scripts cannot delete the object while it is
// held. An object that unlinks itself from its owner in its destructor (a set's member, a pane's child) needs none.
template <class T> class Owned {
public:
    Owned() = default;
    Owned(std::nullptr_t) {}
    explicit Owned(T* object) { reset(object); }
    template <std::convertible_to<std::unique_ptr<T>> Pointer> Owned(Pointer object) : Owned(object.release()) {}
    Owned(Owned&& other) noexcept : ref(std::exchange(other.ref, {})) {}
    Owned& operator=(Owned other) noexcept
    {
        std::swap(ref, other.ref);
        return *this;
    }
    ~Owned() { DestroyObject(); }

    T* get() const { return static_cast<T*>(ref.Get()); }
    T* operator->() const { return get(); }
    T& operator*() const { return *get(); }
    explicit operator bool() const { return ref.Get(); }
    bool operator==(std::nullptr_t) const { return !*this; }

    T* release() { return static_cast<T*>(Disown()); }
    void reset(T* object = nullptr)
    {
        if (object == get())
            return;
        const Owned old = std::move(*this);
        ref = object;
        if (object)
            object->SetOwned(true);
    }

private:
    RKObject* Disown()
    {
        RKObject* object = std::exchange(ref, {});
        if (object)
            object->SetOwned(false);
        return object;
    }
    void DestroyObject()
    {
        if (RKObject* object = Disown())
            object->RequestDestroy();
    }

    ObjRef<RKObject> ref; // empty if the program has deleted the object directly, as it does before a load
};

// Postpones RequestDestroy to the end of a scope. The arguments of a script function and the receiver of an event
// handler are covered already; other functions that run scripts or handlers and then go on with an object need one:
//
//   const ObjectInUse inUse(this);
//
// It does not stop a plain `delete`.
class ObjectInUse {
public:
    explicit ObjectInUse(RKObject* object) : ref(object)
    {
        if (RKObject* used = ref.Get())
            ++used->useCount;
    }
    ~ObjectInUse()
    {
        if (RKObject* used = ref.Get(); used && --used->useCount == 0 && used->isDestroyPending)
            used->RequestDestroy();
    }
    ObjectInUse(const ObjectInUse&) = delete;
    ObjectInUse& operator=(const ObjectInUse&) = delete;

private:
    ObjRef<RKObject> ref;
};
