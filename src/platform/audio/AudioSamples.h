#pragma once

#include <cstddef>
#include <cstdint>
#include <vector>

class AudioReader;

// Samples on their way into a buffer of the mixer: 16 bits, one channel for what stands in space, two for the rest.
// Keeps its memory when it is used again.
class AudioSamples {
public:
    void Clear() { samples.clear(); }
    // Reads on; answers how many frames came. All must be of the same kind.
    std::size_t Append(AudioReader& reader, bool mono, std::size_t frames);
    void Upload(unsigned buffer, int rate) const;

    std::int64_t GetFrames() const { return static_cast<std::int64_t>(samples.size() / (isMono ? 1 : 2)); }
    std::size_t GetBytes() const { return samples.size() * sizeof(std::int16_t); }

private:
    bool isMono = false;
    std::vector<std::int16_t> samples;
    std::vector<float> read;
};
