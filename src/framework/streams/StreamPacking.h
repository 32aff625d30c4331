#pragma once

#include "engine/math/NiPoint3.h"

#include <cstdint>

// Quantisation of numbers and vectors for network updates, which are sent many times a second.

// A value up to 10,000 in 16 bits: sign (bit 15), decade (bits 12 to 14), step in the decade (bits 0 to 11). The
// decades start at 0, 0.001, 0.01 ... 1000 and have 4095 steps each. Larger values give the largest code, NaN gives 0.
std::uint16_t PackShortFloat(float value);
float UnpackShortFloat(std::uint16_t code);

// A direction as three signed bytes, component x 127 without the fraction.
struct PackedDirection {
    std::int8_t x = 0, y = 0, z = 0;
    bool operator==(const PackedDirection&) const = default;
};
PackedDirection PackDirection(const NiPoint3& direction); // takes the vector as it is: longer than 1, it wraps
NiPoint3 UnpackDirection(PackedDirection direction);      // length 1 again, or zero

// A vector as its direction and its length, the length as a float, in the 16-bit form, or as a fraction of a maximum
// that both sides know.
PackedDirection PackVectorFloatLength(const NiPoint3& vector, float& length);
PackedDirection PackVector(const NiPoint3& vector, std::uint16_t& length);
PackedDirection PackVectorByteLength(const NiPoint3& vector, float maximumLength, std::uint8_t& length);
NiPoint3 UnpackVectorFloatLength(PackedDirection direction, float length);
NiPoint3 UnpackVector(PackedDirection direction, std::uint16_t length);
NiPoint3 UnpackVectorByteLength(PackedDirection direction, std::uint8_t length, float maximumLength);
