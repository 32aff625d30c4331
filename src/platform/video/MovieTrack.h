#pragma once

#include <memory>
#include <string_view>
#include <vector>

struct AVFrame;

// Demuxes and decodes one track of a movie file, video or audio. Several may read the same file.
class MovieTrack {
public:
    enum Kind { VIDEO, SOUND };

    // Null when the file cannot be read or has no such track.
    static std::unique_ptr<MovieTrack> Open(std::string_view file, Kind kind);
    ~MovieTrack();

    int GetWidth() const;
    int GetHeight() const;
    int GetRate() const;        // samples a second
    double GetDuration() const; // seconds, as the file says

    // The presentation times of the video frames, in seconds from 0 and sorted. Reads the whole file, which need not
    // state its frame count, and rewinds.
    std::vector<double> ListFrames();

    // The next video frame or block of audio. It belongs to the track and is valid until the next call. Null at the
    // end. What cannot be decoded is skipped.
    const AVFrame* ReadFrame();
    double GetFrameTime() const; // of the last one, in seconds from 0; below 0 when the file does not tell
    bool Seek(double seconds);   // the next frame is that one or one before it

private:
    MovieTrack() = default;
    double GetFrameLength() const; // average seconds per video frame

    struct State;
    std::unique_ptr<State> state;
};
