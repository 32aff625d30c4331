/*
 * Computes sound sample by sample from noise, decaying sine waves and filters. Blow, Rumble,
 * Strike and Thump make single sounds; Patter strews many strikes, and Add mixes one sound into
 * another. Pitch and level come from curves, small functions of the seconds since the start, which
 * the generators ask anew for each sample. Saturate, Cut, InRoom and Loop then work on finished
 * samples. Random numbers come from a Noise with a given seed and no state outlives a call, so
 * equal arguments give equal sound.
 */
#include "Synth.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <numbers>

// 60 dB is a factor of 1000 in amplitude, so exp(-SIXTY_DECIBELS) is 1/1000.
static const double SIXTY_DECIBELS = std::log(1000.0);

static std::size_t ToSamples(double seconds)
{
    return static_cast<std::size_t>(std::llround(std::max(seconds, 0.0) * RATE));
}

// Modes at the ratios of a kind of body, each a little off, the higher ones weaker and shorter.
static std::vector<Mode> Body(double pitch, std::uint32_t seed, double seconds, std::span<const double> ratios,
                              double weaker, double shorter, double off)
{
    Noise random(seed);
    std::vector<Mode> modes;
    for (const double ratio : ratios) {
        // Octaves above the lowest mode. With `weaker` at 0.6, a mode one octave up has 0.66 of
        // the level, before chance changes it.
        const double high = std::log2(ratio);
        // Values in braces are computed from left to right, so the three random numbers are always
        // drawn in the same order. As arguments in parentheses they might not be.
        modes.push_back({pitch * ratio * (1 + off * random.Next()),
                         std::exp2(-weaker * high) * random.Between(0.6, 1.2),
                         seconds * std::exp2(-shorter * high) * random.Between(0.8, 1.2)});
    }
    return modes;
}

double Noise::Next()
{
    // Xorshift: a state of 0 would stay 0 for ever, so the constructor adds 1 and seed 0 works
    // too. As the state is never 0 afterwards, the result stays above -1.
    state ^= state << 13;
    state ^= state >> 17;
    state ^= state << 5;
    return static_cast<double>(state) / 2147483648.0 - 1;
}

void Filter::Run(double in, double pitch, double width)
{
    // Two integrators, `first` and `second`, carry the filter from sample to sample. The clamp
    // keeps the tangent positive and finite up to 21,600 Hz.
    const double g = std::tan(std::numbers::pi * std::clamp(pitch, 5.0, 0.45 * RATE) / RATE);
    // Solves for `high` before the integrators move, so that `high`, `band` and `low` always add
    // up to `in`. The updates below need the old states in just this order.
    high = (in - (width + g) * first - second) / (1 + g * (g + width));
    const double centre = g * high + first;
    low = g * centre + second;
    first = g * high + centre;
    second = g * centre + low;
    band = centre * width;
}

double Seconds(const Samples& samples) { return static_cast<double>(samples.size()) / RATE; }

void Add(Samples& to, double at, const Samples& what, double level)
{
    // A time before 0 counts as 0. Where `to` was too short, silence fills the gap.
    const std::size_t start = ToSamples(at);
    to.resize(std::max(to.size(), start + what.size()));
    for (std::size_t i = 0; i < what.size(); ++i)
        to[start + i] += static_cast<float>(level * what[i]);
}

Samples Blow(std::uint32_t seed, double seconds, const Curve& pitch, double width, const Curve& level)
{
    Noise noise(seed);
    Filter first, second;
    Samples samples(ToSamples(seconds));
    for (std::size_t i = 0; i < samples.size(); ++i) {
        const double t = static_cast<double>(i) / RATE;
        const double centre = pitch(t);
        first.Run(noise.Next(), centre, width);
        second.Run(first.band, centre, width);
        // A narrow or low band lets less noise through, and the root makes up for it: at a width
        // of 0.2 and 325 Hz the factor is 6.3. The pitch curve must stay above 0.
        samples[i] = static_cast<float>(second.band * std::sqrt(2600 / (width * centre)) * level(t));
    }
    return samples;
}

Samples Rumble(std::uint32_t seed, double seconds, const Curve& pitch, const Curve& level)
{
    Noise noise(seed);
    Filter first, second;
    Samples samples(ToSamples(seconds));
    for (std::size_t i = 0; i < samples.size(); ++i) {
        const double t = static_cast<double>(i) / RATE;
        const double top = pitch(t);
        first.Run(noise.Next(), top, 1.4);
        second.Run(first.low, top, 1.0);
        samples[i] = static_cast<float>(second.low * std::sqrt(2000 / top) * level(t));
    }
    return samples;
}

