/*
 * Defines the shared frame clocks; time since the frame's start is read live.
 */
#include "framework/GameClock.h"

#include "platform/Clock.h"

#include <limits>

GameClock gameClock;
float INFINITE_LIFE = std::numeric_limits<float>::max();

double GameClock::GetTimeSinceFrameStart() const { return Clock::Seconds() - frameStart; }
