/*
 * Feeds keys to the keyframe and visibility controllers of one part. Play hands them the track's
 * own data, while Blend samples the track into a private key list that leads over from the present
 * pose. StartAt then shifts the controllers' phase so that key time 0 falls on the wanted moment,
 * and they run without further help. Releasing takes the movement keys away but leaves the part in
 * its pose. Track data is shared with other users of the animation, so only the private blend keys
 * are ever written.
 */
#include "models/animation/RKAnimChannel.h"

#include "engine/scene/NiAVObject.h"
#include "models/animation/RKAdditiveController.h"
#include "models/animation/RKAnimation.h"

static void GetReady(NiTimeController* controller)
{
    if (!controller)
        return;
    // Past its last key a controller must hold the pose. Looping is done by the blender, which
    // moves the start, so the controllers may not cycle by themselves.
    controller->SetFlags((controller->GetFlags() & ~(NiTimeController::OWN_CLOCK | NiTimeController::CYCLE)) |
                         NiTimeController::CYCLE_CLAMP | NiTimeController::ACTIVE);
    // The blender compares elapsed time directly with the animation's length, which fits only if
    // key time runs at the same speed.
    controller->SetFrequency(1);
}

RKAnimChannel::RKAnimChannel(NiAVObject& part)
    : keyframes(part.FindController<NiKeyframeController>()), visibility(part.FindController<NiVisController>())
{
    GetReady(keyframes);
    GetReady(visibility);
}

bool RKAnimChannel::HasControllers(const NiAVObject& part)
{
    return part.FindController<NiKeyframeController>() || part.FindController<NiVisController>();
}

NiAVObject* RKAnimChannel::GetPart() const
{
    // Without a keyframe controller the visibility one must exist, by the constructor's
    // precondition, so it is used unchecked.
    return keyframes ? keyframes->GetTargetObject() : visibility->GetTargetObject();
}

const RKAnimTrack* RKAnimChannel::FindTrack(const RKAnimation& animation) const
{
    const NiAVObject* const part = GetPart();
    return part ? animation.FindTrack(part->GetName()) : nullptr;
}

void RKAnimChannel::Play(const RKAnimTrack& track, float start)
{
    // A track may lack either kind of data. The null is passed on too, so that nothing of the
    // previous animation keeps running.
    if (keyframes)
        keyframes->SetData(track.keys);
    if (visibility)
        visibility->SetData(track.visibility);
    StartAt(start);
}

// The weight of the animation grows from 0 to 1, and each key starts from the one before: the first is the present
// pose.
template <class T>
static void FillBlend(std::vector<NiKey<T>>& blend, const std::vector<NiKey<T>>& keys, T value, const T* rest,
                      float seconds, int count)
{
    // The list is used again for each blend. Left empty, it gives the controller nothing to set
    // for this component.
    blend.clear();
    if (keys.empty() && !rest)
        return;
    std::size_t hint = 0;
    for (int k = 0; k < count; ++k) {
        // Five keys over 0.34 seconds get the weights 0, 0.25, 0.5, 0.75 and 1 at the times 0,
        // 0.085, 0.17, 0.255 and 0.34. A single key has weight 0, which avoids a division by zero.
        const float weight = count > 1 ? static_cast<float>(k) / static_cast<float>(count - 1) : 0,
                    time = weight * seconds;
        // From 0 towards a constant 8, those weights give 0, 2, 5, 7.25 and 8. The last weight of
        // 1 lands exactly on the animation, so it can take over without a jump.
        if (weight > 0)
            value = NiInterpolate(weight, value, keys.empty() ? *rest : NiValueAt(keys, time, hint));
        blend.push_back({time, value});
    }
}

