#include "Effects.h"

#include <cmath>

namespace {

// Engines are loops of whole beats: each beat pushes, the rest is what the hull makes of it.
Samples Engine(std::uint32_t seed, double beat, int beats, double low, double high, const std::function<Samples(Noise&)>& stroke, double share)
{
    const double seconds = beat * beats, tail = beat;
    const auto push = [=](double t) { return std::pow(0.5 + 0.5 * std::cos(6.283185307179586 * t / beat), 2); };
    Samples engine = Rumble(seed, seconds + tail, [=](double t) { return low * (1 + 0.5 * push(t)); },
                            [=](double t) { return 0.35 + 0.4 * push(t); });
    Add(engine, 0, Blow(seed + 1, seconds + tail, [=](double t) { return high * (0.8 + 0.4 * push(t)); }, 0.8,
                        [=](double t) { return 0.12 + 0.5 * push(t - beat * 0.12); }));
    Noise random(seed + 2);
    for (int i = 0; i <= beats; ++i)
        Add(engine, i * beat, stroke(random), share * random.Between(0.85, 1));
    return Loop(engine, seconds, tail);
}

// Boilers and a slow, heavy screw.
Samples Lampwright()
{
    return Engine(601, 0.5, 6, 150, 360, [](Noise& random) { return Strike(Wood(random.Between(95, 105), 603, 0.25), 0.006); }, 0.4);
}

// Something with bad lungs.
Samples Snuffer()
{
    return Engine(611, 0.4, 7, 210, 520, [](Noise& random) { return Strike(Iron(random.Between(110, 140), 613, 0.2), 0.004); }, 0.35);
}

// Old iron, twice overloaded.
Samples Chandler()
{
    return Engine(621, 0.75, 4, 110, 260, [](Noise& random) { return Strike(Iron(random.Between(70, 80), 623, 0.45), 0.006); }, 0.6);
}

// A small boat's motor.
Samples Taper()
{
    return Engine(631, 0.15, 16, 260, 640, [](Noise& random) { return Strike(Wood(random.Between(170, 200), 633, 0.08), 0.003); }, 0.5);
}

constexpr Effect ENGINE_TABLE[] = {
    {"Lampwright Engine", Lampwright}, {"Snuffer Engine", Snuffer}, {"Chandler Engine", Chandler}, {"Taper Engine", Taper}};

} // namespace

const EffectList ENGINE_EFFECTS = ENGINE_TABLE;
