/*
 * Moves a scene object along up to three separate tracks: rotation, position and scale. `SetData`
 * takes the key times from the tracks, and `Update` samples each one that has keys and writes the
 * result into the target's transform.
 */
#include "engine/animation/NiKeyframeController.h"

#include "engine/objects/NiCloneMap.h"
#include "engine/objects/NiStream.h"
#include "engine/scene/NiAVObject.h"

// Gives the caller key lists of its own, whereas a cloned controller goes on sharing the data.
NiPointer<NiKeyframeData> NiKeyframeData::Copy() const
{
    const NiPointer<NiKeyframeData> copy = new NiKeyframeData;
    copy->rotations = rotations;
    copy->positions = positions;
    copy->scales = scales;
    return copy;
}

void NiKeyframeData::Fields(NiStream& stream)
{
    NiObject::Fields(stream);
    // The order of the tracks is that of the model file, so it must not change.
    NiKeyFields(stream, rotations);
    NiKeyFields(stream, positions);
    NiKeyFields(stream, scales);
}

void NiKeyframeController::SetData(NiKeyframeData* data_)
{
    data = data_;
    // The range spans all tracks: rotations from 0 to 2 and positions from 1 to 3 give 0 to 3.
    // Until 1 the position then holds its first key.
    SetKeyTimes(data ? NiTimesOf(data->rotations, data->positions, data->scales) : NiKeyTimes());
}

void NiKeyframeController::Update(float time)
{
    NiAVObject* const object = GetTargetObject();
    if (!IsRunning() || !object || !data)
        return;
    // One key time serves all three tracks, but each has its own hint because their keys may lie
    // at different times.
    const float keyTime = GetKeyTime(time);
    // A track without keys leaves that part of the transform as it is; `NiValueAt` could not
    // sample it anyway.
    if (!data->rotations.empty())
        object->SetRotation(NiValueAt(data->rotations, keyTime, lastRotation).ToMatrix());
    if (!data->positions.empty())
        object->SetTranslation(NiValueAt(data->positions, keyTime, lastPosition));
    if (!data->scales.empty())
        object->SetScale(NiValueAt(data->scales, keyTime, lastScale));
}

void NiKeyframeController::Fields(NiStream& stream)
{
    NiTimeController::Fields(stream);
    stream.Link(data);
}

void NiKeyframeController::CopyMembers(const NiKeyframeController& original, NiCloneMap& copies)
{
    NiTimeController::CopyMembers(original, copies);
    data = original.data;
}

NI_CREATE_CLONE(NiKeyframeController)
