#include "Effects.h"

#include <cmath>

namespace {

constexpr double TWO_PI = 6.283185307179586;

// Light through a great lens: air that sings in five bands, each wandering by itself. The same again after 2 s.
Samples Lens(std::uint32_t seed, double seconds, const Curve& level)
{
    Samples light;
    const double bands[] = {290, 433, 671, 1049, 1560};
    for (std::uint32_t i = 0; i < 5; ++i) {
        const double pitch = bands[i];
        const Curve wander = Wander(seed + 10 * i, 2);
        Add(light, 0, Blow(seed + i, seconds, [=](double t) { return pitch * (1 + 0.13 * wander(t)); }, 0.11, level), 1 / (1 + 0.2 * i));
    }
    return light;
}

Samples LanceStart()
{
    Samples lance = Strike(Glass(520, 201, 0.3), 0.0015);
    Add(lance, 0, Thump(230, 80, 0.22), 0.7);
    Add(lance, 0, Blow(202, 0.5, Glide(260, 1500, 0.18), 0.9, Hit(0.06, 0.5)), 1.5);
    Add(lance, 0.02, Lens(203, 0.9, Swell(0.12, 0.9, 0.7)), 1.2);
    return InRoom(Saturate(lance, 1.2), 0.5, 3000, 0.15);
}

Samples LanceLoop()
{
    Samples lance = Lens(211, 2.4, [](double) { return 1.0; });
    Add(lance, 0, Rumble(212, 2.4, [](double) { return 150.0; }, [](double t) { return 0.2 + 0.08 * std::sin(TWO_PI * 10 * t); }));
    Add(lance, 0, Patter(213, 2.4, [](double) { return 40.0; }, [](Noise& random) {
            return Strike(Glass(random.Between(500, 1300), 214, 0.05), 0.0008);
        }), 0.2);
    return Loop(lance, 2, 0.4);
}

// A hawser under load: the winch groans, the fibres creak.
Samples Haul()
{
    Samples winch = Rumble(221, 3.5, [](double) { return 170.0; }, [](double t) { return 0.12 + 0.05 * std::sin(TWO_PI * 2 * t); });
    Add(winch, 0, Patter(222, 3.5, [](double t) { return 26 + 18 * std::sin(TWO_PI * t); }, [](Noise& random) {
            return Strike(Wood(random.Between(190, 420), 223, 0.07), 0.002);
        }), 1.1);
    Add(winch, 0, Blow(224, 3.5, [wander = Wander(225, 3)](double t) { return 340 + 70 * wander(t); }, 0.2, [](double) { return 0.16; }));
    return Loop(winch, 3, 0.5);
}

// A signal flare leaves its tube and burns away.
Samples Ember()
{
    Samples flare = Thump(240, 70, 0.28);
    Add(flare, 0, Strike(Brass(230, 231, 0.25), 0.002), 0.35);
    Add(flare, 0.01, Blow(232, 1.4, Glide(1500, 260, 1.2), 1.0, Hit(0.03, 1.8)), 1.7);
    Add(flare, 0.08, Patter(233, 1.2, Glide(160, 20, 1.2), [](Noise& random) {
            return Strike(Wood(random.Between(700, 1500), 234, 0.012), 0.0004);
        }), 0.4);
    return InRoom(Saturate(flare, 1.6), 0.6, 2200, 0.15);
}

// A stone struck hard against steel, then a heavy thing in flight.
Samples Flint()
{
    Samples stone = Strike(Iron(620, 241, 0.08), 0.0005);
    Add(stone, 0.035, Strike(Iron(480, 242, 0.1), 0.0006), 1.2);
    Add(stone, 0.035, Thump(280, 80, 0.22), 1.2);
    Add(stone, 0.04, Blow(243, 1.0, Glide(2000, 300, 0.5), 0.8, Hit(0.02, 1.1)), 1.6);
    return InRoom(Saturate(stone, 1.8), 0.5, 2600, 0.15);
}

// The wheel of a relit beacon: gas catches, the mantle hums, brass warms.
Samples BeaconLit()
{
    Samples beacon = Blow(251, 0.3, Glide(900, 1900, 0.25), 0.7, Swell(0.05, 0.3, 0.1));
    for (int spark = 0; spark < 3; ++spark)
        Add(beacon, 0.05 + 0.21 * spark, Strike(Iron(900, 252, 0.03), 0.0004), 0.8);
    Add(beacon, 0.62, Thump(150, 55, 0.5), 1.0);
    Add(beacon, 0.6, Blow(253, 1.6, Glide(180, 620, 0.5), 1.0, Hit(0.12, 2.2)), 1.3);
    Add(beacon, 0.8, Lens(254, 2.6, Swell(0.9, 2.6, 1.5)), 0.9);
    Add(beacon, 1.2, Strike(Brass(310, 255, 1.3), 0.004), 0.2);
    return InRoom(beacon, 1.2, 2500, 0.2);
}

constexpr Effect TRIMMER_TABLE[] = {
    {"Lance Start", LanceStart}, {"Lance Loop", LanceLoop}, {"Haul", Haul},
    {"Ember", Ember},            {"Flint", Flint},          {"Beacon Lit", BeaconLit},
};

} // namespace

const EffectList TRIMMER_EFFECTS = TRIMMER_TABLE;
