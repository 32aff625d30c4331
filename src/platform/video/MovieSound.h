#pragma once

#include "platform/audio/AudioReader.h"
#include "platform/video/MovieTrack.h"

#include <memory>
#include <string_view>
#include <vector>

struct SwrContext;

// The audio track of a movie, in stereo.
class MovieSound : public AudioReader {
public:
    static std::unique_ptr<MovieSound> Open(std::string_view file); // null if the movie is silent
    ~MovieSound() override;

    int GetRate() const override { return track->GetRate(); }
    int GetChannels() const override { return 2; }
    std::int64_t GetLength() const override;
    std::size_t Read(float* samples, std::size_t frames) override;
    bool Seek(std::int64_t frame) override;

private:
    MovieSound() = default;
    bool Decode();

    std::unique_ptr<MovieTrack> track;
    SwrContext* converter = nullptr;
    int format = 0; // what the converter takes: a track may change on its way
    int channels = 0;
    std::vector<float> decoded; // stereo, not yet read
    std::size_t taken = 0;      // floats of `decoded` that were read
};
