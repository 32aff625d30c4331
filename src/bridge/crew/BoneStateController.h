#pragma once

#include "engine/math/NiMatrix3.h"
#include "models/animation/RKAdditiveController.h"

#include <vector>

// Small rotations ("states") of one bone, and how far the current one has played. A state plays once and holds its last
// key; the owner then chooses the next one.
//
// The motion never accumulates: it is added to the pose that was found, and a new pose is taken only when somebody else
// has written the bone.
class BoneStates {
public:
    using State = std::vector<NiRotKey>; // at least two keys, in rising order

    explicit BoneStates(std::vector<State> states_ = {}) : states(std::move(states_)) {}

    std::size_t GetCount() const { return states.size(); }
    bool IsDone() const { return isDone; }
    void Restart(); // the first state, at once
    // The state starts when the delay, in seconds, has run out. Without a delay it is done again at once.
    void Schedule(std::size_t state, float delay_);

    void Advance(NiAVObject& bone, float dt);
    void Withdraw(NiAVObject& bone);

private:
    std::vector<State> states;
    std::size_t current = 0;
    float delay = 0, time = 0; // seconds
    bool isDone = false;
    NiMatrix3 ownPose = NiMatrix3::Identity();     // the bone's rotation without the motion
    NiMatrix3 lastWritten = NiMatrix3::Identity(); // and with it
};

// Plays BoneStates on its target, on top of whatever keyframe animation moves it. `SetTarget` puts it last in the
// bone's chain, so it runs after the keyframe controller.
class BoneStateController : public RKAdditiveController {
    NI_CLASS(BoneStateController, RKAdditiveController)

    explicit BoneStateController(BoneStates states_ = BoneStates()) : states(std::move(states_)) {}

    BoneStates& GetStates() { return states; }

    void Start(float time) override;
    void Update(float time) override;
    void Withdraw() override;

    NiPointer<NiObject> CreateClone(NiCloneMap& copies) const override;

protected:
    void CopyMembers(const BoneStateController& original, NiCloneMap& copies);

private:
    BoneStates states;
    float lastTime = 0;
};
