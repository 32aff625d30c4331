#pragma once

#include "world/cameras/CameraMode.h"

// Fixes the camera to "Target". The points "Position", "Forward" and "Up" are given in the target's own frame. The
// position is scaled with the target; the two directions are used as they are and should be perpendicular unit vectors.
// "PositionInRadii" is added to the position, and follows the target's size.
class LockedPositionMode : public CameraMode {
    RK_CLASS(LockedPositionMode, CameraMode, CT_LOCKED_POSITION_MODE, Creatable{}, OwnHandlers{}, SeenAs{"CameraMode"})

    explicit LockedPositionMode(std::int32_t id = 0);

    bool IsValid() const override { return GetAttrIDObject("Target"); }
    void Update() override;
    void Rotate(const NiMatrix3&) override {}
};
