#pragma once

#include "world/cameras/CameraMode.h"

// Moves the camera according to where it looks, as a seated person leans out to look behind. The mode does not turn
// the camera itself.
//
//   "Forward", "Right"                 span the plane in which the look angle is measured, from "Forward"
//   "BasePosition"                     the position up to a look angle of "StartMoveAngle" radians
//   "Movement"                         is added gradually until the angle reaches "EndMoveAngle"
class PlaceByDirectionMode : public CameraMode {
    RK_CLASS(PlaceByDirectionMode, CameraMode, CT_PLACE_BY_DIRECTION_MODE, Creatable{}, OwnHandlers{},
             SeenAs{"CameraMode"})

    explicit PlaceByDirectionMode(std::int32_t id = 0);

    void Update() override;

    // The position at which this mode leaves the camera when it looks at the point from there.
    NiPoint3 ComputePlacement(const NiPoint3& point) const;
    std::optional<NiPoint3> GetPlaceToLookAt(const NiPoint3& point) const override { return ComputePlacement(point); }

private:
    std::optional<float> GetLookAngle(const NiPoint3& direction) const; // 0 to pi; none when it is normal to the plane
    NiPoint3 GetPositionForAngle(float angle) const;
};
