/*
 * Creates the textured shape for point particles, and gives debris a fixed size by drawing it once
 * at birth and leaving it out of the update.
 */
#include "effects/particles/PointParticleController.h"

#include "effects/RenderState.h"
#include "models/ImageManagerClass.h"
#include "platform/Random.h"

void PointParticleController::CreateTarget(const char* textureName)
{
    TriShapeParticles& shape = CreateShape();
    if (textureName)
        RenderState::SetTexture(shape, g_kImageManager.GetImage(textureName));
}

void DebrisParticleController::InitParticle(Particle& particle, Motion&)
{
    particle.size = GetSize(Random::Fraction());
}

void DebrisParticleController::UpdateParticle(Particle& particle, Motion& motion, float elapsed, float age)
{
    particle.color = GetColor(age);
    // Velocity changes before the move here, whereas the base class moves first.
    Accelerate(motion.velocity, elapsed);
    particle.center += motion.velocity * elapsed;
}
