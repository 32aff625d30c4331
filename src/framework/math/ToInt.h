#pragma once

#include <cstdint>

// Truncates to an integer, clamped to 32 bits; NaN becomes 0. Every float that becomes a smaller integer passes through
// here first, so that it wraps the same way on every machine.
constexpr std::int32_t ToInt(double value)
{
    if (value >= 2147483647.0)
        return INT32_MAX;
    if (value <= -2147483648.0)
        return INT32_MIN;
    return value == value ? static_cast<std::int32_t>(value) : 0;
}
