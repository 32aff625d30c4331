#pragma once

#include "app/Modules.h"
#include "framework/GameClock.h"
#include "framework/events/EventModule.h"
#include "framework/events/RKEventManager.h"

// The class table and the event system, without scripts, for the length of one benchmark.
struct RunningEvents {
    RunningEvents()
    {
        EnterAllClasses();
        EventModule::Get().Initialize();
        EventModule::Get().PostInitialize();
    }
    ~RunningEvents()
    {
        EventModule::Get().Terminate();
        gameClock = {};
    }
};
