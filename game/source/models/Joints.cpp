/*
 * Builds the table of bones once, before main runs. A bone names its parent by a number from the
 * enum Bone, which is that parent's place in this list, so the two must keep the same order; the
 * root alone has -1. Each parent also stands before its children.
 */
#include "game/source/models/Joints.h"

#include "tools/models/FigureSource.h"

// The names are those that the program looks for.
const std::vector<BoneSource> skeleton = [] {
    using namespace joints;
    // Only right-hand joints are stored; this mirrors them, so SHOULDER at x = 7.3 becomes -7.3.
    // Hands, feet and clavicles are written out twice.
    const auto left = [](const NiPoint3& p) { return NiPoint3(-p.x, p.y, p.z); };
    return std::vector<BoneSource>{
        {"Bip01", -1, {0, 0, 0}, {0, 0, 0}},
        {"Bip01 Pelvis", ROOT, {0, 0, 38}, {0, 0, 41}},
        {"Bip01 Spine", PELVIS, {0, 0, 42}, {0, 0, 48}},
        {"Bip01 Spine1", SPINE, {0, 0, 49}, {0, 0, 57}},
        {"Bip01 Neck", SPINE1, {0, -0.4f, 59.5f}, {0, 0, 62}},
        {"Bip01 Head", NECK, {0, 0, 63}, {0, 0.5f, 70}},
        {"Bip01 Jaw", HEAD, {0, 0.8f, 65.4f}, {0, 4, 63.6f}},
        {"Bip01 L Clavicle", SPINE1, {-2, 0, 58}, {-6, 0, 58}},
        {"Bip01 L UpperArm", L_CLAVICLE, left(SHOULDER), left(ELBOW)},
        {"Bip01 L Forearm", L_UPPER_ARM, left(ELBOW), left(WRIST)},
        {"Bip01 L Hand", L_FOREARM, left(WRIST), {-17, 2, 32}},
        {"Bip01 R Clavicle", SPINE1, {2, 0, 58}, {6, 0, 58}},
        {"Bip01 R UpperArm", R_CLAVICLE, SHOULDER, ELBOW},
        {"Bip01 R Forearm", R_UPPER_ARM, ELBOW, WRIST},
        {"Bip01 R Hand", R_FOREARM, WRIST, {17, 2, 32}},
        {"Bip01 L Thigh", PELVIS, left(HIP), left(KNEE)},
        {"Bip01 L Calf", L_THIGH, left(KNEE), left(ANKLE)},
        {"Bip01 L Foot", L_CALF, left(ANKLE), {-5.3f, 6, 1}},
        {"Bip01 R Thigh", PELVIS, HIP, KNEE},
        {"Bip01 R Calf", R_THIGH, KNEE, ANKLE},
        {"Bip01 R Foot", R_CALF, ANKLE, {5.3f, 6, 1}},
    };
}();
