#include "framework/events/FloatRangeWatcher.h"
#include "framework/events/RKTimerManager.h"
#include "script/callbacks/PythonMethodProcess.h"
#include "script/binding/ScriptTable.h"

namespace Bindings {

static constexpr ScriptFunction timerFunctions[] = {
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
extern constinit const ScriptClass timerScript = scriptClass<RKTimer>(timerFunctions);

static constexpr ScriptFunction timerManagerFunctions[] = {
    method<&RKTimerManager::AddTimer>("AddTimer"),
    method<&RKTimerManager::RemoveTimer>("RemoveTimer"),
    method<&RKTimerManager::DeleteTimer>("DeleteTimer"),
};
extern constinit const ScriptClass timerManagerScript = scriptClass<RKTimerManager>(timerManagerFunctions, SINGLETON);

static constexpr ScriptFunction timeSliceProcessFunctions[] = {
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
extern constinit const ScriptClass timeSliceProcessScript =
    scriptClass<TimeSliceProcess>(timeSliceProcessFunctions, DIES_WITH_SHADOW);

static constexpr ScriptFunction methodProcessFunctions[] = {
    create<PythonMethodProcess>(),
    method<&PythonMethodProcess::SetInstance>("SetInstance", nullptr),
    method<&PythonMethodProcess::SetFunction>("SetFunction"),
};
extern constinit const ScriptClass methodProcessScript =
    scriptClass<PythonMethodProcess>(methodProcessFunctions, DIES_WITH_SHADOW);

static constexpr ScriptFunction rangeWatcherFunctions[] = {
    method<&FloatRangeWatcher::GetWatchedVariable>("GetWatchedVariable"),
    method<&FloatRangeWatcher::AddRangeCheck>("AddRangeCheck"),
    method<&FloatRangeWatcher::RemoveRangeCheck>("RemoveRangeCheck"),
    {"FRW_NONE", FloatRangeWatcher::FRW_NONE},
    {"FRW_ABOVE", FloatRangeWatcher::FRW_ABOVE},
    {"FRW_BELOW", FloatRangeWatcher::FRW_BELOW},
    {"FRW_BOTH", FloatRangeWatcher::FRW_BOTH},
};
extern constinit const ScriptClass rangeWatcherScript = scriptClass<FloatRangeWatcher>(rangeWatcherFunctions);

} // namespace Bindings
