#pragma once

#include "engine/animation/NiTimeController.h"

// Base class of controllers that add a motion on top of a node's keyframe animation. A blend must start from the pose
// without that motion, or the motion would count twice.
class RKAdditiveController : public NiTimeController {
    NI_CLASS(RKAdditiveController, NiTimeController)

    // Takes the motion off the node until the next update.
    virtual void Withdraw() = 0;
};
