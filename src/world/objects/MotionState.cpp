/*
 * Moves a rigid body forward by one time step. Translation follows a constant acceleration, while
 * the angular acceleration changes linearly from its present value to the target over the ramp.
 * TurnBy integrates one such linear stretch, so Step calls it twice when the ramp ends inside the
 * step.
 */
#include "world/objects/MotionState.h"

#include "framework/math/Turn.h"

void Spin::SetVelocity(const NiPoint3& velocity)
{
    speed = velocity.Length();
    axis = speed > 0 ? velocity / speed : NiPoint3();
}

void MotionState::Step(float dt)
{
    if (!(dt > 0))
        return;
    translation += velocity * dt + acceleration * (dt * dt * 0.5f);
    velocity += acceleration * dt;

    // With 0.2 s of ramp left and a step of 0.5 s, the body turns for 0.2 s under the ramp, then
    // for 0.3 s at constant speed.
    if (const float ramp = spin.rampTime; ramp > 0 && dt > ramp) {
        TurnBy(ramp);
        dt -= ramp;
    }
    TurnBy(dt);
}

void MotionState::TurnBy(float dt)
{
    constexpr float rampEnd = 1e-16f;

    const NiPoint3 begin = spin.acceleration;
    const float left = spin.rampTime;
    const NiPoint3 end = left > 0 ? (spin.target * dt + begin * (left - dt)) / left : begin;
    const NiPoint3 velocityBefore = spin.GetVelocity();
    const NiPoint3 turn = (velocityBefore + (begin * 0.5f + (end - begin) / 6.0f) * dt) * dt;
    if (turn != NiPoint3::ZERO) {
        const NiMatrix3 step = Turn::ToMatrix(turn);
        rotation = spin.directionType == Spin::MODEL_SPACE
                       ? rotation * step
                       : parentRotation.Transpose() * (step * (parentRotation * rotation));
        rotation.Reorthogonalize(); // or rounding stretches the hull within hours
    }

    if (begin != NiPoint3::ZERO || end != NiPoint3::ZERO)
        spin.SetVelocity(velocityBefore + (begin + end) * (dt * 0.5f));
    spin.acceleration = end;
    spin.rampTime = left - dt;
    if (spin.rampTime < rampEnd) {
        spin.acceleration = spin.target = {};
        spin.rampTime = 0;
    }
}
