/*
 * Follows a fired torpedo and keeps the last view for a time after it disappears. The firing event
 * selects the torpedo and fills the hold timer, and updates refill the timer while the torpedo
 * exists and run it down afterwards. The ideal position and rotation are written to attributes
 * whenever they are computed, and those stored values are the answer once the torpedo is gone.
 */
#include "world/cameras/TorpCameraMode.h"

#include "framework/EventTypes.h"
#include "framework/GameClock.h"
#include "framework/events/RKEventManager.h"
#include "world/cameras/CameraObjectClass.h"
#include "world/objects/PhysicsObjectClass.h"
#include "world/sets/SetClass.h"

TorpCameraMode::TorpCameraMode(std::int32_t id) : IdealControlledCameraMode(id)
{
    SetDefaults({
        {"MainTorp", NO_OBJECT},
        {"DelayAfterTorpGone", 2.0f},
        {"TorpGoneTimeLeft", 0.0f},
        {"LastIdealPos", NiPoint3::ZERO},
        {"LastIdealFwd", NiPoint3::UNIT_Y},
        {"LastIdealUp", NiPoint3::UNIT_Z},
        {"CurrentDistance", 4.0f},
        {"StartDistance", 4.0f},
        {"LaterDistance", 8.0f}, // these two are only stored, for scripts
        {"MoveDistanceTime", 6.0f},
    });
    if (id == 0) // a loaded mode gets its handler back with the event manager
        g_kEventManager.AddBroadcastHandler(ET_TORPEDO_FIRED, this, HandlerName<&TorpCameraMode::TorpFired>());
}

ClassHandlers TorpCameraMode::Handlers() { return {Unbound<&TorpCameraMode::TorpFired>("TorpCameraMode::TorpFired")}; }

PhysicsObjectClass* TorpCameraMode::GetTorpedo() const { return Cast<PhysicsObjectClass>(GetAttrIDObject("MainTorp")); }

bool TorpCameraMode::IsValid() const
{
    // The mode needs its ship even during the hold, while the torpedo may be missing as long as
    // time is left.
    return GetAttrIDObject("Target") && (GetTorpedo() || GetAttrFloat("TorpGoneTimeLeft") > 0);
}

// Once the camera has reached its torpedo, it stays with it.
void TorpCameraMode::TorpFired(RKEvent* event)
{
    const auto* torpedo = Cast<PhysicsObjectClass>(event->GetSource());
    const ObjectClass* ship = GetAttrIDObject("Target");
    // Shots from other ships are ignored. A new shot replaces the current torpedo while the camera
    // is still on a path toward it, while the mode is inactive, or when no torpedo is left.
    if (!torpedo || !ship || torpedo->GetParentID() != ship->GetObjID() ||
        (IsActive() && !GetCamera()->HasPath() && GetTorpedo()))
        return;
    SetAttrIDObject("MainTorp", torpedo);
    SetAttrFloat("TorpGoneTimeLeft", GetAttrFloat("DelayAfterTorpGone"));
    SetAttrFloat("CurrentDistance", GetAttrFloat("StartDistance"));
}

void TorpCameraMode::Update()
{
    IdealControlledCameraMode::Update();
    // A delay of 2 seconds at steps of 0.05 lasts about 40 updates after the torpedo is gone.
    SetAttrFloat("TorpGoneTimeLeft", GetTorpedo() ? GetAttrFloat("DelayAfterTorpGone")
                                                  : GetAttrFloat("TorpGoneTimeLeft") - gameClock.gameStep);
}

// Behind the torpedo as its target sees it, so that both are in view.
NiPoint3 TorpCameraMode::GetIdealPosition()
{
    const PhysicsObjectClass* torpedo = GetTorpedo();
    if (!torpedo)
        return GetAttrPoint("LastIdealPos");
    const NiPoint3 center = torpedo->GetWorldLocation();
    const auto* target = torpedo->GetContainingSet()->GetClassObjectByID<ObjectClass>(torpedo->GetTargetID());
    // Without a target, the camera trails opposite to the velocity. A torpedo at rest or exactly
    // at its target gives no direction, so the camera's own view is used.
    NiPoint3 back = (target ? center - target->GetWorldLocation() : -torpedo->GetVelocity()).Unitized();
    if (!IsDirection(back))
        back = -GetCamera()->GetWorldForward();
    SetAttrPoint("LastIdealPos", center + back * GetAttrFloat("CurrentDistance"));
    return GetAttrPoint("LastIdealPos");
}

void TorpCameraMode::GetIdealRotation(NiPoint3& forward, NiPoint3& up)
{
    if (const PhysicsObjectClass* torpedo = GetTorpedo()) {
        const CameraObjectClass& camera = *GetCamera();
        forward = (torpedo->GetWorldLocation() - GetIdealPosition()).Unitized();
        if (!IsDirection(forward))
            forward = camera.GetWorldForward();
        up = UpAcross(forward, camera.GetWorldUp());
        SetAttrPoint("LastIdealFwd", forward);
        // When the new view runs along the camera's up vector, no up can be derived from it. The
        // camera's right vector is perpendicular to that view and takes its place.
        SetAttrPoint("LastIdealUp", IsDirection(up) ? up : camera.GetWorldRight());
    }
    // Both cases read the stored vectors, so the view does not jump when the hold begins.
    forward = GetAttrPoint("LastIdealFwd");
    up = GetAttrPoint("LastIdealUp");
}
