#pragma once

#include "platform/audio/AudioSource.h"
#include "platform/video/MovieTrack.h"

#include <cstdint>
#include <memory>
#include <string_view>
#include <vector>

struct SwsContext;

// Movie playback with FFmpeg. The caller steps it frame by frame:
//
//     if (movie->IsFrameDue()) { movie->DecodeFrame(); draw movie->GetPixels(); movie->NextFrame(); }
//
// The audio plays by itself and sets the pace; a silent movie follows the program's clock. A caller that is late gets
// frames skipped, but never the last one.
class Movie {
public:
    // The format is recognised by content, not by extension. Null if it cannot be played.
    static std::unique_ptr<Movie> Open(std::string_view file);
    ~Movie();

    int GetWidth() const { return track->GetWidth(); }
    int GetHeight() const { return track->GetHeight(); }
    int GetFrameCount() const { return static_cast<int>(times.size()); }
    int GetFrame() const { return frame; } // the current one, from 1

    bool IsFrameDue(); // playback starts with the first call
    // Brings the current frame into the pixels. False when the file is damaged there: they keep the frame before.
    bool DecodeFrame();
    // Four bytes a pixel: red, green, blue, 255; the top row first. Black before the first frame.
    const std::uint8_t* GetPixels() const { return pixels.data(); }
    void NextFrame();           // after the last frame the movie restarts
    void GoToFrame(int number); // it is due at once

    void SetPaused(bool on);
    void SetVolume(int volume); // 0 to 32768

private:
    Movie() = default;
    double GetTime();
    double TimeOf(int number) const { return times[static_cast<std::size_t>(number - 1)]; }
    void MoveClock(double movieTime);

    std::unique_ptr<MovieTrack> track;
    std::vector<double> times; // when each frame is shown, in seconds
    std::vector<std::uint8_t> pixels;
    SwsContext* converter = nullptr;
    AudioSource sound; // not loaded for a silent movie

    int frame = 1;
    int decoded = 0; // the frame that the track gave last
    bool started = false;
    bool paused = false;
    double clockAtZero = 0; // the program's clock when the movie was at 0; while paused, the movie's time
};
