#pragma once

#include "platform/audio/AudioReader.h"

#include <memory>
#include <string_view>

// A sound file on disk: WAV, FLAC, Ogg Vorbis, Opus or MP3, told by content, not by the name's ending.
class SoundFile : public AudioReader {
public:
    // Null for a file that is missing or holds no sound.
    static std::unique_ptr<SoundFile> Open(std::string_view name);
    ~SoundFile() override;

    int GetRate() const override { return rate; }
    int GetChannels() const override { return channels; }
    std::int64_t GetLength() const override { return length; }
    std::size_t Read(float* samples, std::size_t frames) override;
    bool Seek(std::int64_t frame) override;

private:
    SoundFile() = default;

    struct Handle;
    std::unique_ptr<Handle> handle;
    int rate = 0;
    int channels = 0;
    std::int64_t length = 0;
};
