#pragma once

#include "world/cameras/IdealControlledCameraMode.h"

// Follows "Target" with a lag, from a direction that is fixed in the target's own frame. Rotating the camera orbits it
// around the target.
//
//   "Distance"           in target radii; zooming keeps it within "MinimumDistance" and "MaximumDistance"
//   "ViewTargetOffset"   the point looked at, in the target's frame and in target radii
//   "DefaultPosition"    the direction from the target to the camera after `Reset`; setting it resets
class ChaseCameraMode : public IdealControlledCameraMode {
    RK_CLASS(ChaseCameraMode, IdealControlledCameraMode, CT_CHASE_CAMERA_MODE, Creatable{}, OwnHandlers{},
             SeenAs{"CameraMode"})

    explicit ChaseCameraMode(std::int32_t id = 0);

    bool IsValid() const override { return GetAttrIDObject("Target"); }
    void SetAttrPoint(AttributeName attribute, const NiPoint3& value) override;
    void Reset() override;
    void Rotate(const NiMatrix3& rotation) override;
    void Zoom(float amount) override { ZoomDistance(amount); }
    const ObjectClass* GetPivot() const override { return GetAttrIDObject("Target"); }

    void Fields(Record& record) override;

protected:
    NiPoint3 GetIdealPosition() override;
    void GetIdealRotation(NiPoint3& forward, NiPoint3& up) override;

private:
    NiPoint3 direction; // unit vector from the target to the camera, in the target's frame
};
