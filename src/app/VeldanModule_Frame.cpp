#include "app/VeldanModule.h"

#include "framework/GameClock.h"
#include "framework/events/RKEventManager.h"
#include "framework/events/RKTimerManager.h"
#include "framework/events/TimeSliceProcess.h"

// What input, timers and the network have posted is handled in this frame, with all that the handlers post; what comes
// after that waits for the next one.
void VeldanModule::Update()
{
    g_kTimerManager.Update(gameClock.gameTime);
    g_kRealtimeTimerManager.Update(gameClock.realTime);
    g_kEventManager.ProcessEvents();
    TimeSliceProcess::UpdateAll();
}
