/*
 * Adds small keyed rotations to a bone that other animation may also be moving. The controller
 * turns absolute times into steps and hands them to BoneStates, which remembers both the bone's
 * own rotation and the one it wrote last. Comparing the bone with the latter shows whether
 * somebody else has moved it since.
 */
#include "bridge/crew/BoneStateController.h"

#include "engine/objects/NiCloneMap.h"
#include "engine/scene/NiAVObject.h"

#include <utility>

// -- The states -------------------------------------------------------------------------------------------------------

void BoneStates::Restart()
{
    Schedule(0, 0);
    // Schedule resets the time only by way of a delay, so a restart without one must do it here.
    time = 0;
}

void BoneStates::Schedule(std::size_t state, float delay_)
{
    current = state;
    delay = delay_;
    isDone = false;
}

void BoneStates::Advance(NiAVObject& bone, float dt)
{
    if (dt < 0 || current >= states.size() || states[current].empty())
        return;
    if (delay > 0) {
        // What is left of the step is dropped: the state begins at time 0 in the next call.
        if ((delay -= dt) <= 0)
            delay = time = 0;
        return;
    }
    const State& keys = states[current];
    if ((time += dt) > keys.back().time) {
        time = keys.back().time;
        isDone = true;
    }
    // If the bone still holds our rotation, the old base stays. About one axis, a base of 30
    // degrees with a motion of 5 gives 35; when the motion grows to 6, the result is 36, not 41.
    if (bone.GetRotation() != lastWritten)
        ownPose = bone.GetRotation();
    std::size_t hint = 0;
    lastWritten = NiValueAt(keys, time, hint).ToMatrix() * ownPose;
    bone.SetRotation(lastWritten);
}

void BoneStates::Withdraw(NiAVObject& bone)
{
    // A rotation written by somebody else is left alone. Recording the base as last written keeps
    // the next Advance from taking it for a new pose.
    if (bone.GetRotation() == lastWritten)
        bone.SetRotation(lastWritten = ownPose);
}

// -- The controller ---------------------------------------------------------------------------------------------------

void BoneStateController::Start(float time)
{
    RKAdditiveController::Start(time);
    states.Restart();
    lastTime = time;
}

void BoneStateController::Update(float time)
{
    // The time is stored even if it ran backwards; Advance ignores that negative step, and the
    // next one counts from the new time.
    if (NiAVObject* bone = GetTargetObject(); bone && IsActive())
        states.Advance(*bone, time - std::exchange(lastTime, time));
}

void BoneStateController::Withdraw()
{
    if (NiAVObject* bone = GetTargetObject())
        states.Withdraw(*bone);
}

void BoneStateController::CopyMembers(const BoneStateController& original, NiCloneMap& copies)
{
    RKAdditiveController::CopyMembers(original, copies);
    states = original.states;
    lastTime = original.lastTime;
}

NI_CREATE_CLONE(BoneStateController)
