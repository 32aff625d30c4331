#pragma once

#include "engine/math/NiQuaternion.h"
#include "tools/models/PoseTable.h"

#include <optional>

// What a pose does to one bone, relative to its parent. What it leaves alone is empty.
struct BonePose {
    std::optional<NiQuaternion> rotation;
    std::optional<NiPoint3> translation;
};

// Turns the channels of a pose into transforms, one for each bone of the skeleton. Legs and arms are solved by two-bone
// inverse kinematics, and the hips sink as far as the legs need to reach the ground.
std::vector<BonePose> SolvePose(const PoseTable::Pose& pose);
