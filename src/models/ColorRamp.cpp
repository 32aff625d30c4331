/*
 * Builds tables of 256 entries that map a channel value to its brightened or gamma-corrected one,
 * cut off at 255 and rounded down.
 */
#include "models/ColorRamp.h"

#include <algorithm>
#include <cmath>

template <class Function> static ColorRamp MakeRamp(const Function& valueOf)
{
    ColorRamp ramp;
    for (std::size_t i = 0; i < ramp.size(); ++i) {
        const float value = valueOf(static_cast<float>(i));
        ramp[i] = value > 0 ? static_cast<std::uint8_t>(std::min(value, 255.0f)) : 0; // NaN is black too
    }
    return ramp;
}

ColorRamp BuildBrightnessRamp(float factor)
{
    return MakeRamp([factor](float i) { return i * factor; });
}

ColorRamp BuildGammaRamp(float gamma)
{
    // Written this way round so that NaN gives a black ramp too, like a negative gamma.
    if (!(gamma > 0))
        return {};
    constexpr float tolerance = 0.001f; // or rounding would make some values one too dark
    // The scale maps 255 to itself. With gamma 2, 64 becomes 8 * 15.97, stored as 127.
    const float power = 1 / gamma, scale = 255 / std::pow(255.0f, power);
    return MakeRamp([=](float i) { return std::pow(i, power) * scale + tolerance; });
}
