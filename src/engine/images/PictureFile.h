#pragma once

#include <cstdint>

class NiRawImageData;

// Pictures for other programs: what the player takes of his screen.
//
// False when the file could not be written completely, or when there is no name or no picture; an old file then stays.
bool WriteTargaFile(const char* fileName, const NiRawImageData* image);  // with alpha where the picture has it
bool WriteBitmapFile(const char* fileName, const NiRawImageData* image); // without

// Tables that turn a channel's value into a darker one or correct it for a screen.
void BuildBrightnessRamp(std::uint8_t (&ramp)[256], float factor); // 0 to 1
void BuildGammaRamp(std::uint8_t (&ramp)[256], float gamma);
