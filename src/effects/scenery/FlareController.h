#pragma once

#include "effects/particles/EffectController.h"
#include "effects/particles/TriShapeParticles.h"

// The flames at the rim of a sun: streaks that grow out of a sphere at random points, stretch and fade. Its keys go by
// a flame's age as a fraction of its life, except for the size keys, which turn a random fraction into its size.
//
// It never ends. Each flame follows from the time of its birth, so the first update finds them burning already, a load
// brings the same ones back, and the game's random numbers are left alone.
class FlareController : public EffectController {
    NI_CLASS(FlareController, EffectController)

    struct Settings {
        float life, lifeVariance; // seconds; the variance is the full width of the spread
        float emitPeriod;         // seconds from one flame to the next
        float startRadius;        // of the sphere on which the flames stand
    };
    explicit FlareController(const Settings& settings_);

    void AddExtentKey(float time, float width, float length);

    // Takes the name of a texture animation; each flame plays one of its tracks. Without it there is no target.
    void CreateTarget(const char* animationName) override;
    void Update(float time) override;
    void Stop() override;

protected:
    bool AcceptsTarget(const NiAnimatable& candidate) const override;

private:
    struct Flame {
        NiPoint3 direction;
        float birth, life, size;
        const TextureAnimTrack* track;
    };

    float GetLongestLife() const { return settings.life + settings.lifeVariance / 2; }
    std::size_t GetMaximumFlames() const;
    void EmitParticle(float birth);
    TriShapeParticles::Particle MakeParticle(const Flame& flame, float age) const;

    const Settings settings;
    KeyTrack<NiPoint3> extents; // x is the width and y the length
    std::vector<NiPointer<TextureAnimTrack>> tracks;
    std::vector<Flame> flames;
    std::int64_t nextFlame = 0; // flame n is born at n periods
};
