#include "Effects.h"

// Light through a great lens: air that sings in five bands, each wandering by itself. The same again after 2 s.
static Samples Lens(std::uint32_t seed, double seconds, const Curve& level)
{
    Samples light;
    double share = 1;
    for (const double pitch : {290, 433, 671, 1049, 1560}) {
        Add(light, 0, Blow(seed, seconds, Wander(seed + 50, 2, pitch, 0.13 * pitch), 0.11, level), share);
        ++seed;
        share *= 0.85;
    }
    return light;
}

static Samples LanceStart()
{
    Samples lance = Strike(Glass(520, 201, 0.3), 0.0015);
    Add(lance, 0, Thump(230, 80, 0.22), 0.7);
    Add(lance, 0, Blow(202, 0.5, Glide(260, 1500, 0.18), 0.9, Hit(0.06, 0.5)), 1.5);
    Add(lance, 0.02, Lens(203, 0.9, Swell(0.12, 0.9, 0.7)), 1.2);
    return InRoom(Saturate(lance, 1.2), 0.5, 3000, 0.15);
}

static Samples LanceLoop()
{
    Samples lance = Lens(211, 2.4, Steady(1));
    Add(lance, 0, Rumble(221, 2.4, Steady(150), Sway(0.2, 0.08, 10)));
    Add(lance, 0, Patter(222, 2.4, Steady(40), {Glass, 500, 1300, 0.05, 0.0008}), 0.2);
    return Loop(lance, 2, 0.4);
}

// A hawser under load: the winch groans, the fibres creak.
static Samples Haul()
{
    Samples winch = Rumble(231, 3.5, Steady(170), Sway(0.12, 0.05, 2));
    Add(winch, 0, Patter(232, 3.5, Sway(26, 18, 1), {Wood, 190, 420, 0.07, 0.002}), 1.1);
    Add(winch, 0, Blow(233, 3.5, Wander(234, 3, 340, 70), 0.2, Steady(0.16)));
    return Loop(winch, 3, 0.5);
}

// A signal flare leaves its tube and burns away.
static Samples Ember()
{
    Samples flare = Thump(240, 70, 0.28);
    Add(flare, 0, Strike(Brass(230, 241, 0.25), 0.002), 0.35);
    Add(flare, 0.01, Blow(242, 1.4, Glide(1500, 260, 1.2), 1.0, Hit(0.03, 1.8)), 1.7);
    Add(flare, 0.08, Patter(243, 1.2, Glide(160, 20, 1.2), {Wood, 700, 1500, 0.012, 0.0004}), 0.4);
    return InRoom(Saturate(flare, 1.6), 0.6, 2200, 0.15);
}

// A stone struck hard against steel, then a heavy thing in flight.
static Samples Flint()
{
    Samples stone = Strike(Iron(620, 251, 0.08), 0.0005);
    Add(stone, 0.035, Strike(Iron(480, 252, 0.1), 0.0006), 1.2);
    Add(stone, 0.035, Thump(280, 80, 0.22), 1.2);
    Add(stone, 0.04, Blow(253, 1.0, Glide(2000, 300, 0.5), 0.8, Hit(0.02, 1.1)), 1.6);
    return InRoom(Saturate(stone, 1.8), 0.5, 2600, 0.15);
}

// Three sparks, then the gas catches; the mantle hums and the brass warms.
static Samples BeaconLit()
{
    Samples beacon = Blow(261, 0.3, Glide(900, 1900, 0.25), 0.7, Swell(0.05, 0.3, 0.1));
    for (const double at : {0.05, 0.26, 0.47})
        Add(beacon, at, Strike(Iron(900, 262, 0.03), 0.0004), 0.8);
    Add(beacon, 0.62, Thump(150, 55, 0.5));
    Add(beacon, 0.6, Blow(263, 1.6, Glide(180, 620, 0.5), 1.0, Hit(0.12, 2.2)), 1.3);
    Add(beacon, 0.8, Lens(264, 2.6, Swell(0.9, 2.6, 1.5)), 0.9);
    Add(beacon, 1.2, Strike(Brass(310, 271, 1.3), 0.004), 0.2);
    return InRoom(beacon, 1.2, 2500, 0.2);
}

constexpr Effect TRIMMER_TABLE[] = {
    {"Lance Start", LanceStart}, {"Lance Loop", LanceLoop}, {"Haul", Haul}, {"Ember", Ember}, {"Flint", Flint},
    {"Beacon Lit", BeaconLit},
};

const EffectList TRIMMER_EFFECTS = TRIMMER_TABLE;
