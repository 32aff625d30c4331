/*
 * Reads and writes sound files through libsndfile, and scales and fades sounds in memory. In
 * memory each channel is a list of floats of its own, while files interleave the channels, so
 * ReadSound and WriteSound convert between the two. Both throw std::runtime_error on failure.
 */
#include "SoundData.h"

#include <sndfile.h>

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <stdexcept>

void SoundData::Scale(double factor)
{
    for (Samples& channel : channels)
        for (float& sample : channel)
            sample = static_cast<float>(sample * factor);
}

void FadeEnds(SoundData& sound)
{
    for (Samples& channel : sound.channels) {
        // Half a millisecond up and 10 ms down at RATE, or the whole channel if it is shorter. The
        // first and last samples become exactly 0.
        const std::size_t up = std::min<std::size_t>(RATE / 2000, channel.size());
        const std::size_t down = std::min<std::size_t>(RATE / 100, channel.size());
        for (std::size_t i = 0; i < up; ++i)
            channel[i] *= static_cast<float>(i) / static_cast<float>(up);
        for (std::size_t i = 0; i < down; ++i)
            channel[channel.size() - 1 - i] *= static_cast<float>(i) / static_cast<float>(down);
    }
}

SoundData ReadSound(const std::string& file)
{
    SF_INFO info = {};
    SNDFILE* in = sf_open(file.c_str(), SFM_READ, &info);
    if (!in || info.frames == SF_COUNT_MAX) // a FLAC file that was cut does not know its length
        throw std::runtime_error(file + " cannot be read");
    std::vector<float> samples(static_cast<std::size_t>(info.frames * info.channels));
    const sf_count_t frames = sf_readf_float(in, samples.data(), info.frames);
    sf_close(in);

    SoundData sound;
    sound.rate = info.samplerate;
    sound.channels.resize(static_cast<std::size_t>(info.channels));
    // Goes by the frames that were really read, which may be fewer than the header promised.
    // Sample i of channel c lies at i * channels + c.
    for (std::size_t c = 0; c < sound.channels.size(); ++c)
        for (std::size_t i = 0; i < static_cast<std::size_t>(frames); ++i)
            sound.channels[c].push_back(samples[i * sound.channels.size() + c]);
    return sound;
}

void WriteSound(const std::string& file, const SoundData& sound)
{
    const int channels = static_cast<int>(sound.channels.size());
    const int format = file.ends_with(".flac") ? SF_FORMAT_FLAC : SF_FORMAT_WAV;
    std::vector<std::int16_t> samples;
    // Clamping comes before the conversion, since a height above 1 would not fit into 16 bits: 1.5
    // is stored as 32767.
    for (std::size_t i = 0; i < sound.GetLength(); ++i)
        for (const Samples& channel : sound.channels)
            samples.push_back(static_cast<std::int16_t>(std::lrint(std::clamp(channel[i], -1.0f, 1.0f) * 32767)));
    SF_INFO info = {0, sound.rate, channels, format | SF_FORMAT_PCM_16, 0, 0};
    SNDFILE* out = sf_open(file.c_str(), SFM_WRITE, &info);
    const auto frames = static_cast<sf_count_t>(sound.GetLength());
    const bool written = out && sf_writef_short(out, samples.data(), frames) == frames;
    // Of a FLAC file the end is written by the closing, which does not tell when the disk is full.
    if (!out || sf_close(out) != 0 || !written || ReadSound(file).GetLength() != sound.GetLength())
        throw std::runtime_error(file + " cannot be written");
}
