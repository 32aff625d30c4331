/*
 * Adds a point light to a particle burst. Attaching takes the shared light role from its former
 * owner and lights the named set; each update moves the light to the emitter and samples its
 * strength.
 */
#include "effects/particles/ExplodeParticleController.h"

#include "world/sets/SetClass.h"
#include "world/sets/SetManager.h"

void ExplodeParticleController::EnsureDefaultKeys()
{
    if (intensities.IsEmpty()) {
        AddIntensityKey(0, 0);
        AddIntensityKey(1, 1);
    }
    PointParticleController::EnsureDefaultKeys();
}

void ExplodeParticleController::AttachEffect(NiNode* parent)
{
    PointParticleController::AttachEffect(parent);
    // Without a target the attachment did not take place, so no light is made.
    SetClass* const set = GetTarget() && !setName.empty() ? g_kSetManager.GetSet(setName) : nullptr;
    if (!set)
        return;
    if (lightOwner)
        lightOwner->ReleaseLight();
    lightOwner = this;
    light = new NiPointLight;
    light->SetDiffuse({1, 0.85f, 0.65f});
    // Dark until the first update samples the track.
    light->SetDimmer(0);
    light->AttachAffectedNode(set->GetSceneRoot());
    set->MarkLightsDirty();
}

// A light that is destroyed leaves the lists of all that it lit.
void ExplodeParticleController::ReleaseLight()
{
    light = nullptr;
    if (lightOwner == this)
        lightOwner = nullptr;
}

void ExplodeParticleController::DetachEffect()
{
    ReleaseLight();
    PointParticleController::DetachEffect();
}

void ExplodeParticleController::Update(float time)
{
    PointParticleController::Update(time);
    if (!light || !GetShape())
        return;
    float intensity = 0;
    // One second into a life time of 4 samples the track at 0.25. Once the burst is no longer
    // running, the intensity stays 0.
    if (state == State::RUNNING && lifeTime > 0)
        intensities.Sample((time - startTime) / lifeTime, intensity);
    light->SetDimmer(intensity);
    light->SetTranslation(GetShape()->GetWorld().Apply(currentPosition));
    light->Update(0);
}
