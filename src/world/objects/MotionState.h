#pragma once

#include "engine/math/NiMatrix3.h"

#include <cstdint>

// A body's angular motion. All vectors are rotation vectors (see Turn.h), in radians and seconds.
struct Spin {
    // In whose frame the axis and the accelerations are given.
    enum DirectionType : std::int32_t { MODEL_SPACE, WORLD_SPACE };

    NiPoint3 acceleration, target; // now, and at the end of the ramp
    NiPoint3 axis = NiPoint3::UNIT_X;
    float speed = 0;
    float rampTime = 0; // seconds left until the target is reached; 0: the acceleration holds for one step
    DirectionType directionType = MODEL_SPACE;

    NiPoint3 GetVelocity() const { return axis * speed; }
    void SetVelocity(const NiPoint3& velocity);
};

// Rigid-body state and its integration. It holds all that a step needs, so a copy can be stepped ahead for prediction.
struct MotionState {
    NiMatrix3 rotation = NiMatrix3::Identity(); // relative to the parent, like the translation
    NiPoint3 translation, velocity, acceleration;
    Spin spin;
    NiMatrix3 parentRotation = NiMatrix3::Identity(); // in world space

    void Step(float dt); // integrates over `dt` seconds; nothing happens for 0

private:
    void TurnBy(float dt);
};
