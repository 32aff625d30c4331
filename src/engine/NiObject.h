#pragma once

#include "engine/NiPointer.h"
#include "engine/NiRTTI.h"

#include <cstdint>
#include <unordered_map>

class NiObject;
class NiStream;

// The copies made by one `Clone`, by their originals.
class NiCloneMap {
public:
    void Set(const NiObject& original, NiObject& copy) { copies[&original] = &copy; }
    // The copy of an object of the same tree; null when it was not copied.
    NiObject* Find(const NiObject* original) const
    {
        const auto it = copies.find(original);
        return it == copies.end() ? nullptr : it->second;
    }
    // What a link of the copy points to: the other copy, or the original when it lies outside the tree.
    template <class T>
    T* Replace(T* original) const
    {
        NiObject* copy = Find(original);
        return copy ? static_cast<T*>(copy) : original;
    }
    auto begin() const { return copies.begin(); }
    auto end() const { return copies.end(); }

private:
    std::unordered_map<const NiObject*, NiObject*> copies;
};

// The root of everything counted: scene objects, properties, data, images. Hold such objects in an NiPointer; one that
// nothing holds yet has count 0 and belongs to whoever made it.
class NiObject {
public:
    static constexpr NiRTTI ms_RTTI{"NiObject", nullptr};
    virtual const NiRTTI& GetRTTI() const { return ms_RTTI; }

    NiObject();
    virtual ~NiObject();
    NiObject(const NiObject&) = delete;
    NiObject& operator=(const NiObject&) = delete;

    bool IsKindOf(const NiRTTI& type) const { return GetRTTI().IsKindOf(type); }
    bool IsExactKindOf(const NiRTTI& type) const { return &GetRTTI() == &type; }

    std::int32_t GetRefCount() const { return refCount; }
    void IncRefCount() { ++refCount; }
    void DecRefCount()
    {
        if (--refCount == 0)
            delete this;
    }

    // A copy of the whole tree below: first everything is copied, then the links inside the tree (bones, targets of
    // controllers, affected nodes) are turned to the copies. Null for a class that cannot be copied: such objects are
    // shared.
    NiPointer<NiObject> Clone() const;

    // Names the base's fields, then the own ones, in the order in which model files hold them. The stream knows whether
    // it saves, loads or only looks for what hangs on this object, so one function serves all.
    virtual void Fields(NiStream& stream);

    // Copies this object and enters the copy into the map. Each class makes its own kind and calls `CopyMembers`.
    // Called for the parts of a tree by the object that owns them; others call `Clone`.
    virtual NiPointer<NiObject> CreateClone(NiCloneMap& copies) const;
    // Called on each copy when the whole tree has been copied.
    virtual void PostClone(const NiCloneMap& copies);

    static std::int32_t GetLivingCount(); // all counted objects of the process
    static void ReportLiving();           // how many live, by class, to the debugger output; nothing when none does

private:
    std::int32_t refCount = 0;
};

// The object as a T, or null when it is none.
template <class T>
T* NiDynamicCast(NiObject* object)
{
    return object && object->IsKindOf(T::ms_RTTI) ? static_cast<T*>(object) : nullptr;
}
template <class T>
const T* NiDynamicCast(const NiObject* object)
{
    return object && object->IsKindOf(T::ms_RTTI) ? static_cast<const T*>(object) : nullptr;
}
