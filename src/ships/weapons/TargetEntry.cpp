/*
 * Settles an aim point when an entry is made, so that what is stored is either the caller's finite
 * offset or the fallback, and passes both fields through a record.
 */
#include "ships/weapons/TargetEntry.h"

#include "framework/objects/Record.h"
#include "ships/ShipClass.h"
#include "ships/subsystems/HullClass.h"

TargetEntry TargetEntry::Of(ObjectClass* object, const NiPoint3* offset)
{
    if (offset && offset->IsFinite())
        return {object, *offset};
    const auto* const ship = Cast<ShipClass>(object);
    const HullClass* const hull = ship ? ship->GetHull() : nullptr;
    return {object, hull ? hull->GetDamagePoint() : RKPoint3()};
}

void TargetEntry::Fields(Record& record)
{
    record.Ref(object);
    record.Values(offset);
}
