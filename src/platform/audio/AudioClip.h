#pragma once

#include "platform/Background.h"
#include "platform/audio/AudioSamples.h"

#include <cstddef>
#include <cstdint>
#include <memory>
#include <string>
#include <string_view>

// A sound file, decoded once into an OpenAL buffer and shared by every source that plays it. The last pointer frees it.
// It is decoded in the background: the first call that needs its length, size or buffer waits for that.
class AudioClip {
public:
    // Positional sounds are mixed down to mono, the others play in stereo. A file is decoded at most once for each of
    // these uses. Null if the file cannot be read or no device is open; a truncated file plays as far as it goes, and
    // has no buffer if it ends before its first sample.
    static std::shared_ptr<const AudioClip> Load(std::string_view file, bool inSpace);
    ~AudioClip();

    bool IsInSpace() const { return inSpace; }
    int GetRate() const { return rate; }
    std::int64_t GetLength() const { return Get().length; } // frames
    std::size_t GetSize() const { return Get().size; }      // bytes
    unsigned GetBuffer() const { return Get().buffer; }

    static std::size_t GetTotalSize(); // bytes of all clips alive
    // Called by the device before it closes. Clips that are still held cannot be played again.
    static void FreeAll();

private:
    struct Contents {
        std::int64_t length = 0;
        std::size_t size = 0;
        unsigned buffer = 0;
    };

    AudioClip() = default;
    const Contents& Get() const;

    std::string key;
    bool inSpace = false;
    int rate = 0;
    mutable Contents contents;
    mutable Background::Task<AudioSamples> decoding;
};
