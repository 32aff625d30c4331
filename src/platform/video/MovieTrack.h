#pragma once

#include <cstdint>
#include <memory>
#include <string_view>
#include <vector>

struct AVFrame;

// One track of a film file, picture or sound, read and decoded by itself. Several may read the same file.
class MovieTrack {
public:
    enum Kind { PICTURE, SOUND };

    // Null when the file cannot be read or has no such track.
    static std::unique_ptr<MovieTrack> Open(std::string_view file, Kind kind);
    ~MovieTrack();

    int GetWidth() const;
    int GetHeight() const;
    int GetRate() const;           // samples a second
    double GetDuration() const;    // seconds, as the file says
    double GetFrameLength() const; // seconds a picture lasts on average

    // The times in seconds, from 0, at which the pictures are shown, in their order; read from the whole file, which
    // need not say how many it has. Rewinds.
    std::vector<double> ListFrames();

    // The next picture or piece of sound; belongs to the track and lasts until the next call. Null at the end. What
    // cannot be decoded is left out.
    const AVFrame* ReadFrame();
    double GetFrameTime() const; // of the last one, in seconds from 0; below 0 when the file does not tell
    bool Seek(double seconds);   // the next frame is that one or one before it

private:
    MovieTrack() = default;

    struct State;
    std::unique_ptr<State> state;
};
