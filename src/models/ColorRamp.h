#pragma once

#include <array>
#include <cstdint>

// A lookup table for one 8-bit colour channel: for textures that are lit by rewriting their pixels.
using ColorRamp = std::array<std::uint8_t, 256>;

ColorRamp BuildBrightnessRamp(float factor); // 0 to 1
ColorRamp BuildGammaRamp(float gamma);       // above 1 brightens the middle, below darkens it; 0 is black
