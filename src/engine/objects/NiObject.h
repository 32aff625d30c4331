#pragma once

#include "engine/objects/NiPointer.h"
#include "engine/objects/NiRTTI.h"

#include <cstdint>

class NiCloneMap;
class NiStream;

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

    void GiveUpRefCount() { --refCount; } // see `NiPointer::HandOut`

    // A copy of the whole tree below: first everything is copied, then the links inside the tree (bones, targets of
    // controllers, affected nodes) are turned to the copies. Null for a class that cannot be copied: such objects are
    // shared.
    NiPointer<NiObject> Clone() const;

    // Names the base's fields, then the own ones, in the order in which model files hold them. The stream knows whether
    // it saves, loads or only looks for what hangs on this object, so one function serves all.
    virtual void Fields(NiStream& stream);

    // Copies this object and enters the copy into the map. Called for the parts of a tree by the object that owns them
    // (`NiCloneMap::Copy`); others call `Clone`. A class joins with `NI_CREATE_CLONE`.
    virtual NiPointer<NiObject> CreateClone(NiCloneMap& copies) const;
    // Called on each copy, in the order of copying, when the whole tree has been copied.
    virtual void PostClone(const NiCloneMap& copies);

    static std::int32_t GetLivingCount(); // all counted objects of the process
    static void ReportLiving();           // how many live, by class, to the debugger output; nothing when none does

private:
    std::int32_t refCount = 0;
};

// The object as a T, or null when it is none.
template <class T> T* NiDynamicCast(NiObject* object)
{
    return object && object->IsKindOf(T::ms_RTTI) ? static_cast<T*>(object) : nullptr;
}
template <class T> const T* NiDynamicCast(const NiObject* object)
{
    return object && object->IsKindOf(T::ms_RTTI) ? static_cast<const T*>(object) : nullptr;
}
