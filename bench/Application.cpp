/*
 * Times small pieces of a frame's fixed cost: an idle application pass, a key on its way to a
 * handler, a clock query, a profiler section and the writing of a screenshot. They work on the
 * program's global managers, so what a benchmark registers or switches on there is undone at its
 * end. Key presses are counted in keysHandled when a program function hears them, and by the
 * script's own counter otherwise.
 */
#include "bench/Events.h"

#include "app/VeldanApp.h"
#include "engine/images/ImageFile.h"
#include "engine/images/NiRawImageData.h"
#include "framework/EventTypes.h"
#include "framework/GameClock.h"
#include "framework/RKProfilingInfo.h"
#include "framework/RKSystemWrapperClass.h"
#include "framework/events/RKEventManager.h"
#include "framework/input/RKInputManager.h"
#include "platform/files/File.h"
#include "ui/RKRootPane.h"

#include "bench/Require.h"

namespace {

std::int64_t keysHandled = 0;

void HearInput(RKEventHandlerObject*, RKEvent*) { ++keysHandled; }

// The application's share of a frame in which nothing happens: messages, clocks, devices.
void IdlePass(benchmark::State& state)
{
    StartEvents();
    VeldanApp app{StartOptions()};
    gameClock.realTime = 0;
    for (auto _ : state)
        app.RunPass();
    // With a single pass the real time may still be 0, so the clock is judged only from the second
    // pass on.
    Require(state, state.iterations() == 1 || gameClock.realTime > 0, "the clocks stand still");
}
BENCHMARK(IdlePass);

// From the record of the device to the end of the handler: a press with its character, and a release.
void SendKey(benchmark::State& state, bool toScript)
{
    StartEvents();
    g_kEventManager.GetHandlers().Register<&HearInput>("HearInput");
    if (toScript)
        g_kRootWindow.AddPythonFuncHandlerForInstance(ET_KEYBOARD, "__main__.Hear");
    else
        g_kRootWindow.AddInstanceHandler(ET_KEYBOARD, "HearInput");
    g_kInputManager.Init(RKInputManager::RK_KEYBOARD);
    g_kInputManager.RegisterUnicodeKey('w', KY_W, nullptr, nullptr);
    keysHandled = 0;
    // The result is dropped on purpose: taking the count here keeps calls from before the loop out
    // of the final check.
    TakeScriptHandlerCount();
    bool isDown = false;
    for (auto _ : state) {
        // Passes alternate between press and release, so the reported time is the mean of the two.
        isDown = !isDown;
        Keyboard::Get().Push({KY_W, isDown});
        g_kInputManager.Poll();
        g_kEventManager.ProcessEvents();
    }
    // More calls than passes are accepted, because a press can bring its character as a further
    // event.
    Require(state, (toScript ? TakeScriptHandlerCount() : keysHandled) >= state.iterations(),
            "keys did not reach the handler");
    // An odd number of passes ends with the key down: three passes are press, release, press. The
    // device gets a release so that the next run starts with the key up.
    Keyboard::Get().Push({KY_W, false});
    g_kInputManager.Shutdown();
    // Without this the handler of one run would still listen in the next, and to_script would also
    // pay for the program's handler.
    g_kRootWindow.RemoveAllInstanceHandlers();
}
BENCHMARK_CAPTURE(SendKey, to_program, false);
BENCHMARK_CAPTURE(SendKey, to_script, true);

void AskTimeSinceFrameStart(benchmark::State& state)
{
    const double before = g_kSystemWrapper.GetTimeSinceFrameStart();
    for (auto _ : state)
        benchmark::DoNotOptimize(g_kSystemWrapper.GetTimeSinceFrameStart());
    Require(state, g_kSystemWrapper.GetTimeSinceFrameStart() > before, "the clock stands still");
}
BENCHMARK(AskTimeSinceFrameStart);

void TimeSection(benchmark::State& state, bool isOn)
{
    if (isOn)
        RKProfilingInfo::EnableProfiling();
    // The object lives for one pass of the loop, so both its constructor and its destructor are
    // timed.
    for (auto _ : state)
        const RKProfilingInfo timing("Physics");
    // StartTiming returns 0 while profiling is off. Terminate then ends profiling, as the run
    // named off follows the run named on and expects to find it disabled.
    Require(state, (RKProfilingInfo::StartTiming("Physics") != 0) == isOn, "the profiler is in the wrong state");
    RKProfilingInfo::Terminate();
}
BENCHMARK_CAPTURE(TimeSection, on, true);
BENCHMARK_CAPTURE(TimeSection, off, false);

void WriteScreenshot(benchmark::State& state)
{
    const NiPointer<NiRawImageData> picture = new NiRawImageData(NiRawImageData::FORMAT_RGB, 1024, 768);
    // Later passes overwrite the same file, so one deletion at the end is enough.
    for (auto _ : state)
        WriteBitmapFile("speed.bmp", picture);
    Require(state, FileExists("speed.bmp"), "nothing was written");
    DeleteFile("speed.bmp");
}
BENCHMARK(WriteScreenshot)->Unit(benchmark::kMillisecond);

} // namespace
