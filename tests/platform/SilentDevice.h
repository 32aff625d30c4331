#pragma once

#include "platform/Clock.h"
#include "platform/audio/AudioDevice.h"
#include "tests/platform/TestFolder.h"
#include "tests/platform/ToneLevel.h"

#include <sndfile.h>

#include <numbers>
#include <vector>

// The sound device as every test has it: silent, on a clock that only `Step` moves, with its mix kept; and an empty
// folder for sound files.
class SilentDevice {
public:
    SilentDevice()
    {
        Clock::SetSource(&time);
        AudioDevice::SetSilent(true);
        AudioDevice::Open(22050);
        AudioDevice::TakeMix();
    }
    ~SilentDevice()
    {
        AudioDevice::Close();
        Clock::SetSource(nullptr);
    }

    // Plays on and keeps what was heard meanwhile.
    void Step(double seconds)
    {
        time.Step(seconds);
        AudioDevice::Update();
        heard = AudioDevice::TakeMix();
    }
    double Level(double pitch, int channel = 0) const
    {
        return ToneLevel(heard, AudioDevice::GetRate(), pitch, channel);
    }

    std::vector<float> heard;

private:
    TestFolder folder;
    SteppedTime time;
};

// Interleaved samples as a sound file. False when the library cannot write this format.
inline bool WriteSound(const char* file, int format, int rate, int channels, const std::vector<float>& samples)
{
    SF_INFO info = {0, rate, channels, format, 0, 0};
    SNDFILE* out = sf_open(file, SFM_WRITE, &info);
    if (!out)
        return false;
    const auto frames = static_cast<sf_count_t>(samples.size()) / channels;
    const bool written = sf_writef_float(out, samples.data(), frames) == frames;
    return sf_close(out) == 0 && written;
}

// A steady tone of half the full height, one pitch a channel.
inline bool WriteTone(const char* file, int format, double seconds, std::initializer_list<double> pitches)
{
    constexpr int RATE = 48000;
    std::vector<float> samples;
    for (int i = 0; i < seconds * RATE; ++i)
        for (const double pitch : pitches)
            samples.push_back(0.5f * static_cast<float>(std::sin(2 * std::numbers::pi * pitch * i / RATE)));
    return WriteSound(file, format, RATE, static_cast<int>(pitches.size()), samples);
}

constexpr int PLAIN_WAV = SF_FORMAT_WAV | SF_FORMAT_PCM_16;
