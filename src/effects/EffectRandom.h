#pragma once

#include "engine/math/NiMatrix3.h"
#include "platform/Random.h"

#include <bit>
#include <numbers>
#include <random>

// 0 to a full turn, in radians, from the game's generator.
inline float RandomAngle() { return Random::Fraction() * 2 * std::numbers::pi_v<float>; }

// Any amount of noise for the price of one number from the game's generator. How much an effect needs depends on the
// effect level, which must not change the course of the game.
class EffectNoise {
public:
    EffectNoise() : generator(static_cast<std::uint32_t>(Random::Draw()) * 65521u + 1) {}
    // The same noise for the same numbers, for scenery that must look alike after a load. It draws nothing.
    EffectNoise(std::initializer_list<float> numbers)
    {
        std::uint32_t hash = 0;
        for (const float number : numbers) {
            hash = (hash ^ std::bit_cast<std::uint32_t>(number)) * 0x9E3779B1u;
            hash = (hash ^ hash >> 15) * 0x2C1B3C6Du;
        }
        generator.seed(hash ^ hash >> 16);
    }

    float NextFraction() { return static_cast<float>(generator()) / static_cast<float>(std::minstd_rand::max()); }
    std::size_t NextBelow(std::size_t count) { return generator() % count; }
    NiPoint3 NextDirection() // evenly spread over the unit sphere
    {
        const float z = 2 * NextFraction() - 1, radius = std::sqrt(1 - z * z);
        const float angle = 2 * std::numbers::pi_v<float> * NextFraction();
        return {radius * std::cos(angle), radius * std::sin(angle), z};
    }
    NiMatrix3 NextRotation()
    {
        const float angle = std::numbers::pi_v<float> * NextFraction();
        return NiMatrix3::Rotation(angle, NextDirection());
    }

private:
    std::minstd_rand generator;
};
