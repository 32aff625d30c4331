#pragma once

#include <cstddef>
#include <cstdint>

// A source of samples: a sound file or the audio track of a movie. A frame is one sample of every channel.
class AudioReader {
public:
    virtual ~AudioReader() = default;

    virtual int GetRate() const = 0; // frames a second
    virtual int GetChannels() const = 0;
    virtual std::int64_t GetLength() const = 0; // frames, as far as known before reading: a cut file ends earlier

    // Reads interleaved samples, -1 to 1. Returns the number of frames, which is less than requested only at the end.
    virtual std::size_t Read(float* samples, std::size_t frames) = 0;
    virtual bool Seek(std::int64_t frame) = 0;
};
