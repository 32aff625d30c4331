#pragma once

#include "world/cameras/IdealControlledCameraMode.h"

// Stands behind "Source", usually the player's ship, and looks past it at "Target". Setting either of them while the
// mode is active starts a flight to the new view.
//
//   "Distance"                     in source radii; zooming keeps it within "MinimumDistance" and "MaximumDistance"
//   "BackWatchPos", "UpWatchPos"   how far behind and how far above the source the camera is, as a ratio
//   "SeeOver"                      1: while the target is near, the camera rises so that the source does not hide it
//   "LookBetween"                  the point looked at: 0 is the source, 1 the target
//   "TargetOffset"                 the point on the target, in its own frame and in world units
//   "MaxSourceUpDot", "RightPush"  when the target is this close to the source's vertical axis, the camera moves aside
//
// A script can glide from an old offset to "TargetOffset". It sets "BetweenPositionStart" to the old offset and
// "BetweenTimeStart" to the game time. The glide takes "BetweenSweepTime" seconds.
class TargetCameraMode : public IdealControlledCameraMode {
    RK_CLASS(TargetCameraMode, IdealControlledCameraMode, CT_TARGET_CAMERA_MODE, Creatable{}, OwnHandlers{},
             SeenAs{"CameraMode"})

    explicit TargetCameraMode(std::int32_t id = 0);

    bool IsValid() const override { return GetAttrIDObject("Source") && GetAttrIDObject("Target"); }
    void SetAttrID(AttributeName attribute, std::int32_t id) override;
    void Activate() override;
    void Reset() override; // ends a glide
    void Rotate(const NiMatrix3&) override {}
    void Zoom(float amount) override { ZoomDistance(amount); }
    const ObjectClass* GetPivot() const override { return GetAttrIDObject("Source"); }

protected:
    NiPoint3 GetIdealPosition() override;
    void GetIdealRotation(NiPoint3& forward, NiPoint3& up) override;

private:
    NiPoint3 GetLookOffset(const ObjectClass& target); // along the world's axes
    float GetRaise(const ObjectClass& source, const ObjectClass& target, const NiPoint3& toTarget) const;
};
