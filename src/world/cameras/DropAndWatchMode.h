#pragma once

#include "world/cameras/CameraMode.h"

// Drops the camera beside the course of "Target" and watches it fly past. When the target has gone too far, the camera
// is dropped again. While the target is almost at rest, the camera slowly orbits it.
//
//   "AnticipationTime"                seconds for which the target's motion is predicted
//   "ForwardOffset", "SideOffset"     the drop point relative to the predicted position, in target radii
//   "RangeAngle1" to "RangeAngle4"    if all are set: two ranges, in degrees, for the sideways and the vertical angle
//   "AxisAvoidAngles"                 otherwise: how many degrees the angles stay away from 90 and 270
//   "AwayDistanceFactor"              the next drop comes at this multiple of the distance at the last one
//   "SlowSpeedThreshold", "SlowRotationThreshold"   below both, the orbit speeds up; otherwise it slows down
//   "RotateSpeedAccel", "MaxRotateSpeed"            of the orbit, in radians and seconds
//
// The mode keeps its state in "AwayDistance" and "RotateSpeed".
class DropAndWatchMode : public CameraMode {
    RK_CLASS(DropAndWatchMode, CameraMode, CT_DROP_AND_WATCH_MODE, Creatable{}, OwnHandlers{}, SeenAs{"CameraMode"})

    explicit DropAndWatchMode(std::int32_t id = 0);

    bool IsValid() const override { return GetAttrIDObject("Target"); }
    void Activate() override; // makes the next update drop the camera
    void Update() override;
    void Rotate(const NiMatrix3&) override {}

private:
    struct DropAngles {
        float sideways, vertical; // radians
    };

    void Drop(CameraObjectClass& camera, ObjectClass& target);
    DropAngles DrawAngles() const;
    void Orbit(CameraObjectClass& camera, ObjectClass& target);
};
