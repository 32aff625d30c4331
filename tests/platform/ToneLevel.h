#pragma once

#include <cmath>
#include <numbers>
#include <span>

// How loud a steady tone is in one channel (0 left, 1 right) of a stereo mix, as the height of its wave. Other tones do
// not count when they are at least 4 / (length in seconds) Hz away.
inline double ToneLevel(std::span<const float> mix, int rate, double pitch, int channel)
{
    const std::size_t frames = mix.size() / 2;
    const double step = 2 * std::numbers::pi * pitch / rate;
    double re = 0, im = 0, total = 0;
    for (std::size_t i = 0; i < frames; ++i) {
        const double place = static_cast<double>(i);
        const double window = 1 - std::cos(2 * std::numbers::pi * (place + 0.5) / static_cast<double>(frames));
        const double sample = window * mix[i * 2 + static_cast<std::size_t>(channel)];
        re += sample * std::cos(step * place);
        im += sample * std::sin(step * place);
        total += window;
    }
    return total > 0 ? 2 * std::hypot(re, im) / total : 0;
}
