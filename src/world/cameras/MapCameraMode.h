#pragma once

#include "world/cameras/IdealControlledCameraMode.h"

// Orbits "Target" in world space, without lag and whichever way the target turns. It starts on the side on which the
// camera is when the mode is activated.
//
//   "Distance"   in world units; zooming keeps it within "MinimumDistance" and "MaximumDistance"
class MapCameraMode : public IdealControlledCameraMode {
    RK_CLASS(MapCameraMode, IdealControlledCameraMode, CT_MAP_CAMERA_MODE, Creatable{}, OwnHandlers{},
             SeenAs{"CameraMode"})

    explicit MapCameraMode(std::int32_t id = 0);

    bool IsValid() const override { return GetAttrIDObject("Target"); }
    void Activate() override;
    void Rotate(const NiMatrix3& rotation) override { direction = (rotation * direction).Unitized(); }
    void Zoom(float amount) override { ZoomDistance(amount); }
    const ObjectClass* GetPivot() const override { return GetAttrIDObject("Target"); }

    void Fields(Record& record) override;

protected:
    NiPoint3 GetIdealPosition() override;
    void GetIdealRotation(NiPoint3& forward, NiPoint3& up) override;

private:
    NiPoint3 direction; // unit vector from the target to the camera
};
