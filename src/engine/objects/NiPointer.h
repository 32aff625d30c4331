/*
 * Counts references inside the object itself: holding raises the count, releasing lowers it, and
 * the object deletes itself at 0. Copies share the object, and moves pass the reference on without
 * touching the count.
 */
#pragma once

#include <cstddef>
#include <utility>

// Intrusive smart pointer to a reference-counted object.
template <class T> class NiPointer {
public:
    NiPointer(std::nullptr_t = nullptr) {}
    NiPointer(T* object_) : object(object_) { Hold(); }
    NiPointer(const NiPointer& other) : NiPointer(other.object) {}
    NiPointer(NiPointer&& other) noexcept : object(std::exchange(other.object, nullptr)) {}
    // The static cast also permits downcasts, which are not checked.
    template <class U> NiPointer(const NiPointer<U>& other) : NiPointer(static_cast<T*>(other.Get())) {}
    ~NiPointer() { Release(); }

    // Takes its argument by value: the new object is already held when the old one is released
    // with other, so self-assignment works too.
    NiPointer& operator=(NiPointer other) noexcept
    {
        std::swap(object, other.object);
        return *this;
    }

    // Releases a new object without deleting it, for a receiver that will hold it.
    T* HandOut()
    {
        // The count may reach 0 here without a deletion; the receiver must then hold the object.
        if (object)
            object->GiveUpRefCount();
        return std::exchange(object, nullptr);
    }

    T* Get() const { return object; }
    operator T*() const { return object; }
    T* operator->() const { return object; }
    T& operator*() const { return *object; }

private:
    void Hold()
    {
        if (object)
            object->IncRefCount();
    }
    void Release()
    {
        if (object)
            object->DecRefCount();
    }

    T* object = nullptr;
};
