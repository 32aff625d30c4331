/*
 * Simulates a pool of particles in two parallel arrays: the look in the shape, the motion in
 * `motions`. Creating the shape fixes the pool size and the number of particles to emit. Each
 * update then finds the emitter's place, ages the living particles and emits those that have come
 * due. Both arrays must change together, because index i means the same particle in each. The run
 * finishes when nothing is left to emit and the last particle has died.
 */
#include "effects/particles/EmitterController.h"

#include "effects/EffectRandom.h"
#include "effects/Quads.h"
#include "effects/RenderState.h"

#include <utility>

constexpr float SHORTEST_EMIT_PERIOD = 0.001f; // seconds

// With mean 2 and variance 1 the result lies between 1.5 and 2.5.
float EmitterController::Spread::Draw() const { return mean + (Random::Fraction() - 0.5f) * variance; }

EmitterController::EmitterController(float lifeTime_, float emitLife_, float emitFrequency, float emitVelocity,
                                     float angleVariance_, NiAVObject* emitFrom_)
    : EffectController(lifeTime_), emitFrom(emitFrom_), emitLife{emitLife_}, emitPeriod{emitFrequency},
      emitSpeed{emitVelocity}, angleVariance(angleVariance_)
{}

void EmitterController::SetEmitPositionAndDirection(const NiPoint3& position, const NiPoint3& direction)
{
    emitPosition = position;
    // The axis comes first because RandomDirectionInCone opens its cone around +x.
    const NiPoint3 axis = direction.Unitized(), side = axis.Perpendicular();
    emitOrientation = {axis, side, side.Cross(axis)};
}

bool EmitterController::AcceptsTarget(const NiAnimatable& candidate) const
{
    return candidate.IsKindOf(TriShapeParticles::ms_RTTI);
}

// -- The pool ---------------------------------------------------------------------------------------------------------

void EmitterController::InitParticles()
{
    const float longestLife = emitLife.mean + 0.5f * emitLife.variance;
    // The effect must last at least as long as one particle can live.
    lifeTime = std::max(lifeTime, longestLife);
    const float shortestPeriod = std::max(emitPeriod.mean - 0.5f * emitPeriod.variance, SHORTEST_EMIT_PERIOD);
    // The cap at 1e9 keeps the conversion to int from overflowing for an effect that practically
    // never ends. The extra one is the particle at the start of the interval.
    const auto countIn = [&](double seconds) {
        return seconds > 0 ? static_cast<int>(std::min(seconds / double{shortestPeriod}, 1e9)) + 1 : 1;
    };
    // With a life time of 5, a longest life of 2 and a period of 0.5, this gives 3 / 0.5 + 1 = 7
    // emissions. At most 2 / 0.5 + 1 = 5 of them live at once, so the pool holds 5.
    particlesLeft = countIn(double{lifeTime} - double{longestLife});
    maxParticles = std::min({countIn(double{longestLife}), particlesLeft, Quads::MOST});
    motions.reserve(static_cast<std::size_t>(maxParticles));
}

TriShapeParticles& EmitterController::CreateShape()
{
    if (maxParticles < 1)
        InitParticles();
    // Motions of a former shape have no particles in the new one.
    motions.clear();
    auto* const shape = new TriShapeParticles(maxParticles);
    RenderState::MakeLuminous(*shape, RenderState::Blend::TRANSPARENT);
    AdoptTarget(shape);
    return *shape;
}

void EmitterController::Stop()
{
    motions.clear();
    if (GetShape())
        GetShape()->GetParticles().clear();
    EffectController::Stop();
}

void EmitterController::DetachEffect()
{
    // This comes before the base call, and the emitter then forgets the object, so a later
    // attachment does not emit from it.
    if (detachesEmitObject && emitFrom && emitFrom->GetParent()) {
        emitFrom->GetParent()->DetachChild(emitFrom);
        emitFrom = nullptr;
    }
    EffectController::DetachEffect();
}

// -- One step ---------------------------------------------------------------------------------------------------------

void EmitterController::Update(float time)
{
    const float elapsed = time - lastUpdateTime;
    // A time before the last update is ignored without moving `lastUpdateTime`, so the simulation
    // resumes once the clock has caught up.
    if (state != State::RUNNING || !GetShape() || elapsed < 0)
        return;
    lastUpdateTime = time;
    // Emission ends on the change from in the scene to out of it. An object that has not entered
    // the scene yet does not end it.
    if (const bool isInScene = emitFrom && emitFrom->GetParent(); std::exchange(wasInScene, isInScene) && !isInScene)
        particlesLeft = 0;
    UpdateEmitterTransform(elapsed);

    std::vector<Particle>& particles = GetShape()->GetParticles();
    // Ageing goes first, so that the dead make room in the pool for new particles.
    AgeParticles(particles, time, elapsed);
    accumulator += elapsed;
    while (accumulator >= std::max(emitPeriod.mean, SHORTEST_EMIT_PERIOD) && particlesLeft > 0 &&
           std::ssize(particles) < maxParticles) {
        // With a period of 0.1 and 0.25 seconds accumulated, two particles are emitted, 0.15 and
        // 0.05 seconds old, and 0.05 is carried over. The lower limit makes the loop end even for
        // a period of zero. A random draw above the mean can leave the accumulator slightly
        // negative.
        accumulator -= std::max(emitPeriod.Draw(), SHORTEST_EMIT_PERIOD);
        EmitParticle(particles, time);
        // A particle that EmitParticle drops still counts.
        --particlesLeft;
    }
    GetShape()->MarkChanged();
    if (particles.empty() && particlesLeft <= 0)
        state = State::FINISHED;
}

