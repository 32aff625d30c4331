/*
 * Carries the data of a hit in the target's model space and converts it to world space on request,
 * through the destination's current transform. If the destination is missing or is no ObjectClass,
 * the stored values come back unconverted.
 */
#include "ships/weapons/WeaponHitEvent.h"

#include "framework/EventTypes.h"
#include "framework/objects/Record.h"
#include "world/objects/ObjectClass.h"

WeaponHitEvent::WeaponHitEvent(std::int32_t id) : RKEvent(id) { SetEventType(ET_WEAPON_HIT); }

ObjectClass* WeaponHitEvent::GetTargetObject() const { return Cast<ObjectClass>(GetDestination()); }
ObjectClass* WeaponHitEvent::GetFiringObject() const { return Cast<ObjectClass>(firingObject); }
void WeaponHitEvent::SetFiringObject(const ObjectClass* object) { firingObject = object; }

RKPoint3 WeaponHitEvent::GetWorldHitPoint() const
{
    const ObjectClass* const target = GetTargetObject();
    return target ? target->GetNode()->GetWorld().Apply(hitPoint) : hitPoint;
}

RKPoint3 WeaponHitEvent::GetWorldHitNormal() const
{
    const ObjectClass* const target = GetTargetObject();
    // A normal is only rotated, whereas the hit point goes through the whole transform.
    return target ? target->GetNode()->GetWorld().rotation * hitNormal : hitNormal;
}

bool WeaponHitEvent::Copy(const RKEvent& other) { return other.IsTypeOf(CT_WEAPON_HIT_EVENT) && RKEvent::Copy(other); }

void WeaponHitEvent::Fields(Record& record)
{
    RKEvent::Fields(record);
    // The order of the calls below is the record's layout, so loading and saving must share it.
    if (record.IsMessage())
        return;
    // A copy skips this reference and the shot's ID, so the receiving event keeps its own values
    // for both.
    if (!record.IsCopying())
        record.Ref(firingObject);
    record.Values(hitNormal, hitPoint);
    if (!record.IsCopying())
        record.Values(weaponInstanceID);
    record.Values(radius, condition, damage, weaponType, hullHit, firingPlayerID);
}
