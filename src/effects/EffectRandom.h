#pragma once

#include "platform/Random.h"

#include <numbers>
#include <random>

// 0 to 1, both included, from the game's generator.
inline float RandomFraction() { return static_cast<float>(Random::Draw()) / Random::LARGEST; }

// 0 to a full turn, in radians.
inline float RandomAngle() { return RandomFraction() * 2 * std::numbers::pi_v<float>; }

// Any amount of noise for the price of one number from the game's generator. How much an effect needs depends on the
// effect level, which must not change the course of the game.
class EffectNoise {
public:
    float NextFraction() { return static_cast<float>(generator()) / static_cast<float>(std::minstd_rand::max()); }

private:
    std::minstd_rand generator{static_cast<std::uint32_t>(Random::Draw()) * 65521u + 1};
};
