#include "framework/RKSystemWrapperClass.h"

#include "framework/GameClock.h"
#include "platform/Clock.h"

RKSystemWrapperClass g_kSystemWrapper;

void RKSystemWrapperClass::UpdateFrameTime()
{
    const double now = Clock::Seconds();
    elapsed = gameClock.frame++ == 0 ? 0 : now - gameClock.frameStart;
    time += elapsed;
    gameClock.frameStart = now;
}

std::int32_t RKSystemWrapperClass::GetUpdateNumber() const { return gameClock.frame; }
double RKSystemWrapperClass::GetTimeSinceFrameStart() const { return gameClock.GetTimeSinceFrameStart(); }
