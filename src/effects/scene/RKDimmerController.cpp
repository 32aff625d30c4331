/*
 * Drives the dimmer of a light with the values of a float track.
 */
#include "effects/scene/RKDimmerController.h"

#include "engine/objects/NiCloneMap.h"
#include "engine/objects/NiStream.h"
#include "engine/scene/NiLight.h"

NI_CREATE_CLONE(RKDimmerController)

void RKDimmerController::RegisterLoader()
{
    NiStream::RegisterLoader(ms_RTTI.name, []() -> NiObject* { return new RKDimmerController; });
}

bool RKDimmerController::AcceptsTarget(const NiAnimatable& candidate) const
{
    return candidate.IsKindOf(NiLight::ms_RTTI);
}

// The cast is unchecked and relies on AcceptsTarget letting only lights become targets.
void RKDimmerController::Apply(float value) { static_cast<NiLight*>(GetTarget())->SetDimmer(value); }
