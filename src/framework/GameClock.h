#pragma once

#include <cstdint>

// The clocks of the current frame. The application advances them from the platform's clock when the frame starts.
struct GameClock {
    float gameTime = 0; // seconds; stands still in a pause
    float realTime = 0; // seconds
    float gameStep = 0; // how far game time advanced, at most 0.25
    std::int32_t frame = 0;
    double frameStart = 0; // Clock::Seconds()

    float GetTime(bool real) const { return real ? realTime : gameTime; }
    double GetTimeSinceFrameStart() const; // seconds
};
extern GameClock gameClock;

// A time that never comes: the life of what does not die by itself. Scripts may set another limit, so compare with
// this.
extern float INFINITE_LIFE;
