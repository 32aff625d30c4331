#pragma once

#include "platform/audio/AudioReader.h"

#include <memory>
#include <string>
#include <string_view>

// Decodes a sound file: WAV, FLAC, Ogg Vorbis, Opus or MP3, recognised by content, not by extension.
class SoundFile : public AudioReader {
public:
    // Null for a file that is missing or holds no sound.
    static std::unique_ptr<SoundFile> Open(std::string_view name);
    static std::unique_ptr<SoundFile> OpenResolved(const std::string& path); // also in the background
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
