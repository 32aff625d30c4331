/*
 * Measures the event system: a queued event handled by a native function, an event dispatched to a
 * script function, a timer that fires, and a watched value that stays put. StartEvents sets up the
 * interpreter, the handler tables and the script handler, and has to run before any of them. The
 * managers are global and outlive a benchmark, so what a benchmark puts there with local receivers
 * must be gone when it returns.
 */
#include "bench/Events.h"

#include "bench/Interpreter.h"

#include "framework/events/EventModule.h"
#include "framework/events/FloatRangeWatcher.h"
#include "framework/events/RKEventManager.h"
#include "framework/events/RKHandlerTable.h"
#include "framework/events/RKTimerManager.h"
#include "script/PyEmbed.h"

#include "bench/Require.h"

namespace {

// The handler of Ground and the events sent below must use this same type, or nothing would be
// heard.
constexpr std::int32_t BELL = 0x800101;

class Ground : public RKEventHandlerObject {
    RK_CLASS(Ground, RKEventHandlerObject, TYPE_OF_BASE, OwnHandlers{})
    using RKEventHandlerObject::RKEventHandlerObject;
    void Hear(RKEvent*) { ++handled; }

    std::int64_t handled = 0;
};
// Adds one more class level without a handler of its own. A Tower has three such levels, so the
// search for a handler passes three tables before it finds the one of Ground.
template <class Below> class Floor : public Below {
    RK_CLASS(Floor, Below, TYPE_OF_BASE, OwnHandlers{})
    using Below::Below;
};
using Tower = Floor<Floor<Floor<Ground>>>;

} // namespace

void StartEvents()
{
    // A local static is set once, on the first call, so each benchmark may call StartEvents
    // without registering anything twice.
    static const bool started = [] {
        StartInterpreter(); // enters the classes, too
        // Bases come first, so that among these four a parent's table exists before its child's is
        // made.
        static constexpr const ClassRecord* classes[] = {&Ground::ms_RTTI, &Floor<Ground>::ms_RTTI,
                                                         &Floor<Floor<Ground>>::ms_RTTI, &Tower::ms_RTTI};
        for (const ClassRecord* type : classes)
            *type->handlers = new RKHandlerTable(RKHandlerTable::CLASS, type->parentHandlers);
        EventModule::Get().Initialize();
        EventModule::Get().PostInitialize();
        // The function is registered under its name first, because the table entry below refers to
        // it by that name.
        g_kEventManager.GetHandlers().Register<&Ground::Hear>("Ground::Hear");
        RKHandlerTable::Of<Ground>().AddHandler(BELL, "Ground::Hear");
        return PyEmbed_RunString("handled = 0\ndef Hear(receiver, event):\n    global handled\n    handled += 1\n");
    }();
    if (!started)
        std::abort();
}

std::int64_t TakeScriptHandlerCount()
{
    // Reads before it resets, so each call returns only what has come since the last one. A
    // missing value counts as 0.
    const std::int32_t count = PyEmbed_GetModuleValue<std::int32_t>("__main__", "handled").value_or(0);
    PyEmbed_RunString("handled = 0");
    return count;
}

namespace {

// An event is made, queued, handled by a function of the program four tables up, and freed.
void SendEvent(benchmark::State& state)
{
    StartEvents();
    Tower tower;
    for (auto _ : state) {
        // Each event is processed in the round that queued it, so the queue does not grow with the
        // iterations.
        g_kEventManager.AddEvent(NewEvent(BELL, nullptr, &tower));
        g_kEventManager.ProcessEvents();
    }
    Require(state, tower.handled == state.iterations(), "events were lost");
}
BENCHMARK(SendEvent);

void SendEventToScript(benchmark::State& state)
{
    StartEvents();
    RKEventHandlerObject receiver;
    receiver.AddPythonFuncHandlerForInstance(BELL, "__main__.Hear");
    // One event is used again and again and goes past the queue, so the time is that of the
    // dispatch and the script call.
    const EventRef event = NewEvent(BELL, nullptr, &receiver);
    for (auto _ : state)
        g_kEventManager.DispatchEvent(event);
    // At least as many, not exactly: the script's counter is shared, and may hold calls from
    // before this run.
    Require(state, TakeScriptHandlerCount() >= state.iterations(), "events were lost");
}
BENCHMARK(SendEventToScript);

// One firing among 10,000 repeating timers, each a second apart on its own beat.
void FireTimer(benchmark::State& state)
{
    StartEvents();
    constexpr int timers = 10000;
    Tower tower;
    for (int i = 0; i < timers; ++i) {
        auto* timer = new RKTimer;
        // Timer 2500 starts at 0.25 s. The loop below moves the time by 1/10000 s a round, so
        // about one timer falls due in each.
        timer->SetTimerStart(static_cast<float>(i) / timers);
        timer->SetDelay(1);
        timer->SetDuration(-1);
        timer->SetEvent(NewEvent(BELL, nullptr, &tower));
        g_kTimerManager.AddTimer(timer);
    }
    int fired = 0;
    for (auto _ : state) {
        g_kTimerManager.Update(static_cast<float>(fired++) / timers);
        g_kEventManager.ProcessEvents();
    }
    Require(state, tower.handled >= state.iterations() * 9 / 10, "timers did not fire");
    // The timers' events have the local tower as their receiver, so they must go before it does.
    // The next run also needs an empty manager.
    g_kTimerManager.DeleteAllTimers();
}
BENCHMARK(FireTimer);

void CheckWatchedValue(benchmark::State& state)
{
    StartEvents();
    float charge = 0.5f;
    FloatRangeWatcher watcher(&charge);
    // The value stays at 0.5, above the limit of 0.25, so this times the common case in which
    // nothing is crossed.
    watcher.AddRangeCheck(0.25f, FloatRangeWatcher::FRW_BOTH, new RKFloatEvent);
    for (auto _ : state) {
        // Makes the compiler assume that the value may have changed, so that it has to be read
        // afresh in each round.
        benchmark::DoNotOptimize(charge);
        watcher.CheckValue();
    }
    Require(state, watcher.GetWatchedVariable() == charge, "it watches something else");
}
BENCHMARK(CheckWatchedValue);

} // namespace
