#include "bench/Interpreter.h"

#include "script/PyEmbed.h"
#include "sound/RKSoundManager.h"
#include "tests/platform/SilentDevice.h"

#include <benchmark/benchmark.h>

namespace {

// The sound manager on the silent device, whose clock stands still, with a sound in space of one second.
class ManagedSounds {
public:
    ManagedSounds()
    {
        StartInterpreter();
        PyEmbed_RunString("import sys, types\n"
                          "config = sys.modules['SoundConfig'] = types.ModuleType('SoundConfig')\n"
                          "config.AllProviderReserveLists = {'LowQualitySoftware': (32, (-1, 'OpenAL'))}\n"
                          "config.A3DTestProvider = config.EAXTestProvider = ''\n");
        Clock::SetSource(&time);
        AudioDevice::SetSilent(true);
        g_kSoundManager.Initialize();
        WriteTone("speed.wav", PLAIN_WAV, 1, {440});
        sound = new RKSound("speed.wav", "Speed");
        sound->SetLooping(true);
    }
    ~ManagedSounds()
    {
        g_kSoundManager.Shutdown();
        Clock::SetSource(nullptr);
    }

    RKSound* sound;

private:
    TestFolder folder; // the settings are written there
    SteppedTime time;
};

void PlaySoundByName(benchmark::State& state)
{
    const ManagedSounds sounds;
    for (auto _ : state) {
        const std::int32_t id = g_kSoundManager.PlaySound("Speed");
        benchmark::DoNotOptimize(id);
        state.PauseTiming();
        g_kSoundManager.StopAllSounds();
        g_kSoundManager.Update();
        state.ResumeTiming();
    }
}
BENCHMARK(PlaySoundByName);

void Update32Sounds(benchmark::State& state)
{
    const ManagedSounds sounds;
    for (int i = 0; i < 32; ++i)
        sounds.sound->Play();
    for (auto _ : state)
        g_kSoundManager.Update();
}
BENCHMARK(Update32Sounds)->Unit(benchmark::kMicrosecond);

} // namespace
