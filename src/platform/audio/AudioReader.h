#pragma once

#include <cstddef>
#include <cstdint>

// A source of samples: a sound file or the audio track of a movie. A frame is one sample of every channel.
class AudioReader {
public:
    virtual ~AudioReader() = default;

    // Memory for a second of samples is taken whatever the file really holds, and mixing takes the longer the higher
    // the rate is.
    static constexpr bool CanPlay(int rate, int channels)
    {
        constexpr int highestRate = 192000, mostChannels = 16;
        return rate >= 1 && rate <= highestRate && channels >= 1 && channels <= mostChannels;
    }

    virtual int GetRate() const = 0; // frames a second
    virtual int GetChannels() const = 0;
    virtual std::int64_t GetLength() const = 0; // frames, as far as known before reading: a cut file ends earlier

    // Reads interleaved samples, -1 to 1. Returns the number of frames, which is less than requested only at the end.
    virtual std::size_t Read(float* samples, std::size_t frames) = 0;
    virtual bool Seek(std::int64_t frame) = 0;
};
