#pragma once

#include "engine/math/NiPoint3.h"

// The build that all figures share: the places of the joints on the right side, and the numbers of the bones.
namespace joints {

inline constexpr NiPoint3 SHOULDER{7.3f, 0, 56.8f}, ELBOW{11.7f, -0.4f, 46.4f}, WRIST{15.2f, 1.0f, 37.2f};
inline constexpr NiPoint3 HIP{3.9f, 0, 37}, KNEE{4.5f, 0.4f, 20.5f}, ANKLE{4.9f, -0.8f, 4};

enum Bone {
    ROOT,
    PELVIS,
    SPINE,
    SPINE1,
    NECK,
    HEAD,
    JAW,
    L_CLAVICLE,
    L_UPPER_ARM,
    L_FOREARM,
    L_HAND,
    R_CLAVICLE,
    R_UPPER_ARM,
    R_FOREARM,
    R_HAND,
    L_THIGH,
    L_CALF,
    L_FOOT,
    R_THIGH,
    R_CALF,
    R_FOOT
};

} // namespace joints
