/*
 * Gives scripts timers, time-sliced processes and float watchers. Constant tables pair script
 * names with C++ functions or numbers, and AddTimerBindings passes them on together with the
 * linked globals, so a table left out there reaches no script. RKTimer comes from a factory
 * function and PythonMethodProcess from a constructor entry, while the other three tables offer no
 * way to make an object.
 */
#include "framework/GameClock.h"
#include "framework/events/FloatRangeWatcher.h"
#include "framework/events/RKTimerManager.h"
#include "script/binding/Bindings.h"
#include "script/callbacks/PythonMethodProcess.h"

namespace Bindings {

// Create returns a bare, default-constructed RKTimer, so a script sets its start, delay, duration
// and event afterwards through the setters below.
constexpr ScriptFunction timerFunctions[] = {
    function<+[] { return new RKTimer; }>("Create"),
    function<+[](std::int32_t id) { return RKObject::GetObjectByID<RKTimer>(id); }>("GetRKTimerPtr"),
    method<&RKTimer::GetTimerStart>("GetTimerStart"),
    method<&RKTimer::SetTimerStart>("SetTimerStart"),
    method<&RKTimer::GetDelay>("GetDelay"),
    method<&RKTimer::SetDelay>("SetDelay"),
    method<&RKTimer::GetDuration>("GetDuration"),
    method<&RKTimer::SetDuration>("SetDuration"),
    method<&RKTimer::GetEvent>("GetEvent"),
    method<&RKTimer::SetEvent>("SetEvent"),
};

constexpr ScriptFunction timerManagerFunctions[] = {
    method<&RKTimerManager::AddTimer>("AddTimer"),
    method<&RKTimerManager::RemoveTimer>("RemoveTimer"),
    method<&RKTimerManager::DeleteTimer>("DeleteTimer"),
};

// Braced entries are plain numbers and the rest are callables. NUM_PRIORITIES is read from ROWS,
// so it follows any change to that constant.
constexpr ScriptFunction timeSliceProcessFunctions[] = {
    {"UNSTOPPABLE", TimeSliceProcess::UNSTOPPABLE},
    {"CRITICAL", TimeSliceProcess::CRITICAL},
    {"NORMAL", TimeSliceProcess::NORMAL},
    {"LOW", TimeSliceProcess::LOW},
    {"NUM_PRIORITIES", TimeSliceProcess::ROWS},
    method<&TimeSliceProcess::Update>("Update"),
    method<&TimeSliceProcess::GetPriority>("GetPriority"),
    method<&TimeSliceProcess::SetPriority>("SetPriority"),
    method<&TimeSliceProcess::GetDelay>("GetDelay"),
    method<&TimeSliceProcess::SetDelay>("SetDelay"),
    method<&TimeSliceProcess::GetDelayUsesGameTime>("GetDelayUsesGameTime"),
    method<&TimeSliceProcess::SetDelayUsesGameTime>("SetDelayUsesGameTime"),
};

// GetState and CreateFromState are a pair: what the first writes the second must be able to read,
// so change them together. SetInstance called without an argument passes null.
constexpr ScriptFunction methodProcessFunctions[] = {
    create<PythonMethodProcess>(),
    method<&PythonMethodProcess::SetInstance>("SetInstance", nullptr),
    method<&PythonMethodProcess::SetFunction>("SetFunction"),
    saved<&PythonMethodProcess::GetState, &PythonMethodProcess::CreateFromState>(),
};

constexpr ScriptFunction rangeWatcherFunctions[] = {
    method<&FloatRangeWatcher::GetWatchedVariable>("GetWatchedVariable"),
    method<&FloatRangeWatcher::AddRangeCheck>("AddRangeCheck"),
    method<&FloatRangeWatcher::RemoveRangeCheck>("RemoveRangeCheck"),
    {"FRW_NONE", FloatRangeWatcher::FRW_NONE},
    {"FRW_ABOVE", FloatRangeWatcher::FRW_ABOVE},
    {"FRW_BELOW", FloatRangeWatcher::FRW_BELOW},
    {"FRW_BOTH", FloatRangeWatcher::FRW_BOTH},
};

void AddTimerBindings()
{
    AddClass(scriptClass<RKTimer>(timerFunctions));
    AddClass(scriptClass<RKTimerManager>(timerManagerFunctions, SINGLETON));
    AddClass(scriptClass<TimeSliceProcess>(timeSliceProcessFunctions, DIES_WITH_SHADOW));
    AddClass(scriptClass<PythonMethodProcess>(methodProcessFunctions, DIES_WITH_SHADOW));
    AddClass(scriptClass<FloatRangeWatcher>(rangeWatcherFunctions));
    // Scripts may read the two managers but not assign to them, while INFINITE_LIFE is linked
    // without that bar. RID_INVALID is registered as a number under its own type name.
    AddLinkedGlobals({
        linkedReadOnly(g_kTimerManager, "g_kTimerManager"),
        linkedReadOnly(g_kRealtimeTimerManager, "g_kRealtimeTimerManager"),
        linked(INFINITE_LIFE, "INFINITE_LIFE"),
        linkedNumber(FloatRangeWatcher::RID_INVALID, "FloatRangeWatcher_RID_INVALID", "FloatRangeWatcher::RangeID"),
    });
}

} // namespace Bindings
