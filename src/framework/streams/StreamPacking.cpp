/*
 * Packs floats and vectors into small codes and back, losing precision on the way. Both float
 * functions share LIMITS, so the decades must be the same on the packing and the unpacking side.
 * PackVectorFloatLength splits a vector into direction and length; PackVector and
 * PackVectorByteLength call it and then shorten that length to 16 or 8 bits.
 */
#include "framework/streams/StreamPacking.h"

#include "framework/math/ToInt.h"

#include <algorithm>
#include <array>
#include <cfloat>

namespace stream_packing {

constexpr int STEPS = 4095;
constexpr float STEP = 1.0f / STEPS;
constexpr float BYTE_STEP = 1.0f / 127;

// The limits between decades. They grow from the single-precision 0.001, so each lies a little above its round number:
// 1.0 belongs to the decade below it. Peers rely on the codes that come of it.
constexpr auto LIMITS = [] {
    std::array<double, 9> limits{0, 0.001f};
    for (std::size_t i = 2; i < limits.size(); ++i)
        limits[i] = limits[i - 1] * 10;
    return limits;
}();

static std::int8_t ToByte(double value) { return static_cast<std::int8_t>(ToInt(value)); }

} // namespace stream_packing

std::uint16_t PackShortFloat(float value)
{
    using namespace stream_packing;
    if (value != value)
        return 0;
    const int sign = value < 0 ? 0x8000 : 0;
    const double size = std::abs(static_cast<double>(value));
    // Also bounds the search below: the last limit lies just above 10000, so decade ends at 7 at
    // most.
    if (size >= 10000)
        return static_cast<std::uint16_t>(sign | 0x7FFF);
    std::size_t decade = 0;
    while (size >= LIMITS[decade + 1])
        ++decade;
    const double lower = LIMITS[decade], upper = LIMITS[decade + 1];
    // 5.5 lies in decade 4, from 1 to 10: about half of the 4095 steps gives 2047 and the code
    // 0x47FF, which unpacks to about 5.499.
    const int step = ToInt((size - lower) / (upper - lower) * STEPS);
    return static_cast<std::uint16_t>(sign | static_cast<int>(decade) << 12 | step);
}

float UnpackShortFloat(std::uint16_t code)
{
    using namespace stream_packing;
    const std::size_t decade = code >> 12 & 7;
    const double lower = LIMITS[decade], upper = LIMITS[decade + 1];
    const auto size = static_cast<float>(lower + (code & 0xFFF) * static_cast<double>(STEP) * (upper - lower));
    return code & 0x8000 ? -size : size;
}

PackedDirection PackDirection(const NiPoint3& d)
{
    using stream_packing::ToByte;
    return {ToByte(d.x * 127.0), ToByte(d.y * 127.0), ToByte(d.z * 127.0)};
}

// Dropped fractions leave the bytes slightly short, so the vector is brought back to length 1.
NiPoint3 UnpackDirection(PackedDirection direction) { return UnpackVectorFloatLength(direction, 1).Unitized(); }

PackedDirection PackVectorFloatLength(const NiPoint3& v, float& length)
{
    using stream_packing::ToByte;
    const double x = v.x, y = v.y, z = v.z, size = std::sqrt(x * x + y * y + z * z);
    length = 0;
    // Written as a negation so that NaN fails too; such a vector gives a zero direction and length
    // 0.
    if (!(size > NiPoint3::MIN_LENGTH && size <= FLT_MAX))
        return {};
    length = static_cast<float>(size);
    const double scale = 127.0 * static_cast<float>(1 / size);
    // (3, 0, 4) has length 5 and becomes 76, 0, 101.
    return {ToByte(x * scale), ToByte(y * scale), ToByte(z * scale)};
}

PackedDirection PackVector(const NiPoint3& vector, std::uint16_t& length)
{
    float size;
    const PackedDirection direction = PackVectorFloatLength(vector, size);
    length = PackShortFloat(size);
    return direction;
}

PackedDirection PackVectorByteLength(const NiPoint3& vector, float maximumLength, std::uint8_t& length)
{
    float size;
    const PackedDirection direction = PackVectorFloatLength(vector, size);
    // A length of 5 with a maximum of 20 gives 63 of 255; longer vectors stop at 255, and a
    // maximum of 0 or less gives 0.
    const double part = maximumLength > 0 ? std::min(1.0, static_cast<double>(size) / maximumLength) : 0;
    length = static_cast<std::uint8_t>(ToInt(part * 255));
    return direction;
}

NiPoint3 UnpackVectorFloatLength(PackedDirection d, float length)
{
    return NiPoint3(d.x, d.y, d.z) * stream_packing::BYTE_STEP * length;
}

NiPoint3 UnpackVector(PackedDirection direction, std::uint16_t length)
{
    return UnpackVectorFloatLength(direction, UnpackShortFloat(length));
}

NiPoint3 UnpackVectorByteLength(PackedDirection direction, std::uint8_t length, float maximumLength)
{
    return UnpackDirection(direction) * length * maximumLength * (1.0f / 255);
}
