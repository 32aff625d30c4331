#pragma once

#include <array>
#include <cstdint>

// What becomes of each brightness of a colour channel, 0 to 255: for pictures that are lit by changing their pixels.
using ColorRamp = std::array<std::uint8_t, 256>;

ColorRamp BuildBrightnessRamp(float factor); // 0 to 1
ColorRamp BuildGammaRamp(float gamma);       // above 1 brightens the middle; 0 is black
