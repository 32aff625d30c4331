/*
 * Makes the engine loops, all from one recipe with different numbers. Engine lays a rumble, a
 * breath and a row of knocks over each other, and all three follow the same beat. It makes one
 * beat more than the loop lasts and hands the surplus to Loop. The table at the end offers the
 * results by name.
 */
#include "Effects.h"

#include <cmath>

namespace {

struct EngineKind {
    double beat;           // seconds
    int beats;             // of the loop
    double rumble, breath; // Hz
    Knocks stroke;
    double strokeLevel;
};

} // namespace

// Each beat pushes; the rest is what the hull makes of it.
static Samples Engine(std::uint32_t seed, const EngineKind& kind)
{
    // Six beats of 0.5 seconds make a loop of 3 seconds, worked out over 3.5.
    const double seconds = kind.beat * kind.beats, all = seconds + kind.beat;
    // The curve peaks on the beat, or late seconds after it. Squaring makes the push short: a
    // quarter of a beat later only a quarter of the rise is left.
    const auto pushed = [beat = kind.beat](double least, double most, double late = 0) -> Curve {
        return [=](double t) {
            return least + (most - least) * std::pow(0.5 + 0.5 * std::cos(TWO_PI * (t - late) / beat), 2);
        };
    };
    Samples engine = Rumble(seed, all, pushed(kind.rumble, 1.5 * kind.rumble), pushed(0.35, 0.75));
    Add(engine, 0,
        Blow(seed + 1, all, pushed(0.8 * kind.breath, 1.2 * kind.breath), 0.8, pushed(0.12, 0.62, 0.12 * kind.beat)));
    Noise random(seed + 2);
    // With <= there is one stroke more than the loop has beats; it opens the surplus beat.
    for (int i = 0; i <= kind.beats; ++i) {
        const Knocks& stroke = kind.stroke;
        const double pitch = random.Between(stroke.lowest, stroke.highest);
        Add(engine, i * kind.beat, Strike(stroke.body(pitch, seed, stroke.seconds), stroke.softness),
            kind.strokeLevel * random.Between(0.85, 1));
    }
    return Loop(engine, seconds, kind.beat);
}

// Boilers and a slow, heavy screw.
static Samples LampwrightEngine() { return Engine(601, {0.5, 6, 150, 360, {Wood, 95, 105, 0.25, 0.006}, 0.4}); }
// Something with bad lungs.
static Samples SnufferEngine() { return Engine(611, {0.4, 7, 210, 520, {Iron, 110, 140, 0.2, 0.004}, 0.35}); }
// Old iron, twice overloaded.
static Samples ChandlerEngine() { return Engine(621, {0.75, 4, 110, 260, {Iron, 70, 80, 0.45, 0.006}, 0.6}); }
// A small boat's motor.
static Samples TaperEngine() { return Engine(631, {0.15, 16, 260, 640, {Wood, 170, 200, 0.08, 0.003}, 0.5}); }

constexpr Effect ENGINE_TABLE[] = {
    {"Lampwright Engine", LampwrightEngine},
    {"Snuffer Engine", SnufferEngine},
    {"Chandler Engine", ChandlerEngine},
    {"Taper Engine", TaperEngine},
};

const EffectList ENGINE_EFFECTS = ENGINE_TABLE;
