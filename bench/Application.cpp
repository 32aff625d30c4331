#include "bench/Events.h"

#include "app/VeldanApp.h"
#include "engine/images/NiRawImageData.h"
#include "engine/images/PictureFile.h"
#include "framework/EventTypes.h"
#include "framework/GameClock.h"
#include "framework/RKProfilingInfo.h"
#include "framework/RKSystemWrapperClass.h"
#include "framework/events/RKEventManager.h"
#include "framework/input/RKInputManager.h"
#include "platform/files/File.h"
#include "ui/RKRootPane.h"

#include <benchmark/benchmark.h>

namespace {

void HearInput(RKEventHandlerObject*, RKEvent* event) { benchmark::DoNotOptimize(event); }

// The application's share of a frame in which nothing happens: messages, clocks, devices.
void IdlePass(benchmark::State& state)
{
    StartEvents();
    VeldanApp app{StartOptions()};
    for (auto _ : state)
        app.RunPass();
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
    bool isDown = false;
    for (auto _ : state) {
        isDown = !isDown;
        Keyboard::Get().Push({KY_W, isDown});
        g_kInputManager.Poll();
        g_kEventManager.ProcessEvents();
    }
    Keyboard::Get().Push({KY_W, false});
    g_kInputManager.Shutdown();
    g_kRootWindow.RemoveAllInstanceHandlers();
}
BENCHMARK_CAPTURE(SendKey, to_program, false);
BENCHMARK_CAPTURE(SendKey, to_script, true);

void AskTimeSinceFrameStart(benchmark::State& state)
{
    for (auto _ : state)
        benchmark::DoNotOptimize(g_kSystemWrapper.GetTimeSinceFrameStart());
}
BENCHMARK(AskTimeSinceFrameStart);

void TimeSection(benchmark::State& state, bool isOn)
{
    if (isOn)
        RKProfilingInfo::EnableProfiling();
    for (auto _ : state)
        const RKProfilingInfo timing("Physics");
    RKProfilingInfo::Terminate();
}
BENCHMARK_CAPTURE(TimeSection, on, true);
BENCHMARK_CAPTURE(TimeSection, off, false);

void WriteScreenshot(benchmark::State& state)
{
    const NiPointer<NiRawImageData> picture = new NiRawImageData(NiRawImageData::FORMAT_RGB, 1024, 768);
    for (auto _ : state)
        WriteBitmapFile("speed.bmp", picture);
    DeleteFile("speed.bmp");
}
BENCHMARK(WriteScreenshot)->Unit(benchmark::kMillisecond);

} // namespace
