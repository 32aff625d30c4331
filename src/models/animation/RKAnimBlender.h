#pragma once

#include "framework/actions/AnimatedNode.h"
#include "models/animation/RKAnimChannel.h"

#include <string>

class RKAnimation;

// Plays one animation at a time on the tree below its target, directly or after a short blend from the current pose.
//
// An exclusive animation controls the whole model, and RKAnimNode stops the others first. A non-exclusive one takes
// over only the nodes that it moves, and keeps them until the other blender starts again.
//
// After a blend the animation continues from the key time that the blend has reached. A node keeps its last pose when
// its animation has ended.
class RKAnimBlender : public NiTimeController {
    NI_CLASS(RKAnimBlender, NiTimeController)

    static constexpr float DEFAULT_BLEND_TIME = 0.34f; // seconds
    static constexpr float BLEND_KEYS_A_SECOND = 15;
    using End = AnimatedNode::End;

    RKAnimBlender() { Reset(); }
    ~RKAnimBlender() override; // makes a pending end callback

    // -- What the next start does -------------------------------------------------------------------------------------

    void Reset(); // blends into an exclusive animation, once
    void SetAnimationName(const char* name) { animationName = name ? name : ""; }
    void SetBlendTime(float seconds) { blendTime = seconds; }
    void SetCallback(const End& end_) { end = end_; }
    void SetBlend(bool on) { blends = on; } // off: at once
    void SetLoop(bool on) { loops = on; }
    void SetExclusive(bool on) { isExclusive = on; }
    void SetUseDefault(bool on) { usesRest = on; } // parts without keys go to the animation's rest pose

    void Start(float time) override; // nothing runs for a name that is not loaded
    bool StartNow();                 // at the present game time
    void Stop() override;            // the end callback stays pending
    void Update(float time) override;

    const std::string& GetAnimationName() const { return animationName; }
    bool IsPlaying() const { return phase != Phase::IDLE; }
    bool IsBlending() const { return IsPlaying() && HasParts(); }
    bool IsUnused() const; // idle since an earlier game time, with no callback pending
    End TakeCallback() { return std::exchange(end, {}); }

    // -- What the animation manager does with an animation that it has found ------------------------------------------

    void Play(const RKAnimation& animation, bool exclusive, float time, float keyTime);
    void Blend(const RKAnimation& animation, float time, float seconds, bool loop, bool exclusive, bool useRest);
    void TakeRest(const RKAnimation& animation);
    void TakeFirstKeys(const RKAnimation& animation);

    NiPointer<NiObject> CreateClone(NiCloneMap& copies) const override;
    void PostClone(const NiCloneMap& copies) override;

protected:
    void CopyMembers(const RKAnimBlender& original, NiCloneMap& copies);

private:
    enum class Phase { IDLE, BLENDING, PLAYING };

    void Begin(const RKAnimation& animation, Phase phase_, float start, float seconds);
    void MatchChannels();
    void MatchChannelsBelow(NiAVObject& part, std::size_t& matched);
    void Own(RKAnimChannel& channel);
    void StopChannelInOthers(const NiAVObject& part);
    bool HasParts() const;
    bool PlayOn();
    void Finish(float time);
    void CallEnd();

    std::vector<RKAnimChannel> channels; // in the tree's order
    std::string animationName;
    float blendTime;
    bool blends, loops, isExclusive, usesRest;
    End end;

    Phase phase = Phase::IDLE;
    // Key time 0 of the animation, and how long it or its blend lasts from there.
    float segmentStart = 0, segmentLength = 0;
    float lastUse = 0;                       // game time of the last start or stop
    const RKAnimBlender* original = nullptr; // while a tree is copied
};
