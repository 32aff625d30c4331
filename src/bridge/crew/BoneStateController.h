#pragma once

#include "engine/math/NiMatrix3.h"
#include "models/animation/RKAdditiveController.h"

#include <vector>

// Plays small rotations ("states") on one bone, on top of whatever keyframe animation moves it. A state plays once and
// holds its last key; the owner then chooses the next one.
//
// The motion never accumulates: the controller keeps the pose that it found, and takes a new one only when somebody
// else has written the bone. `SetTarget` puts it last in the bone's chain, so it runs after the keyframe controller.
class BoneStateController : public RKAdditiveController {
    NI_CLASS(BoneStateController, RKAdditiveController)

    using State = std::vector<NiRotKey>; // at least two keys, in rising order

    explicit BoneStateController(std::vector<State> states_ = {}) : states(std::move(states_)) {}

    void Start(float time) override; // with the first state
    void Update(float time) override;
    void Withdraw() override;

    std::size_t GetStateCount() const { return states.size(); }
    bool IsDone() const { return isDone; }
    // The state starts over when the delay, in seconds, has run out. Without a delay it is done again at once.
    void Schedule(std::size_t state, float delay_);

    NiPointer<NiObject> CreateClone(NiCloneMap& copies) const override;

protected:
    void CopyMembers(const BoneStateController& original, NiCloneMap& copies);

private:
    void Advance(NiAVObject& bone, float dt);

    std::vector<State> states;
    std::size_t current = 0;
    float delay = 0, stateTime = 0, lastTime = 0; // seconds
    bool isDone = false;
    NiMatrix3 ownPose = NiMatrix3::Identity();     // the bone's rotation without the motion
    NiMatrix3 lastWritten = NiMatrix3::Identity(); // and with it
};
