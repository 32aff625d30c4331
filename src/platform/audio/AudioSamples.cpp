/*
 * Gathers the float frames of a reader as 16-bit samples in one growing vector, which is then
 * handed to an OpenAL buffer whole.
 */
#include "platform/audio/AudioSamples.h"

#include "platform/audio/AudioReader.h"

#include <AL/al.h>

#include <algorithm>
#include <cmath>
#include <numeric>

static std::int16_t ToSample(float value)
{
    // Without the clamp a peak of 1.5 would become 49150, which 16 bits cannot hold.
    return static_cast<std::int16_t>(std::lrint(std::clamp(value, -1.0f, 1.0f) * 32767));
}

std::size_t AudioSamples::Append(AudioReader& reader, bool mono, std::size_t frames)
{
    const auto channels = static_cast<std::size_t>(reader.GetChannels());
    thread_local std::vector<float> read; // for all, so that it need not be made anew for each
    // It only grows, since shrinking it would mean zeroing the tail again at the next larger read.
    read.resize(std::max(read.size(), frames * channels));
    const std::size_t got = reader.Read(read.data(), frames);
    isMono = mono;
    const std::size_t start = samples.size(), copies = mono ? 1 : 2; // of a frame that is mixed down
    // Sized by the frames that came, so a short read at the end adds no silence.
    samples.resize(start + got * copies);
    std::int16_t* to = samples.data() + start;
    const float* const end = read.data() + got * channels;
    if (!mono && channels == 2) {
        std::transform(static_cast<const float*>(read.data()), end, to, ToSample);
        return got;
    }
    // The mean stays within -1 to 1, where a sum could clip. For stereo output it is written
    // twice: a mono file, or one with six channels, sounds the same left and right.
    for (const float* frame = read.data(); frame != end; frame += channels, to += copies)
        std::fill_n(to, copies,
                    ToSample(std::accumulate(frame, frame + channels, 0.0f) / static_cast<float>(channels)));
    return got;
}

void AudioSamples::Upload(unsigned buffer, int rate) const
{
    // OpenAL copies the samples, so they may be cleared right afterwards.
    alBufferData(buffer, isMono ? AL_FORMAT_MONO16 : AL_FORMAT_STEREO16, samples.data(),
                 static_cast<ALsizei>(GetBytes()), rate);
}
