/*
 * Looks up a visibility key for the current time and hides or shows the target accordingly.
 */
#include "engine/animation/NiVisController.h"

#include "engine/objects/NiCloneMap.h"
#include "engine/objects/NiStream.h"
#include "engine/scene/NiAVObject.h"

void NiVisData::Fields(NiStream& stream)
{
    NiObject::Fields(stream);
    NiKeyFields(stream, keys);
}

void NiVisController::SetData(NiVisData* data_)
{
    data = data_;
    SetKeyTimes(data ? NiTimesOf(data->keys) : NiKeyTimes());
}

void NiVisController::Update(float time)
{
    NiAVObject* const object = GetTargetObject();
    // `GetKeyTime` comes after the checks, so the clock stands still while there is nothing to
    // apply.
    if (IsRunning() && object && data && !data->keys.empty())
        object->SetHidden(!NiValueAt(data->keys, GetKeyTime(time), lastKey));
}

void NiVisController::Fields(NiStream& stream)
{
    NiTimeController::Fields(stream);
    stream.Link(data);
}

void NiVisController::CopyMembers(const NiVisController& original, NiCloneMap& copies)
{
    NiTimeController::CopyMembers(original, copies);
    // `lastKey` may stay 0, as it only tells the search where to begin.
    data = original.data;
}

NI_CREATE_CLONE(NiVisController)
