/*
 * Shows a target close up from the side on which the source lies. The position is normally a
 * distance from the target in target radii, enlarged where a nebula covers the line of sight, but
 * for some targets the camera stays beside the source. The rotation is derived from that position
 * and turned round if the source would be in front of the camera.
 */
#include "world/cameras/ZoomTargetMode.h"

#include "world/cameras/CameraObjectClass.h"
#include "world/objects/ObjectClass.h"
#include "world/sets/SetClass.h"

ZoomTargetMode::ZoomTargetMode(std::int32_t id) : IdealControlledCameraMode(id)
{
    SetDefaults({
        {"Source", NO_OBJECT},
        {"MinimumDistance", 1.25f},
        {"Distance", 2.25f},
        {"MaximumDistance", 8.0f},
    });
}

bool ZoomTargetMode::IsValid() const
{
    const ObjectClass* target = GetAttrIDObject("Target");
    return target && !target->IsTypeOf(CT_SUN) && GetAttrIDObject("Source");
}

// How far from the target the line of sight first enters a nebula; 0 if it enters none.
float ZoomTargetMode::GetNebulaClearance(const ObjectClass& source, const ObjectClass& target)
{
    const SetClass* set = target.GetContainingSet();
    if (!set)
        return 0;
    float clearance = 0;
    for (const ObjectClass* nebula : MembersOf<ObjectClass>(set->GetClassObjectLists().FindClassEntry(CT_NEBULA)))
        if (const auto entry = nebula->FindLineEntry(source.GetWorldLocation(), target.GetWorldLocation()))
            clearance = std::max(clearance, (*entry - target.GetWorldLocation()).Length());
    // The largest value belongs to the entry point farthest from the target, so the camera stops
    // before every nebula on the line.
    return clearance;
}

NiPoint3 ZoomTargetMode::GetIdealPosition()
{
    const ObjectClass *source = GetAttrIDObject("Source"), *target = GetAttrIDObject("Target");
    if (!source || !target)
        return GetCamera()->GetWorldLocation();

    const NiPoint3 center = GetLaggedPosition(*target);
    // Placements and objects that the player's ship does not know are not approached: the camera
    // stands one source radius from the source, toward the target.
    if (target->IsTypeOf(CT_PLACEMENT) || (source->IsPlayerShip() && !source->IsObjectKnown(*target))) {
        const NiPoint3 from = source->GetWorldLocation();
        return from + (center - from).Unitized() * source->GetRadius();
    }

    NiPoint3 side = GetLaggedPosition(*source) - center;
    if (!IsDirection(side))
        side = source->GetWorldForward();
    // A target radius of 10 at 2.25 gives 22.5, but a nebula entered 60 units from the target
    // moves the camera out to 60.
    const float distance =
        std::max(GetAttrFloat("Distance") * target->GetRadius(), GetNebulaClearance(*source, *target));
    return KeepClear(center + side.Unitized() * distance, center, *target, source);
}

void ZoomTargetMode::GetIdealRotation(NiPoint3& forward, NiPoint3& up)
{
    const ObjectClass *source = GetAttrIDObject("Source"), *target = GetAttrIDObject("Target");
    if (!source || !target)
        return;
    const NiPoint3 position = GetIdealPosition();
    forward = (GetLaggedPosition(*target) - position).Unitized();
    // This happens when the source is nearer to the target than the camera is; the camera then
    // faces away from both.
    if ((source->GetWorldLocation() - position).Dot(forward) > 0)
        forward = -forward; // the source never comes into view
    up = UpAcross(forward, source->GetWorldUp());
}
