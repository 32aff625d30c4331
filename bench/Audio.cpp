/*
 * Times the audio code without a sound card: the start of one sound, and the mixing of 32 looping
 * sounds. SoundScene replaces the clock and opens the silent device for as long as it lives, and
 * lends its clip to the sources. Time passes only when a benchmark steps the scene's clock, so the
 * amount of sound to mix does not depend on the speed of the machine.
 */
#include "platform/audio/AudioClip.h"
#include "platform/audio/AudioSource.h"
#include "tests/platform/SilentDevice.h"

#include "bench/Require.h"

#include <algorithm>
#include <filesystem>
#include <vector>

namespace {

// The silent device on a clock of its own, with a sound of one second in memory.
class SoundScene {
public:
    SoundScene()
    {
        // The clock and the silent mode are in place before the device opens. The destructor goes
        // the other way: it gives up the clip, closes the device, and takes back the clock before
        // the member `time` is destroyed.
        Clock::SetSource(&time);
        AudioDevice::SetSilent(true);
        AudioDevice::Open(48000);
        const std::string file = std::filesystem::temp_directory_path() / "speed.wav";
        WriteTone(file.c_str(), PLAIN_WAV, 1, {440});
        clip = AudioClip::Load(file, true);
        clip->GetLength(); // waits until the file has been read
        std::filesystem::remove(file);
    }
    ~SoundScene()
    {
        clip = nullptr;
        AudioDevice::Close();
        Clock::SetSource(nullptr);
    }

    std::shared_ptr<const AudioClip> clip;
    SteppedTime time;
};

void BeginSound(benchmark::State& state)
{
    SoundScene scene;
    const unsigned handle = AudioDevice::CreateHandle();
    for (auto _ : state) {
        // The source is made anew in each pass, so its destruction is part of the time.
        AudioSource source;
        source.Load(scene.clip, handle);
        source.SetPosition(10, 0, 5);
        source.Play();
        Require(state, source.GetStatus() == AudioSource::Status::PLAYING, "the sound does not play");
    }
}
BENCHMARK(BeginSound);

void MixOneSecondOf32Sounds(benchmark::State& state)
{
    SoundScene scene;
    // Declared after the scene, the sources are destroyed before the device closes.
    std::vector<AudioSource> sources(32);
    for (AudioSource& source : sources) {
        source.Load(scene.clip);
        // The clip is one second long and each pass steps one second, so a sound that did not loop
        // would run out.
        source.SetLooping(true);
        source.SetPosition(10, 0, 5);
        source.Play();
    }
    for (auto _ : state) {
        scene.time.Step(1);
        AudioDevice::Update();
    }
    Require(state,
            std::ranges::all_of(
                sources, [](const AudioSource& source) { return source.GetStatus() == AudioSource::Status::PLAYING; }),
            "a sound does not play");
}
BENCHMARK(MixOneSecondOf32Sounds)->Unit(benchmark::kMillisecond);

} // namespace
