/*
 * Keeps a camera at a fixed world direction from the target. Activation derives that direction
 * from the camera's present place, later rotations turn it, and the ideal position and rotation
 * are both computed from it, so the target's own turning has no effect.
 */
#include "world/cameras/MapCameraMode.h"

#include "world/cameras/CameraObjectClass.h"
#include "world/objects/ObjectClass.h"

MapCameraMode::MapCameraMode(std::int32_t id) : IdealControlledCameraMode(id)
{
    SetDefaults({
        {"MinimumDistance", 2.0f},
        {"Distance", 4.0f},
        {"MaximumDistance", 40.0f},
    });
}

void MapCameraMode::Activate()
{
    if (const ObjectClass* target = GetAttrIDObject("Target")) {
        direction = (GetCamera()->GetWorldLocation() - target->GetWorldLocation()).Unitized();
        // A camera exactly at the target gives no usable direction, so it goes behind the target
        // instead.
        if (!IsDirection(direction))
            direction = -target->GetWorldForward();
    }
    IdealControlledCameraMode::Activate();
}

NiPoint3 MapCameraMode::GetIdealPosition()
{
    const ObjectClass* target = GetAttrIDObject("Target");
    if (!target)
        return GetCamera()->GetWorldLocation();
    return target->GetWorldLocation() + direction * GetAttrFloat("Distance");
}

void MapCameraMode::GetIdealRotation(NiPoint3& forward, NiPoint3& up)
{
    const ObjectClass* target = GetAttrIDObject("Target");
    if (!target)
        return;
    // This is the stored direction reversed, as the position lies along it from the target.
    forward = (target->GetWorldLocation() - GetIdealPosition()).Unitized();
    up = UpAcross(forward, GetCamera()->GetWorldUp());
}

void MapCameraMode::Fields(Record& record)
{
    IdealControlledCameraMode::Fields(record);
    record.Values(direction);
}
