/*
 * Creates the event manager and the two timer managers and takes them through the life of the
 * module. Class handler tables are created in Initialize and filled in PostInitialize, which also
 * resets both clocks. Terminate does all that Purge does and then clears the event manager's own
 * handlers.
 */
#include "framework/events/EventModule.h"

#include "framework/events/RKEventManager.h"
#include "framework/events/RKHandlerTable.h"
#include "framework/events/RKTimerManager.h"

// Must stay ahead of the timer managers, which are constructed with it.
RKEventManager& g_kEventManager = *new RKEventManager;
RKTimerManager& g_kTimerManager = *new RKTimerManager(g_kEventManager);
RKTimerManager& g_kRealtimeTimerManager = *new RKTimerManager(g_kEventManager);

EventModule& EventModule::Get()
{
    static EventModule module;
    return module;
}

void EventModule::Initialize() { RKHandlerTable::CreateClassTables(); }

void EventModule::PostInitialize()
{
    RKHandlerTable::FillClassTables();
    g_kTimerManager.ResetTime();
    g_kRealtimeTimerManager.ResetTime();
}

void EventModule::Flush() { g_kEventManager.ProcessEvents(); }

void EventModule::Purge()
{
    g_kTimerManager.DeleteAllTimers();
    g_kRealtimeTimerManager.DeleteAllTimers();
    g_kEventManager.ClearLogQueue();
    g_kEventManager.ClearEventQueue();
    RKHandlerTable::EmptyClassTables();
    g_kEventManager.ClearBroadcastHandlers();
}

void EventModule::Terminate()
{
    Purge();
    g_kEventManager.GetHandlers().Clear();
}
