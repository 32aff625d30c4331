#pragma once

#include <cstdint>
#include <functional>
#include <span>
#include <vector>

// The synthesiser's building blocks: filtered noise, modal resonators, thumps and reverb. Everything is mono at 48,000
// samples per second, and deterministic.
constexpr int RATE = 48000;
constexpr double TWO_PI = 6.283185307179586;
using Samples = std::vector<float>;
using Curve = std::function<double(double seconds)>;

// White noise, -1 to 1.
class Noise {
public:
    explicit Noise(std::uint32_t seed) : state(seed * 2654435761u + 1) {}
    double Next(); // -1 to 1
    double Between(double low, double high) { return low + (high - low) * (Next() + 1) / 2; }

private:
    std::uint32_t state;
};

// A second-order filter whose pitch may move with every sample.
class Filter {
public:
    // `width` is the width of the band as a share of its pitch: 0.05 nearly rings, 1.4 is flat.
    void Run(double in, double pitch, double width);
    double low = 0, band = 0, high = 0; // `band` has its peak at 1

private:
    double first = 0, second = 0;
};

// One way in which a struck body rings.
struct Mode {
    double pitch, level, seconds; // until it is 60 dB down
};

double Seconds(const Samples& samples);
void Add(Samples& to, double at, const Samples& what, double level = 1); // makes `to` longer if need be

// Air, steam, breath, soot: noise in a band that moves. Curves run in seconds from the start; at level 1 all bands are
// equally strong.
Samples Blow(std::uint32_t seed, double seconds, const Curve& pitch, double width, const Curve& level);
// Everything below a pitch, for rumble.
Samples Rumble(std::uint32_t seed, double seconds, const Curve& pitch, const Curve& level);
// A body that is struck once. `softness` in seconds: leather 0.004, a fingernail 0.0003.
Samples Strike(std::span<const Mode> modes, double softness);
// A low blow that falls from one pitch to another.
Samples Thump(double from, double to, double seconds);
// Bodies, by the lowest of their modes. Each seed is another piece of the same stuff.
std::vector<Mode> Wood(double pitch, std::uint32_t seed, double seconds = 0.12);
std::vector<Mode> Brass(double pitch, std::uint32_t seed, double seconds = 0.9);
std::vector<Mode> Glass(double pitch, std::uint32_t seed, double seconds = 0.5);
std::vector<Mode> Iron(double pitch, std::uint32_t seed, double seconds = 0.35); // dull, with a crack in it

// Small knocks of one stuff, of all pitches from the lowest to the highest: rattling, crackling, rain.
struct Knocks {
    std::vector<Mode> (*body)(double pitch, std::uint32_t seed, double seconds);
    double lowest, highest, seconds, softness;
};
Samples Patter(std::uint32_t seed, double seconds, const Curve& timesASecond, const Knocks& knocks);

Curve Steady(double value);
// Swings evenly around a value, so many times a second.
Curve Sway(double middle, double width, double times);
// Strays from a value without a pattern, and comes back after `seconds`.
Curve Wander(std::uint32_t seed, double seconds, double middle, double width);
// 0 at the start, 1 after `rise` seconds, then down by 60 dB within `fall` seconds.
Curve Hit(double rise, double fall);
// Up within `rise`, held, and down over the last `fall` of `seconds`.
Curve Swell(double rise, double seconds, double fall);
// From one value to another in even steps of proportion.
Curve Glide(double from, double to, double seconds);

Samples Saturate(Samples samples, double drive); // 1 hardly, 5 much
Samples Cut(Samples samples, double lowest, double highest);
// Adds reverb, with its tail.
Samples InRoom(const Samples& dry, double seconds, double brightness, double share);
// Cuts a sound that repeats after `seconds`. The `fade` behind them is laid over the start, so that no seam is heard.
// It begins where the wave passes 0, so that its start is no click either.
Samples Loop(const Samples& samples, double seconds, double fade);
