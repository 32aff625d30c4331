#pragma once

#include "effects/particles/EmitterController.h"

// Particles that all show one texture: smoke, glowing points.
class PointParticleController : public EmitterController {
    NI_CLASS(PointParticleController, EmitterController)

    PointParticleController(float lifeTime_, float emitLife_, float emitFrequency, float emitVelocity = 1,
                            float angleVariance_ = 0, NiAVObject* emitFrom_ = nullptr)
        : EmitterController(lifeTime_, emitLife_, emitFrequency, emitVelocity, angleVariance_, emitFrom_)
    {}

    void CreateTarget(const char* textureName) override; // without a texture they are plain squares
};

// Pieces that each keep one size, taken from a random point of the size track.
class DebrisParticleController : public PointParticleController {
    NI_CLASS(DebrisParticleController, PointParticleController)

    static constexpr float DEFAULT_VELOCITY = 55, DEFAULT_ANGLE = 20;
    using PointParticleController::PointParticleController;

protected:
    void InitParticle(Particle& particle, Motion& motion) override;
    void UpdateParticle(Particle& particle, Motion& motion, float elapsed, float age) override;
};
