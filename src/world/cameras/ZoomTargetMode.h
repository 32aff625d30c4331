#pragma once

#include "world/cameras/IdealControlledCameraMode.h"

// A close view of "Target" from the side on which "Source" is.
//
// The view gives nothing away: it stays outside a nebula that hides the target, and it stays at the source if the
// target is a placement or the player's sensors have not identified it. A sun cannot be viewed.
//
//   "Distance"   in target radii; zooming keeps it within "MinimumDistance" and "MaximumDistance"
class ZoomTargetMode : public IdealControlledCameraMode {
    RK_CLASS(ZoomTargetMode, IdealControlledCameraMode, CT_ZOOM_TARGET_MODE, Creatable{}, OwnHandlers{},
             SeenAs{"CameraMode"})

    explicit ZoomTargetMode(std::int32_t id = 0);

    bool IsValid() const override;
    void Zoom(float amount) override { ZoomDistance(amount); }

protected:
    NiPoint3 GetIdealPosition() override;
    void GetIdealRotation(NiPoint3& forward, NiPoint3& up) override;

private:
    static float GetNebulaClearance(const ObjectClass& source, const ObjectClass& target);
};
