/*
 * Times two kinds of action: a scripted scene of 100 steps, and the mouth movement of ten
 * speakers. Both begin with StartActions, which sets up events, the action module and the Python
 * function Step once per process. The scene is driven by the event queue and counts its steps in
 * Python, while the mouths are moved directly by UpdateAll.
 */
#include "bench/Events.h"

#include "framework/actions/RKActionModule.h"
#include "framework/actions/RKSequence.h"
#include "framework/events/RKEventManager.h"
#include "framework/faces/RKPhonemeSequence.h"
#include "script/PyEmbed.h"
#include "script/callbacks/RKScriptAction.h"

#include "bench/Require.h"

namespace {

void StartActions()
{
    StartEvents();
    // The library calls a benchmark function several times while it looks for a suitable number of
    // passes, so a static keeps the modules from being initialized again.
    static const bool started = [] {
        RKActionModule::Get().Initialize();
        RKActionModule::Get().PostInitialize();
        return PyEmbed_RunString("steps = 0\ndef Step(action):\n    global steps\n    steps += 1\n");
    }();
    if (!started)
        std::abort();
}

// One step of a scene: a script's function that is called when the step before it has ended.
void PlayStep(benchmark::State& state)
{
    StartActions();
    constexpr int steps = 100;
    PyEmbed_RunString("steps = 0");
    // The batch makes the result the time of one step. The iterations then grow by 100 per scene,
    // and so must the counter in Python, which is why it is set to 0 before the loop.
    while (state.KeepRunningBatch(steps)) {
        auto* scene = new RKSequence;
        for (int i = 0; i < steps; ++i)
            scene->AppendAction(new RKScriptAction("__main__", "Step"));
        scene->Play();
        g_kEventManager.ProcessEvents();
    }
    Require(state, PyEmbed_GetModuleValue<std::int32_t>("__main__", "steps") == state.iterations(),
            "not every step was played");
}
BENCHMARK(PlayStep);

// A frame in which ten people speak.
void MoveMouths(benchmark::State& state)
{
    StartActions();
    constexpr int speakers = 10;
    const NiPointer<RKPhonemeGenerator> face = new RKPhonemeGenerator;
    face->CreateEntry("nothing", "nothing", 1);
    for (int i = 0; i < speakers; ++i) {
        auto* mouth = new RKPhonemeSequence(face);
        // The huge 1e30 keeps a speaker busy for the whole run, since a pass adds just 1/60 of a
        // second.
        mouth->AddEntry(1, 0, 1e30f);
        mouth->AddEntry(1, 1e30f, 1);
        mouth->Play();
    }
    for (auto _ : state)
        RKPhonemeSequence::UpdateAll(1 / 60.0f);
    // This counts the sequences of the whole program, so the speakers must be purged below, or the
    // next call would not find exactly ten.
    Require(state, RKObject::GetAllObjects<RKPhonemeSequence>().size() == speakers, "a speaker has stopped");
    RKActionModule::Get().Purge();
}
BENCHMARK(MoveMouths);

} // namespace
