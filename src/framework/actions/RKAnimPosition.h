/*
 * An instant action that holds a node and an animation name, and can be found by its node when
 * that is about to go.
 */
#pragma once

#include "framework/actions/AnimatedNode.h"
#include "framework/actions/RKAction.h"
#include "framework/objects/SavedPointer.h"
#include "framework/texts/OptionalText.h"

// Puts a model where an animation begins, and is over at once.
class RKAnimPosition : public RKAction {
    RK_CLASS(RKAnimPosition, RKAction, CT_RK_ANIM_POSITION, Creatable{})
    explicit RKAnimPosition(std::int32_t id = 0) : RKAction(id) {}
    RKAnimPosition(AnimatedNode* node_, const char* name_);

    // Ends the action, so a plain pointer to it is not valid afterwards.
    void Play() override;
    bool IsTargeting(const NiObject* object) const override { return node == object; }

    void Fields(Record& record) override;

private:
    SavedPointer<AnimatedNode> node;
    OptionalText name;
};