void RKAnimChannel::Blend(const RKAnimTrack& track, float start, float seconds, int count, bool useRest)
{
    NiAVObject* const part = GetPart();
    if (keyframes && part && track.keys) {
        // Has to happen before the pose is read below.
        if (auto* const additive = part->FindController<RKAdditiveController>())
            additive->Withdraw();
        // Refilling this during a running blend does no harm, because the new blend starts from
        // the part's pose and not from the old keys.
        if (!blendKeys)
            blendKeys = new NiKeyframeData;
        const NiKeyframeData& keys = *track.keys;
        const NiQuaternion restTurn = NiQuaternion::FromMatrix(track.rest.rotation);
        // A rotation that begins later in the animation is not blended.
        const bool turnsLate = !keys.rotations.empty() && keys.rotations.front().time > 0;
        // A count of 0 leaves the list empty, so the part keeps its rotation during the blend.
        FillBlend(blendKeys->rotations, keys.rotations, NiQuaternion::FromMatrix(part->GetRotation()),
                  useRest ? &restTurn : nullptr, seconds, turnsLate ? 0 : count);
        FillBlend(blendKeys->positions, keys.positions, part->GetTranslation(),
                  useRest ? &track.rest.translation : nullptr, seconds, count);
        FillBlend(blendKeys->scales, keys.scales, part->GetScale(), useRest ? &track.rest.scale : nullptr, seconds,
                  count);
        keyframes->SetData(blendKeys);
    } else if (keyframes)
        keyframes->SetData(nullptr);
    // Visibility has nothing in between to blend, so the animation's own keys apply from the start
    // of the blend.
    if (visibility && track.visibility && !track.visibility->keys.empty())
        visibility->SetData(track.visibility);
    StartAt(start);
}

void RKAnimChannel::StartAt(float time)
{
    for (NiTimeController* const controller :
         {static_cast<NiTimeController*>(keyframes), static_cast<NiTimeController*>(visibility)})
        if (controller) {
            // Key time is the time plus the phase: started at 8, the controller reads key 2.5 at
            // time 10.5.
            controller->SetPhase(-time);
            controller->Start();
        }
}

void RKAnimChannel::BringUpTo(float time)
{
    if (keyframes)
        keyframes->Update(time);
    if (visibility)
        visibility->Update(time);
}

void RKAnimChannel::Release()
{
    isOwned = false;
    if (keyframes) {
        keyframes->SetData(nullptr);
        keyframes->Stop();
    }
    if (visibility)
        visibility->Stop();
}

void RKAnimChannel::ReleaseToFirstKey()
{
    Release();
    if (!visibility)
        return;
    // Release has left the visibility data in place, which is what makes its first key available
    // here.
    visibility->SetKeyTimes({});
    visibility->Start();
}

// -- Poses ------------------------------------------------------------------------------------------------------------

void RKAnimChannel::TakeRest(const RKAnimTrack* track)
{
    // Done even without a track. A controller still running would overwrite the rest pose at its
    // next update.
    Release();
    NiAVObject* const part = GetPart();
    if (!part || !track)
        return;
    if (keyframes && track->keys) {
        part->SetRotation(track->rest.rotation);
        part->SetTranslation(track->rest.translation);
    }
    if (visibility && track->visibility)
        part->SetHidden(track->isHidden);
}

void RKAnimChannel::TakeFirstKeys(const RKAnimTrack* track)
{
    NiAVObject* const part = GetPart();
    if (!keyframes)
        return;
    // The keys go first, or the next update would move the part away from the pose set below.
    keyframes->SetData(nullptr);
    if (!part || !track || !track->keys)
        return;
    const auto& rotations = track->keys->rotations;
    const auto& positions = track->keys->positions;
    // A first key counts only if it lies at time 0. Rotation and position are judged separately,
    // so one may come from a key and the other from the rest pose.
    const bool turns = !rotations.empty() && rotations.front().time == 0,
               moves = !positions.empty() && positions.front().time == 0;
    part->SetRotation(turns ? rotations.front().value.ToMatrix() : track->rest.rotation);
    part->SetTranslation(moves ? positions.front().value : track->rest.translation);
}

// -- Copies -----------------------------------------------------------------------------------------------------------

void RKAnimChannel::CopyFrom(const RKAnimChannel& original)
{
    isOwned = original.isOwned;
    // Only a copy made in the middle of a blend goes on. Its controller still shares the
    // original's blend keys, which the original refills in place at its next blend, so it needs a
    // list of its own.
    if (!keyframes || !original.blendKeys || keyframes->GetData() != original.blendKeys)
        return;
    blendKeys = original.blendKeys->Copy();
    keyframes->SetData(blendKeys);
}