// Controllers run before their object follows its parent, whose world transform is new already.
static NiTransform FindNewWorld(const NiAVObject& object)
{
    return object.GetParent() ? object.GetParent()->GetWorld() * object.GetLocal() : object.GetWorld();
}

void EmitterController::UpdateEmitterTransform(float)
{
    const NiTransform shape = FindNewWorld(*GetShape());
    const NiTransform source = emitFrom ? FindNewWorld(*emitFrom) : NiTransform();
    // From the source's space to the world, then into the shape's space, where the particles live.
    currentPosition = shape.ApplyInverse(source.Apply(emitPosition));
    currentOrientation = shape.rotation.Transpose() * source.rotation * emitOrientation;
    sourceVelocity = {};
    // A shape scaled to zero would cause a division by zero; the source then counts as at rest.
    if (emitFrom && shape.scale > 0) {
        const NiPoint3 velocity = emitFrom->GetWorldVelocity() - GetShape()->GetWorldVelocity();
        sourceVelocity = shape.rotation.TransposeTimes(velocity) / shape.scale;
    }
}

// The survivors keep their order: it is the order of drawing, and blended particles that swap places flicker.
void EmitterController::AgeParticles(std::vector<Particle>& particles, float time, float elapsed)
{
    // Survivors move down over the dead: of A, B, C with B dead, C goes to slot 1 and both arrays
    // shrink to 2.
    std::size_t living = 0;
    for (std::size_t i = 0; i < motions.size(); ++i) {
        const float age = time - motions[i].birthTime;
        if (age > motions[i].life)
            continue;
        UpdateParticle(particles[i], motions[i], elapsed, age / motions[i].life);
        if (living != i)
            particles[living] = particles[i], motions[living] = motions[i];
        ++living;
    }
    particles.resize(living);
    motions.resize(living);
}

// The particle was due `accumulator` seconds ago, and starts where the emitter was then. So the frame rate does not
// show in the spacing.
void EmitterController::EmitParticle(std::vector<Particle>& particles, float time)
{
    const float life = emitLife.Draw();
    // Such a particle would have died before this frame. The test also rejects lives of zero or
    // less, which keeps the division by `life` below valid.
    if (life <= std::max(accumulator, 0.0f))
        return;
    const NiPoint3 direction = (currentOrientation * RandomDirectionInCone(angleVariance)).Unitized();
    const float distance = emitRadius > 0 ? Random::Fraction() * emitRadius : 0;
    // At a source velocity of 10 and 0.1 seconds overdue, the origin lies 1 unit behind the
    // emitter's present position.
    const NiPoint3 origin = currentPosition - sourceVelocity * accumulator;
    particles.push_back({.center = origin + direction * distance});
    motions.push_back(
        {direction * emitSpeed.Draw() + (inheritsVelocity ? sourceVelocity : NiPoint3()), time - accumulator, life});
    InitParticle(particles.back(), motions.back());
    // Catches up on the overdue time, so the particle appears where it should be by now.
    // InitParticle must come before, as the update may rely on what it sets.
    UpdateParticle(particles.back(), motions.back(), accumulator, accumulator / life);
}

NiPoint3 EmitterController::RandomDirectionInCone(float degrees)
{
    // Dividing by 360 instead of 180 halves the angle: an opening of 90 degrees tilts by up to 45.
    // The turn around x then spreads the tilted axis over the full circle.
    const NiMatrix3 tilt = NiMatrix3::ZRotation(Random::Fraction() * degrees / 360 * std::numbers::pi_v<float>);
    return NiMatrix3::XRotation(RandomAngle()) * tilt.GetCol(0);
}

void EmitterController::UpdateParticle(Particle& particle, Motion& motion, float elapsed, float age)
{
    particle.color = GetColor(age);
    particle.size = GetSize(age);
    particle.center += motion.velocity * elapsed;
    Accelerate(motion.velocity, elapsed);
}

// In a long frame the damping stops a particle, but never sends it back.
void EmitterController::Accelerate(NiPoint3& velocity, float elapsed) const
{
    // With a damping of 2, a step of 0.1 seconds keeps 0.8 of the velocity, and one of 0.5 or more
    // keeps nothing.
    velocity = (velocity + gravity * elapsed) * std::max(1 - elapsed * damping, 0.0f);
}
