#pragma once

#include <cstddef>
#include <cstdint>
#include <vector>

class AudioReader;

// A staging buffer of 16-bit samples for OpenAL: mono for positional sounds, stereo for the rest. It keeps its memory
// when it is reused.
class AudioSamples {
public:
    void Clear() { samples.clear(); }
    // Appends samples and returns the number of frames read. All calls must agree on `mono`.
    std::size_t Append(AudioReader& reader, bool mono, std::size_t frames);
    void Upload(unsigned buffer, int rate) const;

    std::int64_t GetFrames() const { return static_cast<std::int64_t>(samples.size() / (isMono ? 1 : 2)); }
    std::size_t GetBytes() const { return samples.size() * sizeof(std::int16_t); }

private:
    bool isMono = false;
    std::vector<std::int16_t> samples;
};
