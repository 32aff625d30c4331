/*
 * Carries the target of an order to fire, stored in full in a save but in a shorter form in a
 * network message.
 */
#include "ships/weapons/StartFiringEvent.h"

#include "framework/objects/Record.h"
#include "world/objects/ObjectClass.h"

ObjectClass* StartFiringEvent::GetTarget() const { return target.object; }

void StartFiringEvent::SetTarget(ObjectClass* object) { target.object = object; }

void StartFiringEvent::Fields(Record& record)
{
    RKEvent::Fields(record);
    if (record.IsCopying())
        return;
    if (!record.IsMessage()) {
        target.Fields(record);
        return;
    }
    record.Ref(target.object);
    if (record.IsSaving()) {
        const ObjectClass* const object = GetTarget();
        record.GetStream().WriteVectorByteLength(target.offset, object ? object->GetRadius() : target.offset.Length());
    } else if (record.IsLoading()) {
        constexpr float RADIUS_OF_UNKNOWN = 1, RADIUS_OF_EMPTY = 0.01f;
        const auto* const object = GetObjectByID<ObjectClass>(target.object.GetStoredID());
        // The length of the offset is scaled by a radius that the reader finds for itself: that of
        // its own object with this ID, or 1 if it has none. A radius of zero is replaced by 0.01
        // to keep the scale positive.
        const float radius = object ? object->GetRadius() : RADIUS_OF_UNKNOWN;
        target.offset = record.GetStream().ReadVectorByteLength(radius > 0 ? radius : RADIUS_OF_EMPTY);
    }
}
