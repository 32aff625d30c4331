/*
 * Builds the sounds of space flight from the synthesiser's blocks and offers them by name in a
 * table. A sound starts with one block, Add lays others over it at their own times and levels, and
 * Saturate and InRoom usually close the chain, so that the layers become one body before the room
 * answers. The functions share no state. Fixed seeds decide the noise, so a sound comes out the
 * same on each run.
 */
#include "Effects.h"

#include <cmath>

static Samples Debris(std::uint32_t seed, double seconds, double pitch)
{
    return Patter(seed, seconds, Glide(90, 8, seconds), {Iron, 0.6 * pitch, 2.2 * pitch, 0.1, 0.0012});
}

// A greater `size` lasts longer and sounds deeper: at 1.9 the thump starts at 210 / 1.9 = 110 Hz
// and takes 1.05 s. Four seeds from `seed` on are used, so callers keep theirs further apart, lest
// two blasts share their noise.
static Samples Blast(std::uint32_t seed, double size)
{
    Samples blast = Thump(210 / size, 46, 0.55 * size);
    Add(blast, 0, Blow(seed, 0.14, Glide(2200, 500, 0.1), 1.2, Hit(0.002, 0.16)), 2.2);
    Add(blast, 0.01, Rumble(seed + 1, 1.8 * size, Glide(900, 70, 0.9 * size), Hit(0.015, 2.2 * size)), 1.1);
    Add(blast, 0.02, Blow(seed + 2, 1.1 * size, Glide(1100, 160, 0.7 * size), 1.2, Hit(0.03, 1.3 * size)), 1.6);
    Add(blast, 0.12, Debris(seed + 3, 1.2 * size, 260 / size), 0.35);
    // Saturate lifts quiet samples about 2.4 times. After the room it would lift the reverb too
    // and blur the blast.
    return InRoom(Saturate(blast, 2.4), 0.9 * size, 1500, 0.2);
}
static Samples Blast1() { return Blast(401, 1); }
static Samples Blast2() { return Blast(411, 1.25); }

// A ship goes: boilers first, then the hull, then what was in it.
static Samples ShipLost()
{
    Samples ship = Blast(421, 0.8);
    Add(ship, 0.55, Blast(431, 1.9), 1.5);
    Add(ship, 1.0, Strike(Iron(62, 441, 1.6), 0.01), 0.8);
    Add(ship, 1.3, Blast(451, 1.1), 0.7);
    Add(ship, 1.2, Debris(461, 2.6, 170), 0.5);
    return ship;
}

static Samples HullHit()
{
    Samples hull = Strike(Iron(96, 471, 0.7), 0.0025);
    Add(hull, 0, Thump(180, 55, 0.3), 1.1);
    Add(hull, 0, Blow(472, 0.25, Glide(1500, 300, 0.2), 1.1, Hit(0.003, 0.3)), 1.6);
    Add(hull, 0.1, Debris(473, 0.7, 330), 0.4);
    return InRoom(Saturate(hull, 1.8), 0.6, 1600, 0.2);
}

// A gust of rain against a pane.
static Samples ShieldHit()
{
    Samples pane = Patter(481, 0.8, Glide(900, 60, 0.7), {Glass, 420, 1100, 0.02, 0.0007});
    Add(pane, 0, Blow(482, 0.7, Glide(1300, 420, 0.5), 0.9, Hit(0.01, 0.9)), 1.1);
    Add(pane, 0, Thump(170, 75, 0.22), 0.7);
    Add(pane, 0, Strike(Glass(260, 483, 0.45), 0.002), 0.5);
    return InRoom(pane, 0.6, 2600, 0.2);
}

// Two hulls grind along each other.
static Samples Collision()
{
    Samples crash = Strike(Iron(70, 491, 0.9), 0.004);
    Add(crash, 0, Thump(150, 48, 0.5), 1.2);
    Add(crash, 0, Rumble(492, 1.8, Glide(700, 110, 1.2), Hit(0.01, 2.4)), 0.9);
    Add(crash, 0.1, Patter(493, 1.5, Glide(160, 40, 1.4), {Iron, 130, 420, 0.09, 0.003}), 0.7);
    Add(crash, 0.3, Blow(494, 1.2, Wander(495, 1.2, 310, 90), 0.7, Swell(0.2, 1.2, 0.7)), 0.7);
    return InRoom(Saturate(crash, 2), 0.8, 1500, 0.2);
}

// The deck jumps; cups and instruments rattle.
static Samples BridgeHit()
{
    Samples deck = Thump(130, 46, 0.4);
    Add(deck, 0, Strike(Wood(110, 501, 0.35), 0.004), 1.3);
    Add(deck, 0, Rumble(502, 0.9, Glide(500, 80, 0.5), Hit(0.01, 1.1)), 0.8);
    Add(deck, 0.06, Patter(503, 0.9, Glide(90, 8, 0.9), {Glass, 600, 1200, 0.06, 0.0008}), 0.25);
    Add(deck, 0.06, Patter(504, 0.8, Glide(40, 4, 0.8), {Brass, 380, 700, 0.1, 0.0012}), 0.2);
    return InRoom(Saturate(deck, 1.5), 0.4, 2000, 0.2);
}