Samples Strike(std::span<const Mode> modes, double softness)
{
    double longest = 0;
    for (const Mode& mode : modes)
        longest = std::max(longest, mode.seconds);
    Samples samples(ToSamples(longest));
    for (const Mode& mode : modes) {
        // Soft hammers wake the high modes less.
        const double softened = mode.level / (1 + std::pow(mode.pitch * softness * 2, 2));
        // The factor for one sample; after `mode.seconds` of them the level is at 1/1000, and the
        // mode can stop without a click.
        const double fall = std::exp(-SIXTY_DECIBELS / (mode.seconds * RATE));
        double level = softened;
        const std::size_t length = std::min(samples.size(), ToSamples(mode.seconds));
        for (std::size_t i = 0; i < length; ++i) {
            const double t = static_cast<double>(i) / RATE;
            samples[i] += static_cast<float>(level * std::min(t / softness, 1.0) * std::sin(TWO_PI * mode.pitch * t));
            level *= fall;
        }
    }
    return samples;
}

Samples Thump(double from, double to, double seconds)
{
    const Curve level = Hit(0.003, seconds);
    Samples samples(ToSamples(seconds));
    double phase = 0;
    for (std::size_t i = 0; i < samples.size(); ++i) {
        const double t = static_cast<double>(i) / RATE;
        // The phase is summed up because the pitch moves; a sine of pitch times time would jump
        // ahead. The fall is quick: Thump(210, 46, 0.55) is near 54 Hz after a quarter of its
        // time.
        phase += TWO_PI * (to + (from - to) * std::exp(-t * 12 / seconds)) / RATE;
        samples[i] = static_cast<float>(std::sin(phase) * level(t));
    }
    return samples;
}

Samples Patter(std::uint32_t seed, double seconds, const Curve& timesASecond, const Knocks& knocks)
{
    Noise random(seed);
    Samples samples(ToSamples(seconds));
    // The logarithm gives gaps as chance makes them, many short and a few long, with the curve's
    // rate behind them. Its argument starts at 0.001, so no gap is endless. The last knock may
    // ring on past `seconds`.
    for (double t = 0; t < seconds; t -= std::log(random.Between(0.001, 1)) / std::max(timesASecond(t), 0.1)) {
        const double pitch = random.Between(knocks.lowest, knocks.highest);
        Add(samples, t, Strike(knocks.body(pitch, seed, knocks.seconds), knocks.softness),
            std::pow(random.Between(0.05, 1), 2));
    }
    return samples;
}

std::vector<Mode> Wood(double pitch, std::uint32_t seed, double seconds)
{
    static constexpr double RATIOS[] = {1, 1.31, 1.83, 2.57, 3.2, 4.64, 5.9, 7.3};
    return Body(pitch, seed, seconds, RATIOS, 0.6, 0.5, 0.06);
}

std::vector<Mode> Brass(double pitch, std::uint32_t seed, double seconds)
{
    static constexpr double RATIOS[] = {1, 1.19, 1.56, 2.0, 2.66, 2.74, 3.31, 4.07, 5.2, 6.1};
    return Body(pitch, seed, seconds, RATIOS, 0.5, 0.8, 0.03);
}

std::vector<Mode> Glass(double pitch, std::uint32_t seed, double seconds)
{
    static constexpr double RATIOS[] = {1, 1.42, 2.32, 2.81, 4.25, 5.33};
    return Body(pitch, seed, seconds, RATIOS, 0.7, 0.7, 0.05);
}

std::vector<Mode> Iron(double pitch, std::uint32_t seed, double seconds)
{
    static constexpr double RATIOS[] = {1, 1.13, 1.41, 1.62, 1.97, 2.24, 2.71, 3.3, 3.9, 4.4, 5.7, 7.1};
    return Body(pitch, seed, seconds, RATIOS, 0.8, 0.6, 0.08);
}

Curve Steady(double value)
{
    return [=](double) { return value; };
}

Curve Hit(double rise, double fall)
{
    // The fall is counted from the peak, so the curve is 60 dB down at `rise` + `fall`.
    return [=](double t) { return t < rise ? t / rise : std::exp(-SIXTY_DECIBELS * (t - rise) / fall); };
}

Curve Swell(double rise, double seconds, double fall)
{
    return [=](double t) {
        const double up = std::clamp(t / rise, 0.0, 1.0), down = std::clamp((seconds - t) / fall, 0.0, 1.0);
        return up * up * (3 - 2 * up) * down * down * (3 - 2 * down);
    };
}

