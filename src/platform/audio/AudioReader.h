#pragma once

#include <cstddef>
#include <cstdint>

// Where samples come from: a sound file or the sound track of a film. A frame is one sample of every channel.
class AudioReader {
public:
    virtual ~AudioReader() = default;

    virtual int GetRate() const = 0; // frames a second
    virtual int GetChannels() const = 0;
    virtual std::int64_t GetLength() const = 0; // frames, as far as known before reading: a cut file ends earlier

    // Interleaved samples, -1 to 1. Answers how many frames came; fewer than asked for at the end only.
    virtual std::size_t Read(float* samples, std::size_t frames) = 0;
    virtual bool Seek(std::int64_t frame) = 0;
};
