/*
 * Sets up tracing, assertions and the random seed at the start, gives the heap reserve its turn in
 * each frame, and ends profiling and tracing.
 */
#include "app/SystemModule.h"

#include "framework/Assertion.h"
#include "framework/RKProfilingInfo.h"
#include "framework/RKTraceStream.h"
#include "platform/Clock.h"
#include "platform/HeapReserve.h"
#include "platform/Random.h"
#include "platform/Window.h"
#include "script/PyEmbed.h"

SystemModule& SystemModule::Get()
{
    static SystemModule module;
    return module;
}

void SystemModule::Initialize()
{
    // Set before the configuration is read, so that the way into Python is there when tracing
    // begins.
    RKTraceStream::callScript = [](const char* module, const char* function, const char* text) {
        PyEmbed_CallFunction(module, function, text);
    };
    RKTraceStream::ReadConfig();
    // There is no current window when the program runs without one; the argument is then false.
    SetAssertMinimize(Window::Current() && Window::Current()->IsFullScreen());
    if (!Clock::IsStepped()) // a stepped clock means that every run must be the same
        Random::Seed(Clock::Milliseconds());
}

void SystemModule::Update() { HeapReserve::Update(); }

void SystemModule::Terminate()
{
    RKProfilingInfo::Terminate();
    RKTraceStream::Close();
}