// The sky tears open and falls shut.
static Samples WarpFlash()
{
    Samples flash = Blow(511, 0.75, Glide(140, 1500, 0.7), 0.9, Swell(0.7, 0.75, 0.04));
    // The rising wind is full until 0.71 s and gone at 0.75, so the blow at 0.72 falls into its
    // last moment and leaves no gap. Move one and the other must follow.
    Add(flash, 0.72, Thump(190, 42, 0.8), 1.5);
    Add(flash, 0.72, Blow(512, 1.9, Glide(2400, 170, 1.0), 1.1, Hit(0.004, 2.0)), 2.4);
    Add(flash, 0.74, Rumble(513, 2.2, Glide(600, 60, 1.4), Hit(0.02, 2.8)));
    Add(flash, 0.74, Strike(Glass(240, 514, 1.0), 0.003), 0.5);
    return InRoom(Saturate(flash, 1.6), 1.4, 2200, 0.25);
}

// Wind in the rigging of a ship that runs before it.
static Samples Wind()
{
    // Five seconds, because Loop takes four and lays the fifth over the start. The curves have to
    // repeat after four seconds, or pitch and strength would jump at the seam: this one swings
    // twice in that time, and the Wander curves below are given a span of 4.
    Samples wind = Rumble(521, 5, Sway(150, 40, 0.5), Steady(0.25));
    std::uint32_t seed = 522;
    double share = 0.8;
    for (const double stay : {230, 390, 610, 930}) {
        const Curve pitch = Wander(seed + 10, 4, stay, 0.14 * stay), gust = Wander(seed + 20, 4, 0.7, 0.3);
        Add(wind, 0, Blow(seed, 5, pitch, 0.2, gust), share);
        ++seed;
        share *= 0.8;
    }
    return wind;
}
static Samples InSystemWarp() { return Loop(Wind(), 4, 1); }

// The same on the way from region to region, where she spends four seconds.
static Samples WarpPassage()
{
    Samples wind = Wind();
    // Silent at both ends: full from 0.8 s to 3.5 s, and down to 0 at 5.
    const Curve level = Swell(0.8, Seconds(wind), 1.5);
    for (std::size_t i = 0; i < wind.size(); ++i)
        wind[i] *= static_cast<float>(level(static_cast<double>(i) / RATE));
    return wind;
}

// Air that a hull was not built for.
static Samples AtmosphereRumble()
{
    // In the four seconds of the loop these curves swing 2 and 5 times, and the one of the air
    // below once. Whole numbers keep the seam smooth.
    Samples air = Rumble(551, 5, Sway(210, 90, 0.5), Sway(0.8, 0.2, 1.25));
    Add(air, 0, Patter(552, 5, Steady(14), {Wood, 60, 110, 0.25, 0.006}), 0.35);
    Add(air, 0, Blow(553, 5, Sway(430, 150, 0.25), 0.9, Steady(0.25)));
    return Loop(Saturate(air, 1.3), 4, 1);
}

// Iron that sticks and slips as it turns, slower toward the end.
static Samples Creak(std::uint32_t seed, double seconds, double pitch)
{
    Samples creak;
    Noise random(seed);
    std::uint32_t slip = 0;
    for (double t = 0; t < seconds;) {
        // Half a sine wave, 0 at both ends and 1 in the middle: the slips quicken from about 24 a
        // second to 70 and slow down again, and are loudest in between.
        const double speed = std::sin(TWO_PI / 2 * t / seconds);
        const double higher = (1 + 0.5 * t / seconds) * random.Between(0.88, 1.12);
        // Seven seeds take turns, so that a slip does not ring just like the one before it.
        const Samples knock = Strike(Iron(pitch * higher, seed + slip++ % 7, 0.08), 0.0015);
        Add(creak, t, knock, (0.25 + speed) * random.Between(0.6, 1));
        t += random.Between(0.8, 1.25) / (24 + 46 * speed);
    }
    return creak;
}

// A lamp cage that swings where nobody is.
static Samples BeaconCreak()
{
    constexpr struct {
        double at, seconds, pitch;
    } SWINGS[] = {{0.2, 1.1, 210}, {1.9, 0.8, 260}, {3.4, 1.3, 185}};
    Samples cage;
    std::uint32_t seed = 561;
    for (const auto& [at, seconds, pitch] : SWINGS) {
        Add(cage, at, Creak(seed, seconds, pitch));
        Add(cage, at + seconds, Strike(Iron(150, seed + 1, 0.3), 0.003), 0.7);
        seed += 10;
    }
    cage = InRoom(cage, 1.1, 1300, 0.3);
    // The last swing stops at 4.7 s; its knock and the room ring on until a little after 6 s. Only
    // the faintest end of the tail is lost.
    cage.resize(6 * RATE);
    return cage;
}

constexpr Effect SPACE_TABLE[] = {
    {"Blast 1", Blast1},
    {"Blast 2", Blast2},
    {"Ship Lost", ShipLost},
    {"Hull Hit", HullHit},
    {"Shield Hit", ShieldHit},
    {"Collision", Collision},
    {"Bridge Hit", BridgeHit},
    {"Warp Flash", WarpFlash},
    {"InSystemWarp", InSystemWarp},
    {"Warp Passage", WarpPassage},
    {"AtmosphereRumble", AtmosphereRumble},
    {"Beacon Creak", BeaconCreak},
};

const EffectList SPACE_EFFECTS = SPACE_TABLE;
