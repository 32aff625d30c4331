#pragma once

#include "world/cameras/CameraMode.h"

// The base of modes that compute an ideal position and rotation for the camera in every frame.
//
// When such a mode becomes current, the camera flies to the ideal along a path and turns toward it in a sweep. Both
// keep following the ideal while it moves. After that the camera is held there.
//
//   "SweepTime"          seconds for the flight; 0 snaps at once
//   "PositionThreshold"  the camera does not fly if the squared distance is at most this ...
//   "DotThreshold"       ... and the dot products of the forward and of the up vectors are at least this
//   "MaxUpAngleChange"   radians per second that the up vector may turn while the camera is held; 0 or less: no limit
class IdealControlledCameraMode : public CameraMode {
    RK_CLASS(IdealControlledCameraMode, CameraMode, CT_IDEAL_CONTROLLED_CAMERA_MODE, Creatable{}, OwnHandlers{},
             SeenAs{"CameraMode"})

    explicit IdealControlledCameraMode(std::int32_t id = 0);

    void Activate() override;
    void Update() override;
    void SnapToIdealPosition() override;
    void UpdateTransitionPath(BezierCurve& path) override;
    void GetDesiredOrientation(NiPoint3& forward, NiPoint3& up) override;

    void Fields(Record& record) override;

protected:
    // Both are only called while the mode has a camera.
    virtual NiPoint3 GetIdealPosition() { return {}; }
    // Receives the camera's current vectors and may leave them as they are.
    virtual void GetIdealRotation(NiPoint3& /*forward*/, NiPoint3& /*up*/) {}

    void StartSweep(); // starts the flight from where the camera is
    // Changes "Distance" within "MinimumDistance" and "MaximumDistance", for modes that have these attributes.
    void ZoomDistance(float amount);

    // The unit vector closest to `up` that is perpendicular to `forward`, or zero if the two are parallel.
    static NiPoint3 UpAcross(const NiPoint3& forward, const NiPoint3& up)
    {
        return forward.Cross(up).Cross(forward).Unitized();
    }
    // Tells a unit vector from the zero vector that normalizing a degenerate one gives.
    static bool IsDirection(const NiPoint3& vector) { return vector.SqrLength() >= 0.5f; }

private:
    static IdealControlledCameraMode* AsPathSource(RKObject* object); // null unless it can compute an ideal
    bool HoldWithUpLimit(CameraObjectClass& camera);
    void ForgetSweepStart();

    bool placed = false; // the camera has reached the ideal since the mode was activated
};
