/*
 * Reads sound files through libsndfile. `OpenResolved` turns away what cannot be played and only
 * then makes a `SoundFile`, so that `Read` and `Seek` can count on an open file. Both move the one
 * reading position of that file.
 */
#include "platform/audio/SoundFile.h"

#include "platform/Format.h"
#include "platform/debug/DebugOutput.h"
#include "platform/files/Path.h"

#include <sndfile.h>

#include <algorithm>
#include <filesystem>

// Closes the file when its `SoundFile` goes. Being defined here, it keeps libsndfile out of the
// header.
struct SoundFile::Handle {
    SNDFILE* file;
    ~Handle() { sf_close(file); }
};

std::unique_ptr<SoundFile> SoundFile::Open(std::string_view name) { return OpenResolved(ResolvePath(name)); }

std::unique_ptr<SoundFile> SoundFile::OpenResolved(const std::string& path)
{
    SF_INFO info = {};
    // A pipe or a device might never end.
    std::error_code error;
    const bool exists = std::filesystem::is_regular_file(path, error);
    SNDFILE* file = exists ? sf_open(path.c_str(), SFM_READ, &info) : nullptr;
    if (!file || !CanPlay(info.samplerate, info.channels)) {
        const char* problem = !exists ? "there is no such file"
                              : file  ? "it has an impossible rate or number of channels"
                                      : sf_strerror(nullptr);
        DebugOutput(Format("Cannot read the sound file %s: %s\n", path.c_str(), problem));
        // No `Handle` owns the file yet.
        if (file)
            sf_close(file);
        return nullptr;
    }
    std::unique_ptr<SoundFile> sound(new SoundFile);
    sound->handle = std::make_unique<Handle>(file);
    sound->rate = info.samplerate;
    sound->channels = info.channels;
    sound->length = std::max<std::int64_t>(info.frames, 0);
    return sound;
}

SoundFile::~SoundFile() = default;

std::size_t SoundFile::Read(float* samples, std::size_t frames)
{
    // Counts frames, not samples: 512 stereo frames need room for 1024 floats.
    const sf_count_t got = sf_readf_float(handle->file, samples, static_cast<sf_count_t>(frames));
    return got > 0 ? static_cast<std::size_t>(got) : 0;
}

bool SoundFile::Seek(std::int64_t frame) { return sf_seek(handle->file, frame, SEEK_SET) >= 0; }
