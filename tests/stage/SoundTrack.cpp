#include "SoundTrack.h"

#include "platform/Format.h"

#include <cmath>
#include <numbers>
#include <stdexcept>

void SoundTrack::Add(const std::vector<float>& mix, int rate_, double now)
{
    samples.insert(samples.end(), mix.begin(), mix.end());
    rate = rate_;
    end = now;
}

double SoundTrack::GetLevel(double pitch, Channel channel, double time, double length) const
{
    const auto frames = static_cast<long>(samples.size() / 2);
    const long first = frames - std::lround((end - time + length / 2) * rate);
    const long count = std::lround(length * rate);
    if (!rate || first < 0 || first + count > frames)
        throw std::runtime_error(Format("the sound track has nothing at %g seconds", time));
    // One line of a spectrum. The window fades in and out, or loud tones would leak into their neighbours.
    double real = 0, imaginary = 0, weight = 0;
    for (long i = 0; i < count; ++i) {
        const double turn = 2 * std::numbers::pi * static_cast<double>(i);
        const double window = 1 - std::cos(turn / static_cast<double>(count));
        const double sample = window * static_cast<double>(samples[static_cast<std::size_t>((first + i) * 2 + channel)]);
        real += sample * std::cos(turn * pitch / rate);
        imaginary += sample * std::sin(turn * pitch / rate);
        weight += window;
    }
    return 2 * std::hypot(real, imaginary) / weight;
}
