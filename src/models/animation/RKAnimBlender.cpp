/*
 * Drives the controllers below a target with the keys of one animation and watches when its time
 * is up. Start asks the animation manager, which hands a loaded animation back through Blend or
 * Play; these match the channels to the tree, claim the parts that the animation uses and set the
 * segment. The controllers then move the parts by themselves, while Update compares the time with
 * the segment and goes from blend to animation, into another round, or to the end. Channels that
 * this blender does not own may be in use by another one, so stopping leaves them alone.
 */
#include "models/animation/RKAnimBlender.h"

#include "engine/objects/NiCloneMap.h"
#include "framework/GameClock.h"
#include "models/animation/RKAnimNode.h"
#include "models/animation/RKAnimationManagerClass.h"

#include <algorithm>
#include <cmath>

RKAnimBlender::~RKAnimBlender() { CallEnd(); }

void RKAnimBlender::Reset()
{
    animationName.clear();
    blendTime = DEFAULT_BLEND_TIME;
    blends = isExclusive = true;
    loops = usesRest = false;
    end = {};
    lastUse = gameClock.gameTime;
}

// The comparison is strict, so a blender stopped at the present game time stays in use until the
// clock has moved on.
bool RKAnimBlender::IsUnused() const { return !IsPlaying() && !end.call && lastUse < gameClock.gameTime; }

// The end callback is made once, and may do anything.
void RKAnimBlender::CallEnd()
{
    // The callback is taken out before the call. One that sets a new callback here does not have
    // it wiped afterwards, and a second call finds nothing. Without an argument it is dropped
    // unmade.
    if (const End ended = TakeCallback(); ended.call && ended.argument)
        ended.call(ended.argument);
}

// -- Start and stop ---------------------------------------------------------------------------------------------------

bool RKAnimBlender::StartNow()
{
    Start(gameClock.gameTime);
    return IsPlaying();
}

void RKAnimBlender::Start(float time)
{
    // Releases the parts of the previous animation. The callback stays, as it was set for the
    // start that follows.
    Stop();
    const bool started = blends ? g_kAnimationManager.BlendAnimation(*this, time, blendTime, loops, isExclusive,
                                                                     usesRest, animationName.c_str())
                                : g_kAnimationManager.UseAnimation(*this, animationName.c_str(), isExclusive, time, 0);
    if (started)
        NiTimeController::Start(time);
}

void RKAnimBlender::Stop()
{
    NiTimeController::Stop();
    for (RKAnimChannel& channel : channels)
        if (channel.isOwned)
            channel.Release();
    phase = Phase::IDLE;
    lastUse = gameClock.gameTime;
}

void RKAnimBlender::Begin(const RKAnimation& animation, Phase phase_, float start, float seconds)
{
    // Must come before any search for tracks, which goes through the channels.
    MatchChannels();
    // PlayOn looks the animation up by this name once the blend is over.
    animationName = animation.GetName();
    phase = phase_;
    segmentStart = start;
    segmentLength = seconds;
}

void RKAnimBlender::Play(const RKAnimation& animation, bool exclusive, float time, float keyTime)
{
    // Starting at time 10 from key time 2 puts key time 0 at 8, so an animation of 5 seconds ends
    // at 13.
    Begin(animation, Phase::PLAYING, time - keyTime, animation.GetLength());
    isExclusive = exclusive;
    for (RKAnimChannel& channel : channels)
        if (const RKAnimTrack* const track = channel.FindTrack(animation); track && track->IsUsed()) {
            Own(channel);
            channel.Play(*track, segmentStart);
        } else if (exclusive)
            channel.ReleaseToFirstKey();
}

void RKAnimBlender::Blend(const RKAnimation& animation, float time, float seconds, bool loop, bool exclusive,
                          bool useRest)
{
    constexpr float mostKeys = 900; // a script may ask for a blend of many hours

    Begin(animation, Phase::BLENDING, time, seconds);
    loops = loop, isExclusive = exclusive;
    // The default blend of 0.34 seconds gives 5.1, cut to 5 keys. Clamping comes before the
    // conversion, so a huge time cannot overflow the integer.
    const int keys = static_cast<int>(std::clamp(blendTime * BLEND_KEYS_A_SECOND, 0.0f, mostKeys));
    for (RKAnimChannel& channel : channels)
        if (const RKAnimTrack* const track = channel.FindTrack(animation);
            track && (track->IsUsed() || (useRest && track->keys))) {
            Own(channel);
            channel.Blend(*track, time, seconds, keys, useRest);
        } else if (exclusive)
            channel.ReleaseToFirstKey();
}

void RKAnimBlender::TakeRest(const RKAnimation& animation)
{
    MatchChannels();
    for (RKAnimChannel& channel : channels)
        channel.TakeRest(channel.FindTrack(animation));
}

void RKAnimBlender::TakeFirstKeys(const RKAnimation& animation)
{
    MatchChannels();
    for (RKAnimChannel& channel : channels)
        channel.TakeFirstKeys(channel.FindTrack(animation));
}

// -- While it plays ---------------------------------------------------------------------------------------------------

