#pragma once

#include "engine/scene/NiNode.h"

#include <cstdint>

// The interface that actions use on the root node of an animated model.
//
// Animations start at a game time and are blended into the current pose, except by `UseAnimation`. All functions return
// whether the animation is now running.
class AnimatedNode : public NiNode {
    NI_CLASS(AnimatedNode, NiNode)

    // Called exactly once for every start that succeeded: when the animation has ended, when another one takes its
    // place, or when the node dies. Only the same argument starting again replaces the call without making it.
    struct End {
        void (*call)(std::int32_t argument) = nullptr;
        std::int32_t argument = 0;
        friend bool operator==(const End&, const End&) = default;
    };

    virtual void SetBlendTime(float seconds) = 0;
    virtual bool UseAnimation(const char* name, bool isExclusive, float start, const End& end) = 0;
    virtual bool SetExclusiveAnimation(const char* name, float start, bool isLooping, const End& end) = 0;
    virtual bool SetNonExclusiveAnimation(const char* name, float start, bool isLooping, const End& end) = 0;
    virtual bool SetExclusiveAnimationUseDefault(const char* name, float start, bool isLooping, const End& end) = 0;
    virtual void UseAnimationPosition(const char* name) = 0; // the pose of its first frame
};
