#pragma once

#include "world/cameras/IdealControlledCameraMode.h"

class PhysicsObjectClass;

// Rides behind the torpedo that "Target" has just fired, and holds its last view for a while when that is gone. Until
// a torpedo is fired, and after the hold, the mode is not valid.
//
//   "MainTorp"            the torpedo; the mode listens for shots from its construction on
//   "StartDistance"       world units behind a new torpedo; scripts may change "CurrentDistance" on the way
//   "DelayAfterTorpGone"  seconds of the hold
class TorpCameraMode : public IdealControlledCameraMode {
    RK_CLASS(TorpCameraMode, IdealControlledCameraMode, CT_TORP_CAMERA_MODE, Creatable{}, OwnHandlers{},
             SeenAs{"CameraMode"})

    explicit TorpCameraMode(std::int32_t id = 0);

    bool IsValid() const override;
    void Update() override;

    static ClassHandlers Handlers();

protected:
    NiPoint3 GetIdealPosition() override;
    void GetIdealRotation(NiPoint3& forward, NiPoint3& up) override;

private:
    PhysicsObjectClass* GetTorpedo() const;
    void TorpFired(RKEvent* event);
};
