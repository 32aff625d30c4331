#pragma once

#include "world/cameras/CameraMode.h"

class Waypoint;

// Puts the camera on the placement "Source". If that is a waypoint, the camera rides along its path and stays at the
// end. It looks at "Target" or, without one, the way the placement points.
//
//   "PathSpeedScale"      path segments per second
//   "TimeAlongPath"       0 to 1 on the segment that starts at "Source"; setting "Source" resets it
//   "TargetOffsetWorld"   the point looked at, relative to the target and along the world's axes
class PlacementWatchMode : public CameraMode {
    RK_CLASS(PlacementWatchMode, CameraMode, CT_PLACEMENT_WATCH_MODE, Creatable{}, OwnHandlers{}, SeenAs{"CameraMode"})

    explicit PlacementWatchMode(std::int32_t id = 0);

    bool IsValid() const override { return GetAttrIDObject("Source"); }
    void SetAttrID(AttributeName attribute, std::int32_t id) override;
    void Update() override;
    void Rotate(const NiMatrix3&) override {}

private:
    struct Viewpoint {
        NiPoint3 position, up;
    };
    Viewpoint FollowPath(const Waypoint& start);
};
