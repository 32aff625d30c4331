/*
 * Keeps a unit direction in the target's frame and derives the ideal position and rotation from
 * it, which the base class flies to and then holds. Rotating changes only this direction, and
 * zooming only "Distance"; the camera itself moves when the base class next asks for the ideal.
 */
#include "world/cameras/ChaseCameraMode.h"

#include "world/cameras/CameraObjectClass.h"
#include "world/objects/ObjectClass.h"

ChaseCameraMode::ChaseCameraMode(std::int32_t id) : IdealControlledCameraMode(id)
{
    SetDefaults({
        {"MinimumDistance", 2.0f},
        {"Distance", 4.0f},
        {"MaximumDistance", 40.0f},
        {"ViewTargetOffset", NiPoint3(0, 0, 0.1f)},
        {"DefaultPosition", NiPoint3(0, -1, 0.1f)},
    });
    // The defaults must be set first, since the direction is taken from "DefaultPosition".
    ChaseCameraMode::Reset();
}

void ChaseCameraMode::SetAttrPoint(AttributeName attribute, const NiPoint3& value)
{
    IdealControlledCameraMode::SetAttrPoint(attribute, value);
    if (attribute == "DefaultPosition")
        Reset();
}

void ChaseCameraMode::Reset()
{
    direction = GetAttrPoint("DefaultPosition").Unitized();
    SnapToIdealPosition();
}

void ChaseCameraMode::Rotate(const NiMatrix3& rotation)
{
    constexpr float STEEPEST = 0.95f; // directly above or below the target, the view would have no up direction
    const ObjectClass* target = GetAttrIDObject("Target");
    if (!target) // the camera stands still, and can be turned by hand
        return CameraMode::Rotate(rotation);
    const NiMatrix3 frame = target->GetWorldRotation();
    // The direction is taken into the world, turned there and brought back by the transposed
    // frame, which is the inverse of a rotation.
    const NiPoint3 turned = frame.TransposeTimes(rotation * (frame * direction)).Unitized();
    // A turn past about 72 degrees above or below the target's horizon is dropped whole, and the
    // old direction stays.
    if (std::abs(turned.z) < STEEPEST)
        direction = turned;
}

NiPoint3 ChaseCameraMode::GetIdealPosition()
{
    const ObjectClass* target = GetAttrIDObject("Target");
    if (!target)
        return GetCamera()->GetWorldLocation();
    const NiPoint3 center = GetLaggedPosition(*target);
    // With a radius of 5 and a "Distance" of 4, the camera is 20 units from the lagged centre.
    const NiPoint3 offset = GetLaggedRotation(*target) * direction * (target->GetRadius() * GetAttrFloat("Distance"));
    return KeepClear(center + offset, center, *target);
}

void ChaseCameraMode::GetIdealRotation(NiPoint3& forward, NiPoint3& up)
{
    const ObjectClass* target = GetAttrIDObject("Target");
    if (!target)
        return;
    const NiPoint3 offset = target->GetWorldRotation() * GetAttrPoint("ViewTargetOffset") * target->GetRadius();
    // The aim uses the target's present place, not the lagged one, so the target stays in view
    // while the camera trails behind.
    forward = (target->GetWorldLocation() + offset - GetIdealPosition()).Unitized();
    if (!IsDirection(forward))
        forward = target->GetWorldForward();
    up = UpAcross(forward, target->GetWorldUp());
}

void ChaseCameraMode::Fields(Record& record)
{
    IdealControlledCameraMode::Fields(record);
    // Turns made by hand are in no attribute, so the direction is recorded itself.
    record.Values(direction);
}