void RKAnimBlender::Update(float time)
{
    if (!IsPlaying())
        return;
    if (!HasParts())
        return Finish(time);
    // The exact end still belongs to the segment, so the last key gets shown.
    if (time - segmentStart <= segmentLength)
        return;
    // Fails when the animation is no longer loaded.
    if (phase == Phase::BLENDING && !PlayOn())
        return Finish(time);
    // PlayOn has replaced the blend's length by the animation's but kept the start. After a blend
    // of 0.34 seconds, an animation of 2 seconds goes on here until 2; one shorter than the blend
    // is already over and falls through.
    if (time - segmentStart <= segmentLength)
        return;
    if (!loops)
        return Finish(time);
    // With start 10, length 2 and time 15, ceil(2.5) - 1 = 2 rounds move the start to 14. A length
    // of 0 would divide by zero, so its start stays.
    if (segmentLength > 0)
        segmentStart +=
            (std::ceil((time - segmentStart) / segmentLength) - 1) * segmentLength; // all missed rounds at once
    for (RKAnimChannel& channel : channels)
        if (channel.isOwned)
            channel.StartAt(segmentStart);
}

// After the blend, plays the animation itself on the nodes that this blender still owns.
bool RKAnimBlender::PlayOn()
{
    const RKAnimation* const animation = g_kAnimationManager.Find(animationName.c_str());
    if (!animation)
        return false;
    for (RKAnimChannel& channel : channels) {
        if (!channel.isOwned)
            continue;
        // A frame may jump past the end of the blend. This applies the last blend key first, which
        // is also the pose that a part keeps if the animation has no keys for it.
        channel.BringUpTo(segmentStart + segmentLength);
        if (const RKAnimTrack* const track = channel.FindTrack(*animation); track && track->IsUsed())
            channel.Play(*track, segmentStart);
        else
            channel.Release();
    }
    phase = Phase::PLAYING;
    segmentLength = animation->GetLength();
    return true;
}

// Becomes idle before the callback, which may start the next animation here.
void RKAnimBlender::Finish(float time)
{
    // Stop takes the keys away, so the final pose has to be applied before it.
    for (RKAnimChannel& channel : channels)
        if (channel.isOwned)
            channel.BringUpTo(time);
    Stop();
    CallEnd();
}

// -- Channels ---------------------------------------------------------------------------------------------------------

// An exclusive animation lasts as long as it does, whatever others take from it.
bool RKAnimBlender::HasParts() const
{
    return isExclusive ? !channels.empty()
                       : std::any_of(channels.begin(), channels.end(),
                                     [](const RKAnimChannel& channel) { return channel.isOwned; });
}

void RKAnimBlender::Own(RKAnimChannel& channel)
{
    // An exclusive animation skips this because the other blenders have been stopped before it
    // starts.
    if (const NiAVObject* const part = channel.GetPart(); part && !isExclusive)
        StopChannelInOthers(*part);
    channel.isOwned = true;
}

void RKAnimBlender::StopChannelInOthers(const NiAVObject& part)
{
    // Only the ownership goes. The shared controllers get their new keys from the caller, and the
    // other blender will no longer release them when it stops.
    for (const auto& controller : GetTarget()->GetControllers())
        if (auto* const other = NiDynamicCast<RKAnimBlender>(controller.Get()); other && other != this)
            for (RKAnimChannel& channel : other->channels)
                channel.isOwned &= !channel.IsFor(part);
}

// Parts may have come and gone since the last start.
void RKAnimBlender::MatchChannels()
{
    // Slots that still fit keep their channel with its blend keys and ownership. Others get a
    // fresh channel that owns nothing, and the surplus at the end is erased.
    std::size_t matched = 0;
    if (NiAVObject* const top = GetTargetObject())
        MatchChannelsBelow(*top, matched);
    channels.erase(channels.begin() + static_cast<std::ptrdiff_t>(matched), channels.end());
}

// Only children are tested for being an RKAnimNode, since the target at the top usually is one
// itself.
void RKAnimBlender::MatchChannelsBelow(NiAVObject& part, std::size_t& matched)
{
    if (RKAnimChannel::HasControllers(part)) {
        if (matched == channels.size())
            channels.emplace_back(part);
        else if (!channels[matched].IsFor(part))
            channels[matched] = RKAnimChannel(part);
        ++matched;
    }
    for (const auto& child : part.GetChildren())
        if (child && !child->IsKindOf(RKAnimNode::ms_RTTI)) // such a node animates what is below it by itself
            MatchChannelsBelow(*child, matched);
}

// -- Copies -----------------------------------------------------------------------------------------------------------

void RKAnimBlender::CopyMembers(const RKAnimBlender& from, NiCloneMap& copies)
{
    NiTimeController::CopyMembers(from, copies);
    animationName = from.animationName;
    blendTime = from.blendTime;
    blends = from.blends, loops = from.loops, isExclusive = from.isExclusive, usesRest = from.usesRest;
    phase = from.phase;
    segmentStart = from.segmentStart, segmentLength = from.segmentLength, lastUse = from.lastUse;
    // The channels cannot be copied yet, as they hold controllers of the old tree. The end
    // callback is left out and stays with the original.
    original = &from;
}

// The parts have been copied by now, slot for slot.
void RKAnimBlender::PostClone(const NiCloneMap&)
{
    MatchChannels();
    // The original matched its channels at its last start, so the counts may differ if its tree
    // has changed since.
    for (std::size_t i = 0; i < channels.size() && i < original->channels.size(); ++i)
        channels[i].CopyFrom(original->channels[i]);
    original = nullptr;
}

NI_CREATE_CLONE(RKAnimBlender)
