#include "framework/GameClock.h"

#include "platform/Clock.h"

#include <algorithm>

GameClock gameClock;

void GameClock::StartFrame()
{
    constexpr double longest_step = 0.25;
    const double now = Clock::Seconds();
    const double length = frame++ ? now - frameStart : 0;
    frameStart = now;
    gameStep = static_cast<float>(std::min(length, longest_step));
    gameTime += gameStep;
    realTime += static_cast<float>(length);
}

double GameClock::GetTimeSinceFrameStart() const { return Clock::Seconds() - frameStart; }
