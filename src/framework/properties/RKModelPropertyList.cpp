/*
 * Registers a list's address while it lives, and lets callers delete the list unless a set owns
 * it.
 */
#include "framework/properties/RKModelPropertyList.h"

#include "engine/objects/LivingAddresses.h"

RKModelPropertyList::RKModelPropertyList()
{
    LivingAddresses::Add(this, [](const void*) -> const NiRTTI* { return &ms_RTTI; });
}

RKModelPropertyList::~RKModelPropertyList() { LivingAddresses::Remove(this); }

void RKModelPropertyList::RKDestroy()
{
    if (!belongsToSet)
        delete this;
}
