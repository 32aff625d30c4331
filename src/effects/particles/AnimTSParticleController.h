#pragma once

#include "effects/particles/EmitterController.h"

// Particles that each play a random track of a sprite sheet over their life: puffs of smoke, balls of fire.
class AnimTSParticleController : public EmitterController {
    NI_CLASS(AnimTSParticleController, EmitterController)

    AnimTSParticleController() : EmitterController(1, 1, 1, 0, 0, nullptr) {}

    // Takes the name of a container in the TextureAnimManager. Creates nothing when it lacks a texture or frames.
    void CreateTarget(const char* animationName) override;
    void SetDrawOldToNew(bool on);

protected:
    void InitParticle(Particle& particle, Motion& motion) override;
    void UpdateParticle(Particle& particle, Motion& motion, float elapsed, float age) override;

private:
    std::vector<NiPointer<TextureAnimTrack>> tracks; // those with frames
    bool drawOldToNew = true;
};

// An emitter that flies off like a projectile, swerves now and then, and leaves a trail of animated puffs.
class ExplosionPlumeController : public AnimTSParticleController {
    NI_CLASS(ExplosionPlumeController, AnimTSParticleController)

    void SetEmitterVelocity(const NiPoint3& velocity) { emitterVelocity = velocity; }
    // In a cone of so many degrees around +x, at a speed from `speed` to `speed + speedVariance`.
    void SetUpRandomVelocity(float coneAngle, float speed, float speedVariance);

protected:
    void UpdateEmitterTransform(float elapsed) override;

private:
    NiPoint3 emitterVelocity; // in the space of the emit position
};
