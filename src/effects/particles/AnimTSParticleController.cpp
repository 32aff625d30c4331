/*
 * Drives particles that play texture animations, and an explosion plume whose emitter flies along
 * a wavering path. CreateTarget fetches the tracks, InitParticle gives each particle one of them,
 * and UpdateParticle picks the frame by age.
 */
#include "effects/particles/AnimTSParticleController.h"

#include "effects/RenderState.h"
#include "platform/Random.h"

void AnimTSParticleController::CreateTarget(const char* animationName)
{
    const TextureAnimContainer* const container = g_kTextureAnimManager.Find(animationName);
    // Without tracks no shape is made, since InitParticle needs at least one to choose from.
    if (!container || container->GetPlayableTracks().empty())
        return;

    TriShapeParticles& shape = CreateShape();
    tracks = container->GetPlayableTracks();
    shape.SetDrawInReverse(!drawOldToNew);
    RenderState::SetTexture(shape, container->GetTexture(), NiTextureModeProperty::WRAP_S_WRAP_T,
                            NiTextureModeProperty::FILTER_TRILERP);
}

void AnimTSParticleController::SetDrawOldToNew(bool on)
{
    drawOldToNew = on;
    if (GetShape())
        GetShape()->SetDrawInReverse(!on);
}

void AnimTSParticleController::InitParticle(Particle&, Motion& motion)
{
    const auto count = static_cast<std::uint32_t>(tracks.size());
    motion.track = tracks[count < 2 ? 0 : static_cast<std::size_t>(Random::Below(count))];
}

void AnimTSParticleController::UpdateParticle(Particle& particle, Motion& motion, float elapsed, float age)
{
    EmitterController::UpdateParticle(particle, motion, elapsed, age);
    particle.frame = motion.track->GetFrameAt(age);
}

void ExplosionPlumeController::SetUpRandomVelocity(float coneAngle, float speed, float speedVariance)
{
    const NiPoint3 direction = RandomDirectionInCone(coneAngle);
    // The variance only adds: speed 10 with variance 4 gives 10 to 14.
    emitterVelocity = direction * (speed + Random::Fraction() * speedVariance);
}

void ExplosionPlumeController::UpdateEmitterTransform(float elapsed)
{
    // A chance of 1 in 100 per update, however long that was; none while time stands still.
    if (elapsed > 0 && Random::Below(200) < 2) {
        const NiPoint3 swerve{2 * Random::Fraction() - 1, 2 * Random::Fraction() - 1, 2 * Random::Fraction() - 1};
        // The swerve has 0.3 of the present speed, so a speed of 10 ends up between 4 and 10 and
        // never rises.
        emitterVelocity = emitterVelocity * 0.7f + swerve.Unitized() * (0.3f * emitterVelocity.Length());
    }
    emitPosition += emitterVelocity * elapsed;
    Accelerate(emitterVelocity, elapsed);
    AnimTSParticleController::UpdateEmitterTransform(elapsed);
}
