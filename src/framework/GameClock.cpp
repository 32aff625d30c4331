#include "framework/GameClock.h"

#include "platform/Clock.h"

GameClock gameClock;

double GameClock::GetTimeSinceFrameStart() const { return Clock::Seconds() - frameStart; }
