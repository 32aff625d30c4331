#pragma once

#include "engine/objects/NiPointer.h"
#include "engine/objects/NiRTTI.h"

#include <cstdint>

class NiCloneMap;
class NiStream;

// Root class of everything with an intrusive reference count: scene objects, properties, data, images. Hold such
// objects in an NiPointer. A new one has count 0 and belongs to its creator until something holds it.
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

    // A deep copy of the tree below. First everything is copied, then the links inside the tree (bones, controller
    // targets, affected nodes) are redirected to the copies. Null for a class that cannot be copied; such objects are
    // shared.
    NiPointer<NiObject> Clone() const;

    // Lists the base's fields, then the class's own, in the order of the model file. The stream knows whether it saves,
    // loads or only collects linked objects, so one function serves all three.
    virtual void Fields(NiStream& stream);

    // Copies this object and enters the copy into the map. Only its owner calls this, through `NiCloneMap::Copy`;
    // others call `Clone`. A class defines it with `NI_CREATE_CLONE`.
    virtual NiPointer<NiObject> CreateClone(NiCloneMap& copies) const;
    // Called on each copy, in the order of copying, when the whole tree has been copied.
    virtual void PostClone(const NiCloneMap& copies);

    static std::int32_t GetLivingCount(); // all counted objects of the process
    static void ReportLiving();           // leak report: live objects by class, to the debug output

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
