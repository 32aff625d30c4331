/*
 * Samples a track of floats at the controller's key time and hands the value to `Apply`, which the
 * alpha controller uses to set the alpha of its target material.
 */
#include "engine/animation/NiFloatController.h"

#include "engine/objects/NiCloneMap.h"
#include "engine/objects/NiStream.h"
#include "engine/scene/NiProperty.h"

void NiFloatData::Fields(NiStream& stream)
{
    NiObject::Fields(stream);
    NiKeyFields(stream, keys);
}

void NiFloatController::SetData(NiFloatData* data_)
{
    data = data_;
    SetKeyTimes(data ? NiTimesOf(data->keys) : NiKeyTimes());
}

void NiFloatController::Update(float time)
{
    // `NiValueAt` needs at least one key, hence the test for an empty track. A time equal to
    // `lastUpdateTime` applies nothing, so a value set from elsewhere then stays.
    if (IsRunning() && data && !data->keys.empty() && time != lastUpdateTime)
        Apply(NiValueAt(data->keys, GetKeyTime(time), lastKey));
}

void NiFloatController::Fields(NiStream& stream)
{
    NiTimeController::Fields(stream);
    stream.Link(data);
}

void NiFloatController::CopyMembers(const NiFloatController& original, NiCloneMap& copies)
{
    NiTimeController::CopyMembers(original, copies);
    // `lastKey` is left at 0 in the copy; as a mere hint it need not match.
    data = original.data;
}

bool NiAlphaController::AcceptsTarget(const NiAnimatable& candidate) const
{
    return candidate.IsKindOf(NiMaterialProperty::ms_RTTI);
}

// The cast is unchecked and relies on the target being of the kind `AcceptsTarget` asks for.
void NiAlphaController::Apply(float value) { static_cast<NiMaterialProperty*>(GetTarget())->alpha = value; }

NI_CREATE_CLONE(NiAlphaController)
