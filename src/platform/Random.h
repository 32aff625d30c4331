#pragma once

#include <cstdint>

// The program's one random number generator: the same sequence for the same seed on every machine, so that peers can
// build the same asteroid field and a test can repeat a fight. Never use the C library's rand().
class Random {
public:
    static constexpr std::int32_t LARGEST = 32767;

    static void Seed(std::uint32_t seed) { state = seed; }

    // 0 to 32767.
    static std::int32_t Draw()
    {
        state = state * 214013u + 2531011u;
        return static_cast<std::int32_t>(state >> 16 & 0x7FFF);
    }

    // 0 to 1, both included.
    static float Fraction() { return static_cast<float>(Draw()) / LARGEST; }

    // 0 to n - 1 by remainder, so at most 32767; 0 for n = 0 (without a draw).
    static std::int32_t Below(std::uint32_t n)
    {
        return n ? static_cast<std::int32_t>(static_cast<std::uint32_t>(Draw()) % n) : 0;
    }

private:
    static inline std::uint32_t state = 1;
};
