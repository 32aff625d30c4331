#include "bench/Interpreter.h"

#include "platform/files/File.h"
#include "platform/files/Folder.h"
#include "script/PyEmbed.h"
#include "sound/RKSoundManager.h"
#include "tests/platform/SilentDevice.h"

#include "bench/Require.h"

namespace {

// The sound manager on the silent device, whose clock stands still, with a sound in space of one second.
class ManagedSounds {
public:
    ManagedSounds()
    {
        StartInterpreter();
        CreateFolders("Scripts");
        ReplaceFile("Scripts/SoundConfig.py", "AllProviderReserveLists = {'LowQualitySoftware': (32, (-1, 'OpenAL'))}\n"
                                              "A3DTestProvider = EAXTestProvider = ''\n");
        PyEmbed_RunString("import sys; sys.path_importer_cache.clear()");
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

// Many at a time, as stopping the clock takes longer than to play a sound.
void PlaySoundByName(benchmark::State& state)
{
    constexpr int count = 16;
    const ManagedSounds sounds;
    while (state.KeepRunningBatch(count)) {
        for (int i = 0; i < count; ++i)
            Require(state, g_kSoundManager.PlaySound("Speed") != 0, "the sound does not play");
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
    std::int32_t lastID = 0;
    for (int i = 0; i < 32; ++i)
        lastID = sounds.sound->Play();
    for (auto _ : state)
        g_kSoundManager.Update();
    Require(state, g_kSoundManager.GetPlayingSound(lastID), "the sounds do not play");
}
BENCHMARK(Update32Sounds)->Unit(benchmark::kMicrosecond);

} // namespace
