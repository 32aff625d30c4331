#pragma once

#include "effects/particles/PointParticleController.h"
#include "engine/scene/NiLight.h"

// A burst that also lights the scene of a set. There is one explosion light: the controller attached last takes it
// over, drives it and releases it.
class ExplodeParticleController : public PointParticleController {
    NI_CLASS(ExplodeParticleController, PointParticleController)

    static constexpr float DEFAULT_VELOCITY = 55, DEFAULT_ANGLE = 150;
    using PointParticleController::PointParticleController;
    ~ExplodeParticleController() override { ReleaseLight(); }

    // The time is a fraction of the effect's life time; the intensity is the distance up to which it lights fully.
    void AddIntensityKey(float time, float intensity) { intensities.Add(time, intensity); }
    void RemoveIntensityKeyAt(float time) { intensities.Remove(time); }
    void RemoveAllIntensityKeys() { intensities.Clear(); }
    void SetSceneRoot(const char* name) { setName = name ? name : ""; } // of the set to light; null for none

    void EnsureDefaultKeys() override;
    void AttachEffect(NiNode* parent) override;
    void DetachEffect() override;
    void Update(float time) override;

private:
    void ReleaseLight();

    static inline ExplodeParticleController* lightOwner = nullptr;
    NiPointer<NiPointLight> light;
    KeyTrack<float> intensities;
    std::string setName;
};
