#pragma once

#include "framework/actions/AnimatedNode.h"
#include "framework/actions/RKTimedAction.h"
#include "framework/objects/SavedPointer.h"
#include "framework/texts/OptionalText.h"

#include <optional>

// Plays an animation on a model and is over when that has ended. With a loop it ends after its duration, which is the
// animation's length until it is set. An animation that is not loaded is over at once; one without length never ends.
class RKAnimAction : public RKTimedAction {
    RK_CLASS(RKAnimAction, RKTimedAction, CT_RK_ANIM_ACTION, Creatable{})
    explicit RKAnimAction(std::int32_t id = 0) : RKTimedAction(id) {}
    RKAnimAction(AnimatedNode* node_, const char* name_, bool isExclusive_ = true, bool isLooping_ = true,
                 bool useDefault_ = false, bool blend_ = true);

    void Play() override;
    void Restart(float elapsed) override;
    void Skip() override { Completed(); }
    void ResumeAfterLoad(float elapsed) override;
    bool IsTargeting(const NiObject* object) const override { return node == object; }

    void Fields(Record& record) override;

private:
    std::optional<float> GetLength() const; // seconds; none when the animation is not loaded
    bool Start();

    SavedPointer<AnimatedNode> node;
    OptionalText name;
    bool isExclusive = true; // ends what the model plays
    bool useDefault = false; // takes the animation that stands in for it
    bool isLooping = true;
    bool blend = true; // into the present pose
};