Curve Glide(double from, double to, double seconds)
{
    // Halfway from 2200 to 500 it is at 1049, the geometric mean. Outside the span it holds its
    // end values; neither may be 0.
    return [=](double t) { return from * std::pow(to / from, std::clamp(t / seconds, 0.0, 1.0)); };
}

Samples Saturate(Samples samples, double drive)
{
    // The division keeps 1 at 1. With a drive of 2.4, a sample of 0.1 becomes 0.24, while loud
    // ones are pressed together.
    for (float& sample : samples)
        sample = static_cast<float>(std::tanh(sample * drive) / std::tanh(drive));
    return samples;
}

Samples Cut(Samples samples, double lowest, double highest)
{
    Filter below, above;
    for (float& sample : samples) {
        below.Run(sample, lowest, 1.4);
        above.Run(below.high, highest, 1.4);
        sample = static_cast<float>(above.low);
    }
    return samples;
}

// Reverb: a feedback delay network of four lines, each damping its high frequencies.
Samples InRoom(const Samples& dry, double seconds, double brightness, double share)
{
    // Delays of 30 to 43 ms. The lengths are prime, so that the echoes of different lines seldom
    // meet and no tone builds up.
    constexpr std::array<std::size_t, 4> LENGTHS = {1433, 1601, 1867, 2053};
    std::array<std::vector<double>, 4> lines;
    std::array<double, 4> fall, dull = {};
    for (std::size_t k = 0; k < 4; ++k) {
        lines[k].resize(LENGTHS[k]);
        // The loss in one pass, longer lines losing more, so that all four die away together: for
        // 0.9 s the shortest keeps 0.795.
        fall[k] = std::exp(-SIXTY_DECIBELS * static_cast<double>(LENGTHS[k]) / (seconds * RATE));
    }
    const double soften = 1 - std::exp(-TWO_PI * brightness / RATE);
    Samples samples = dry;
    samples.resize(dry.size() + ToSamples(seconds));
    for (std::size_t i = 0; i < samples.size(); ++i) {
        const double in = i < dry.size() ? dry[i] : 0;
        std::array<double, 4> out;
        double sum = 0;
        for (std::size_t k = 0; k < 4; ++k) {
            dull[k] += soften * (lines[k][i % LENGTHS[k]] - dull[k]);
            out[k] = dull[k] * fall[k];
            sum += out[k];
        }
        // Taking half the sum from each output mixes the four lines without gain or loss, so the
        // decay is left to `fall` and `dull`. The slot written here is read again one line length
        // later, and the sum must be complete before the first is overwritten.
        for (std::size_t k = 0; k < 4; ++k)
            lines[k][i % LENGTHS[k]] = in + out[k] - sum / 2;
        samples[i] += static_cast<float>(share * (out[0] - out[1] + out[2] - out[3]));
    }
    return samples;
}

Samples Loop(const Samples& samples, double seconds, double fade)
{
    // The input must hold `seconds` + `fade`, and the fade may not be longer than the loop.
    const std::size_t length = ToSamples(seconds), over = ToSamples(fade);
    Samples loop(samples.begin(), samples.begin() + static_cast<std::ptrdiff_t>(length));
    for (std::size_t i = 0; i < over; ++i) {
        // Sine and cosine keep the power even, as their squares add up to 1. At i = 0 only the
        // sample that followed the loop's end is heard, so the end runs on into the start.
        const double share = static_cast<double>(i) / static_cast<double>(over) * std::numbers::pi / 2;
        loop[i] = static_cast<float>(std::sin(share) * loop[i] + std::cos(share) * samples.at(length + i));
    }
    const auto crossing =
        std::adjacent_find(loop.begin(), loop.end(), [](float a, float b) { return a < 0 && b >= 0; });
    if (crossing != loop.end())
        std::rotate(loop.begin(), crossing + 1, loop.end());
    return loop;
}

Curve Sway(double middle, double width, double times)
{
    return [=](double t) { return middle + width * std::sin(TWO_PI * times * t); };
}

Curve Wander(std::uint32_t seed, double seconds, double middle, double width)
{
    Noise random(seed);
    std::array<double, 5> phases;
    for (double& phase : phases)
        phase = std::numbers::pi * random.Next();
    // The sines make 1 to 5 whole turns in `seconds`, which is why the curve closes. Their sum is
    // at most 5, so it strays by no more than 1.57 times `width`.
    return [=](double t) {
        double sum = 0;
        for (std::size_t k = 0; k < phases.size(); ++k)
            sum += std::sin(TWO_PI * static_cast<double>(k + 1) * t / seconds + phases[k]);
        return middle + width * sum / 3.2;
    };
}
