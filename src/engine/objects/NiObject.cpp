/*
 * Registers counted objects in LivingAddresses from constructor to destructor, and runs the two
 * phases of cloning. Clone first lets CreateClone fill an NiCloneMap, then calls PostClone on the
 * copies with the finished map. ReportLiving counts from the registry what is left.
 */
#include "engine/objects/NiObject.h"

#include "engine/objects/LivingAddresses.h"
#include "engine/objects/NiCloneMap.h"
#include "platform/Format.h"
#include "platform/debug/DebugOutput.h"

#include <map>

static std::int32_t livingObjects = 0;

// Valid only for addresses that were registered as NiObject pointers, as the constructor does.
static const NiRTTI* ClassOfObject(const void* address) { return &static_cast<const NiObject*>(address)->GetRTTI(); }

NiObject::NiObject()
{
    ++livingObjects;
    LivingAddresses::Add(this, ClassOfObject);
}

NiObject::~NiObject()
{
    LivingAddresses::Remove(this);
    --livingObjects;
}

NiPointer<NiObject> NiObject::Clone() const
{
    NiCloneMap copies;
    NiPointer<NiObject> copy = CreateClone(copies);
    // Starts only now, since a link may lead to an object that was copied later than its holder.
    for (NiObject* made : copies.GetCopies())
        made->PostClone(copies);
    return copy;
}

NiPointer<NiObject> NiObject::CreateClone(NiCloneMap&) const { return nullptr; }
void NiObject::PostClone(const NiCloneMap&) {}
void NiObject::Fields(NiStream&) {}

std::int32_t NiObject::GetLivingCount() { return livingObjects; }

void NiObject::ReportLiving()
{
    std::map<const char*, int> living;
    LivingAddresses::ForEach([&](const void*, const NiRTTI& type) {
        if (type.IsKindOf(NiObject::ms_RTTI))
            ++living[type.name];
    });
    for (const auto& [name, count] : living)
        DebugOutput(Format("%d %s still alive\n", count, name));
}
