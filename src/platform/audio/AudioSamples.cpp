#include "platform/audio/AudioSamples.h"

#include "platform/audio/AudioReader.h"

#include <AL/al.h>

#include <algorithm>
#include <cmath>

static std::int16_t ToSample(float value)
{
    return static_cast<std::int16_t>(std::lrint(std::clamp(value, -1.0f, 1.0f) * 32767));
}

std::size_t AudioSamples::Append(AudioReader& reader, bool mono, std::size_t frames)
{
    const auto channels = static_cast<std::size_t>(reader.GetChannels());
    read.resize(frames * channels);
    const std::size_t got = reader.Read(read.data(), frames);
    isMono = mono;
    for (const float* frame = read.data(); frame != read.data() + got * channels; frame += channels) {
        if (!mono && channels == 2) {
            samples.push_back(ToSample(frame[0]));
            samples.push_back(ToSample(frame[1]));
            continue;
        }
        float sum = 0;
        for (std::size_t c = 0; c < channels; ++c)
            sum += frame[c];
        samples.insert(samples.end(), mono ? 1 : 2, ToSample(sum / static_cast<float>(channels)));
    }
    return got;
}

void AudioSamples::Upload(unsigned buffer, int rate) const
{
    alBufferData(buffer, isMono ? AL_FORMAT_MONO16 : AL_FORMAT_STEREO16, samples.data(),
                 static_cast<ALsizei>(GetBytes()), rate);
}
