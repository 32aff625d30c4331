/*
 * Finds the nearest object that a segment strikes, and keeps track of the one that a beam is
 * touching. Touch releases the former object first, so its stop event is posted before the next
 * start event. Release does nothing when nothing is touched.
 */
#include "ships/weapons/BeamContact.h"

#include "framework/events/RKEventManager.h"
#include "framework/objects/Record.h"
#include "ships/ShipClass.h"
#include "world/collision/ProximityManager.h"
#include "world/sets/SetClass.h"

BeamContact::Hit BeamContact::FindNearest(const ShipClass& shooter, const NiPoint3& from, const NiPoint3& to)
{
    const SetClass* const set = shooter.GetContainingSet();
    if (!set || !set->GetProximityManager())
        return {};

    static std::vector<ObjectClass*> candidates; // Keeps its memory. Hit tests run no scripts, so calls never nest.
    set->GetProximityManager()->GetLineIntersectObjects(from, to, 0, candidates);
    Hit nearest;
    for (ObjectClass* const candidate : candidates) {
        Hit hit;
        hit.object = Cast<DamageableObject>(candidate);
        // The proximity query only yields candidates; SegmentHitTest decides, and fills in the
        // point and normal.
        if (!hit.object || hit.object == &shooter || !hit.object->SegmentHitTest(from, to, hit.point, hit.normal))
            continue;
        hit.distance = (hit.point - from).Length();
        // At equal distances the earlier candidate stays.
        if (!nearest.object || hit.distance < nearest.distance)
            nearest = hit;
    }
    return nearest;
}

void BeamContact::Touch(DamageableObject& object, NiLight* light)
{
    Release();
    NextID();
    touched = &object;
    Illuminate(light);
    g_kEventManager.AddEvent(NewEvent(startedEvent, &weapon, &object));
}

void BeamContact::Illuminate(NiLight* light)
{
    // A former light is not detached here, so Touch calls Release while hitLight still names it.
    hitLight = light;
    if (touched)
        touched->AttachLight(light);
}

void BeamContact::Release()
{
    DamageableObject* const object = touched;
    // Cleared first, so a further call finds nothing and posts no second stop event.
    touched = nullptr;
    if (!object)
        return;
    if (hitLight)
        object->DetachLight(hitLight);
    g_kEventManager.AddEvent(NewEvent(stoppedEvent, &weapon, object));
}

void BeamContact::LineFields(Record& record)
{
    WeaponPayload::Fields(record);
    record.Values(start, direction, length);
}

void BeamContact::ContactField(Record& record) { record.Ref(touched); }
