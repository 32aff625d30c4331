#include "bridge/crew/BoneStateController.h"

#include "engine/objects/NiCloneMap.h"
#include "engine/scene/NiAVObject.h"

void BoneStateController::Start(float time)
{
    Withdraw();
    RKAdditiveController::Start(time);
    Schedule(0, 0);
    stateTime = 0;
    lastTime = time;
}

void BoneStateController::Schedule(std::size_t state, float delay_)
{
    current = state;
    delay = delay_;
    isDone = false;
}

void BoneStateController::Update(float time)
{
    NiAVObject* const bone = GetTargetObject();
    if (!IsActive() || !bone)
        return;
    const float dt = time - std::exchange(lastTime, time);
    if (dt < 0)
        return;
    if (delay <= 0)
        return Advance(*bone, dt);
    if ((delay -= dt) <= 0)
        delay = stateTime = 0;
}

void BoneStateController::Advance(NiAVObject& bone, float dt)
{
    if (current >= states.size() || states[current].empty())
        return;
    const State& keys = states[current];
    if ((stateTime += dt) > keys.back().time) {
        stateTime = keys.back().time;
        isDone = true;
    }
    if (bone.GetRotation() != lastWritten)
        ownPose = bone.GetRotation();
    std::size_t hint = 0;
    lastWritten = NiValueAt(keys, stateTime, hint).ToMatrix() * ownPose;
    bone.SetRotation(lastWritten);
}

void BoneStateController::Withdraw()
{
    if (NiAVObject* bone = GetTargetObject(); bone && bone->GetRotation() == lastWritten)
        bone->SetRotation(lastWritten = ownPose);
}

void BoneStateController::CopyMembers(const BoneStateController& original, NiCloneMap& copies)
{
    RKAdditiveController::CopyMembers(original, copies);
    states = original.states;
    current = original.current;
    delay = original.delay, stateTime = original.stateTime, lastTime = original.lastTime;
    isDone = original.isDone;
    ownPose = original.ownPose, lastWritten = original.lastWritten;
}

NI_CREATE_CLONE(BoneStateController)
