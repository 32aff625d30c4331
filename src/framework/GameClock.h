#pragma once

#include <cstdint>

// The clocks as they stand in this frame; the application moves them at its start. All hang on the platform's clock.
struct GameClock {
    float gameTime = 0; // seconds; stands still in a pause
    float realTime = 0; // seconds
    float gameStep = 0; // by how much the game time moved, at most 0.25
    std::int32_t frame = 0;
    double frameStart = 0; // Clock::Seconds()

    float GetTime(bool real) const { return real ? realTime : gameTime; }
    double GetTimeSinceFrameStart() const; // seconds
};
extern GameClock gameClock;

// A time that never comes: the life of what does not die by itself. Scripts may set another limit, so compare with
// this.
extern float INFINITE_LIFE;
