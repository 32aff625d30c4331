#pragma once

#include "platform/audio/AudioSource.h"

#include <memory>
#include <string>
#include <string_view>
#include <vector>

// An emulated audio CD: the sound files of one folder in the order of their names. The setting "CD Folder" names the
// folder.
class CompactDisc {
public:
    static constexpr int FRAMES_A_SECOND = 75; // the disc's own measure of length
    static constexpr int FULL_VOLUME = 65535;

    // Null without a folder, or when nothing in it can be played.
    static std::unique_ptr<CompactDisc> Open(std::string_view folder);
    ~CompactDisc();

    int GetTrackCount() const { return static_cast<int>(tracks.size()); }
    int GetTrackLength(int track) const;      // in frames; 0 for a track that is not there. The first track is 1
    bool Play(int track, float startSeconds); // to the track's end
    void Stop();

    // 0 to 65535. It belongs to the machine, not to the disc: it can be set without one, and outlives it.
    static void SetVolume(int volume);
    static int GetVolume();

private:
    CompactDisc() = default;

    struct Track {
        std::string file;
        int length;
    };

    std::vector<Track> tracks;
    AudioSource source;
};
