/*
 * Places the camera afresh from the target's node in every update, with no lag and no flight.
 * Without a target, it stays where it was.
 */
#include "world/cameras/LockedPositionMode.h"

#include "world/cameras/CameraObjectClass.h"
#include "world/objects/ObjectClass.h"

LockedPositionMode::LockedPositionMode(std::int32_t id) : CameraMode(id)
{
    SetDefaults({
        {"Position", NiPoint3::ZERO},
        {"PositionInRadii", NiPoint3::ZERO},
        {"Forward", RKPoint3::GetModelForward()},
        {"Up", RKPoint3::GetModelUp()},
    });
}

void LockedPositionMode::Update()
{
    const ObjectClass* target = GetAttrIDObject("Target");
    if (!target)
        return;
    const NiTransform& frame = target->GetNode()->GetWorld();
    const CameraObjectClass::View view{GetAttrPoint("Forward"), GetAttrPoint("Up")};
    // `Apply` multiplies by the scale again, so it is divided out here: a radius of 10 at scale 2
    // becomes 5, and ends as 10. The lower bound avoids dividing by zero.
    const float radius = target->GetRadius() / std::max(frame.scale, 1e-6f);
    GetCamera()->SetTranslate(frame.Apply(GetAttrPoint("Position") + GetAttrPoint("PositionInRadii") * radius));
    GetCamera()->SetMatrixRotation(frame.rotation * view.ToRotation());
}
