#pragma once

#include "effects/particles/EffectController.h"
#include "effects/particles/TriShapeParticles.h"

// The particle system behind smoke, sparks, debris and fire. It emits particles into a cone, moves them under gravity
// and damping, and takes their colour and size from the key tracks by their age, as a fraction of their life.
//
// `CreateTarget` fixes the size of the pool, so set the timing first. Emission lasts for the life time minus the
// longest particle life; if these are equal, there is a single particle. An emitter plays once.
//
// Particles live in the space of the node that the effect is attached to. For a trail, attach it to the set's effect
// root and emit from the moving object.
class EmitterController : public EffectController {
    NI_CLASS(EmitterController, EffectController)

    EmitterController(float lifeTime, float emitLife, float emitFrequency, float emitVelocity, float angleVariance,
                      NiAVObject* emitFrom);

    // An object that leaves the scene emits no more, but its particles live on. The position is in the object's space,
    // or without one in the world.
    void SetEmitPositionAndDirection(const NiPoint3& position, const NiPoint3& direction);
    NiAVObject* GetEmitFromObject() const { return emitFrom; }
    void SetEmitFromObject(NiAVObject* object) { emitFrom = object; }
    void SetDetachEmitObject(bool on) { detachesEmitObject = on; } // together with the effect
    void SetInheritsVelocity(bool on) { inheritsVelocity = on; }
    void SetEmitRadius(float radius) { emitRadius = radius; }
    void SetAngleVariance(float degrees) { angleVariance = degrees; } // the cone's full opening

    // A variance is the full width of the random spread around the mean.
    void SetEmitVelocity(float speed) { emitSpeed.mean = speed; }
    void SetEmitVelocityVariance(float variance) { emitSpeed.variance = variance; }
    void SetEmitLife(float seconds) { emitLife.mean = seconds; }
    void SetEmitLifeVariance(float variance) { emitLife.variance = variance; }
    void SetEmitFrequency(float seconds) { emitPeriod.mean = seconds; } // between two particles
    void SetEmitFrequencyVariance(float variance) { emitPeriod.variance = variance; }

    void SetGravity(float x, float y, float z) { gravity = {x, y, z}; }
    void SetDamping(float fractionPerSecond) { damping = fractionPerSecond; }

    void Update(float time) override;
    void Stop() override; // removes all particles
    void DetachEffect() override;

protected:
    using Particle = TriShapeParticles::Particle;
    // What the simulation knows of a particle besides its look.
    struct Motion {
        NiPoint3 velocity;
        float birthTime, life;
        const TextureAnimTrack* track = nullptr;
    };

    TriShapeParticles* GetShape() const { return static_cast<TriShapeParticles*>(GetTargetCast()); }
    TriShapeParticles& CreateShape(); // sizes the pool on first use

    virtual void UpdateEmitterTransform(float elapsed);
    virtual void InitParticle(Particle&, Motion&) {}
    virtual void UpdateParticle(Particle& particle, Motion& motion, float elapsed, float age);
    void Accelerate(NiPoint3& velocity, float elapsed) const;
    static NiPoint3 RandomDirectionInCone(float degrees); // around +x

    bool AcceptsKeyTime(float time) const override { return time >= 0 && time <= 1; }
    bool AcceptsTarget(const NiAnimatable& candidate) const override;

    NiPoint3 emitPosition;
    NiPoint3 currentPosition;    // of the emitter, in the shape's space
    std::vector<Motion> motions; // in the order of the shape's particles, oldest first

private:
    struct Spread {
        float mean, variance = 0;
        float Draw() const;
    };

    void InitParticles();
    void AgeParticles(std::vector<Particle>& particles, float time, float elapsed);
    void EmitParticle(std::vector<Particle>& particles, float time);

    NiPointer<NiAVObject> emitFrom;
    bool detachesEmitObject = false, inheritsVelocity = false;
    bool wasInScene = false; // the object to emit from, at the last update
    NiMatrix3 emitOrientation = NiMatrix3::Identity(), currentOrientation = NiMatrix3::Identity();
    NiPoint3 sourceVelocity; // of the object to emit from, in the shape's space
    NiPoint3 gravity;
    Spread emitLife, emitPeriod, emitSpeed;
    float angleVariance, emitRadius = 0, damping = 0;

    int maxParticles = 0, particlesLeft = 0;
    float accumulator = 0; // seconds toward the next emission
};
