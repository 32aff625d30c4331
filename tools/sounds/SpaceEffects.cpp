#include "Effects.h"

#include <cmath>

namespace {

constexpr double TWO_PI = 6.283185307179586;

Samples Debris(std::uint32_t seed, double seconds, double pitch)
{
    return Patter(seed, seconds, Glide(90, 8, seconds), [=](Noise& random) {
        return Strike(Iron(pitch * random.Between(0.6, 2.2), seed, 0.1), 0.0012);
    });
}

Samples Blast(std::uint32_t seed, double size)
{
    Samples blast = Thump(210 / size, 46, 0.55 * size);
    Add(blast, 0, Blow(seed, 0.14, Glide(2200, 500, 0.1), 1.2, Hit(0.002, 0.16)), 2.2);
    Add(blast, 0.01, Rumble(seed + 1, 1.8 * size, Glide(900, 70, 0.9 * size), Hit(0.015, 2.2 * size)), 1.1);
    Add(blast, 0.02, Blow(seed + 2, 1.1 * size, Glide(1100, 160, 0.7 * size), 1.2, Hit(0.03, 1.3 * size)), 1.6);
    Add(blast, 0.12, Debris(seed + 3, 1.2 * size, 260 / size), 0.35);
    return InRoom(Saturate(blast, 2.4), 0.9 * size, 1500, 0.2);
}
Samples Blast1() { return Blast(401, 1); }
Samples Blast2() { return Blast(411, 1.25); }

// A ship goes: boilers first, then the hull, then what was in it.
Samples ShipLost()
{
    Samples ship = Blast(421, 0.8);
    Add(ship, 0.55, Blast(431, 1.9), 1.5);
    Add(ship, 1.0, Strike(Iron(62, 441, 1.6), 0.01), 0.8);
    Add(ship, 1.3, Blast(451, 1.1), 0.7);
    Add(ship, 1.2, Debris(461, 2.6, 170), 0.5);
    return ship;
}

Samples HullHit()
{
    Samples hull = Strike(Iron(96, 471, 0.7), 0.0025);
    Add(hull, 0, Thump(180, 55, 0.3), 1.1);
    Add(hull, 0, Blow(472, 0.25, Glide(1500, 300, 0.2), 1.1, Hit(0.003, 0.3)), 1.6);
    Add(hull, 0.1, Debris(473, 0.7, 330), 0.4);
    return InRoom(Saturate(hull, 1.8), 0.6, 1600, 0.2);
}

// A gust of rain against a pane.
Samples ShieldHit()
{
    Samples pane = Patter(481, 0.8, Glide(900, 60, 0.7), [](Noise& random) {
        return Strike(Glass(random.Between(420, 1100), 482, 0.02), 0.0007);
    });
    Add(pane, 0, Blow(483, 0.7, Glide(1300, 420, 0.5), 0.9, Hit(0.01, 0.9)), 1.1);
    Add(pane, 0, Thump(170, 75, 0.22), 0.7);
    Add(pane, 0, Strike(Glass(260, 484, 0.45), 0.002), 0.5);
    return InRoom(pane, 0.6, 2600, 0.2);
}

// Two hulls grind along each other.
Samples Collision()
{
    Samples crash = Strike(Iron(70, 491, 0.9), 0.004);
    Add(crash, 0, Thump(150, 48, 0.5), 1.2);
    Add(crash, 0, Rumble(492, 1.8, Glide(700, 110, 1.2), Hit(0.01, 2.4)), 0.9);
    Add(crash, 0.1, Patter(493, 1.5, Glide(160, 40, 1.4), [](Noise& random) {
            return Strike(Iron(random.Between(130, 420), 494, 0.09), 0.003);
        }), 0.7);
    Add(crash, 0.3, Blow(495, 1.2, [wander = Wander(496, 1.2)](double t) { return 310 + 90 * wander(t); }, 0.7, Swell(0.2, 1.2, 0.7)), 0.7);
    return InRoom(Saturate(crash, 2), 0.8, 1500, 0.2);
}

// The deck jumps; cups and instruments rattle.
Samples BridgeHit()
{
    Samples deck = Thump(130, 46, 0.4);
    Add(deck, 0, Strike(Wood(110, 501, 0.35), 0.004), 1.3);
    Add(deck, 0, Rumble(502, 0.9, Glide(500, 80, 0.5), Hit(0.01, 1.1)), 0.8);
    Add(deck, 0.06, Patter(503, 0.9, Glide(120, 10, 0.9), [](Noise& random) {
            return random.Next() > 0.3 ? Strike(Glass(random.Between(600, 1200), 504, 0.06), 0.0008)
                                       : Strike(Brass(random.Between(380, 700), 505, 0.1), 0.0012);
        }), 0.22);
    return InRoom(Saturate(deck, 1.5), 0.4, 2000, 0.2);
}

// The sky tears open and falls shut.
Samples WarpFlash()
{
    Samples flash = Blow(511, 0.75, Glide(140, 1500, 0.7), 0.9, Swell(0.7, 0.75, 0.04));
    Add(flash, 0.72, Thump(190, 42, 0.8), 1.5);
    Add(flash, 0.72, Blow(512, 1.9, Glide(2400, 170, 1.0), 1.1, Hit(0.004, 2.0)), 2.4);
    Add(flash, 0.74, Rumble(513, 2.2, Glide(600, 60, 1.4), Hit(0.02, 2.8)), 1);
    Add(flash, 0.74, Strike(Glass(240, 514, 1.0), 0.003), 0.5);
    return InRoom(Saturate(flash, 1.6), 1.4, 2200, 0.25);
}

// Wind in the rigging of a ship that runs before it.
Samples InSystemWarp()
{
    Samples wind = Rumble(521, 5, [](double t) { return 150 + 40 * std::sin(TWO_PI * t / 2); }, [](double) { return 0.25; });
    const double stays[] = {230, 390, 610, 930};
    for (std::uint32_t i = 0; i < 4; ++i) {
        const double pitch = stays[i];
        const Curve bend = Wander(530 + i, 4), gust = Wander(540 + i, 4);
        Add(wind, 0, Blow(522 + i, 5, [=](double t) { return pitch * (1 + 0.14 * bend(t)); }, 0.2,
                          [=](double t) { return 0.7 + 0.3 * gust(t); }), 0.8 / (1 + 0.3 * i));
    }
    return Loop(wind, 4, 1);
}

// Air that a hull was not built for.
Samples AtmosphereRumble()
{
    Samples air = Rumble(531, 5, [](double t) { return 210 + 90 * std::sin(TWO_PI * t / 2); },
                         [](double t) { return 0.8 + 0.2 * std::sin(TWO_PI * t * 1.25); });
    Add(air, 0, Patter(532, 5, [](double) { return 14.0; }, [](Noise& random) {
            return Thump(random.Between(60, 110), 38, 0.25);
        }), 0.35);
    Add(air, 0, Blow(533, 5, [](double t) { return 430 + 150 * std::sin(TWO_PI * t / 4); }, 0.9, [](double) { return 0.25; }));
    return Loop(Saturate(air, 1.3), 4, 1);
}

// An iron lamp cage that swings where nobody is.
Samples BeaconCreak()
{
    Samples cage;
    const struct { double at, seconds, pitch; } swings[] = {{0.2, 1.1, 210}, {1.9, 0.8, 260}, {3.4, 1.3, 185}};
    std::uint32_t seed = 541;
    for (const auto& [at, seconds, pitch] : swings) {
        const double length = seconds, low = pitch;
        // Sticking and slipping, slower toward the end of the swing.
        Samples creak;
        Noise random(seed);
        for (double t = 0; t < length; t += random.Between(0.8, 1.25) / (24 + 46 * std::sin(3.14 * t / length)))
            Add(creak, t, Strike(Iron(low * (1 + 0.5 * t / length) * random.Between(0.96, 1.04), seed, 0.08), 0.0015),
                (0.25 + std::sin(3.14 * t / length)) * random.Between(0.6, 1));
        Add(cage, at, creak);
        Add(cage, at + length, Strike(Iron(130, seed + 1, 0.5), 0.004), 0.7);
        seed += 3;
    }
    cage = InRoom(cage, 1.1, 1300, 0.3);
    cage.resize(6 * RATE);
    return cage;
}

constexpr Effect SPACE_TABLE[] = {
    {"Blast 1", Blast1},           {"Blast 2", Blast2},           {"Ship Lost", ShipLost},
    {"Hull Hit", HullHit},         {"Shield Hit", ShieldHit},     {"Collision", Collision},
    {"Bridge Hit", BridgeHit},     {"Warp Flash", WarpFlash},     {"InSystemWarp", InSystemWarp},
    {"AtmosphereRumble", AtmosphereRumble}, {"Beacon Creak", BeaconCreak},
};

} // namespace

const EffectList SPACE_EFFECTS = SPACE_TABLE;
