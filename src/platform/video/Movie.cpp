/*
 * Plays a movie against a clock that the sound corrects. Open() lists the times of all frames;
 * IsFrameDue() compares the current one with GetTime(), DecodeFrame() reads the track up to it and
 * converts it to RGBA, and NextFrame() picks the next by time. Sound and picture read the file
 * through separate tracks, so MoveClock() has to bring the sound along at each jump.
 */
#include "platform/video/Movie.h"

#include "platform/Clock.h"
#include "platform/audio/AudioDevice.h"
#include "platform/video/MovieSound.h"

extern "C" {
#include <libavutil/frame.h>
#include <libavutil/imgutils.h>
#include <libswscale/swscale.h>
}

#include <algorithm>

std::unique_ptr<Movie> Movie::Open(std::string_view file)
{
    std::unique_ptr<Movie> movie(new Movie);
    movie->track = MovieTrack::Open(file, MovieTrack::VIDEO);
    if (!movie->track)
        return nullptr;
    const auto width = static_cast<unsigned>(movie->GetWidth());
    const auto height = static_cast<unsigned>(movie->GetHeight());
    // Refuses sizes whose pixel count would overflow, before the buffer is allocated from them.
    if (av_image_check_size(width, height, 0, nullptr) < 0)
        return nullptr;
    movie->times = movie->track->ListFrames();
    if (movie->times.empty())
        return nullptr;
    movie->pixels.resize(std::size_t{width} * height * 4);
    for (std::size_t i = 3; i < movie->pixels.size(); i += 4)
        movie->pixels[i] = 255;
    if (AudioDevice::IsOpen())
        movie->sound.OpenStream(MovieSound::Open(file), false);
    return movie;
}

Movie::~Movie() { sws_freeContext(converter); }

// While the sound plays it sets the clock, so the movie goes on where a shorter audio track ends.
double Movie::GetTime()
{
    if (paused)
        return clockAtZero;
    // Each call renews the zero point while the sound plays; after that the last one stays in
    // force.
    if (sound.GetStatus() == AudioSource::Status::PLAYING)
        clockAtZero = Clock::Seconds() - sound.GetTime();
    return Clock::Seconds() - clockAtZero;
}

void Movie::MoveClock(double movieTime)
{
    clockAtZero = paused ? movieTime : Clock::Seconds() - movieTime;
    if (!sound.IsLoaded())
        return;
    sound.Stop();
    sound.SetTime(static_cast<float>(movieTime));
    if (started && !paused)
        sound.Play();
}

bool Movie::IsFrameDue()
{
    if (!started) {
        started = true;
        // The clock starts here and not in Open(), so time spent before the first call skips no
        // frames.
        MoveClock(TimeOf(frame));
    }
    return GetTime() > TimeOf(frame) - 0.001; // the audio position is rounded
}

bool Movie::DecodeFrame()
{
    // The track reads forward only, so an earlier frame needs a seek. So does a start with nothing
    // decoded yet.
    if (decoded > frame || decoded == 0) {
        track->Seek(TimeOf(frame));
        decoded = 0;
    }
    const AVFrame* image = nullptr;
    while (decoded < frame) {
        const AVFrame* next = track->ReadFrame();
        if (!next) {
            // Marks the track as used up, so that an earlier frame asked for next makes it seek.
            decoded = GetFrameCount();
            return false;
        }
        image = next;
        // Damaged frames are missing and a seek may land earlier: the time stamp tells which frame this is.
        const double time = track->GetFrameTime();
        // With frames at 0, 0.04 and 0.08, a stamp of 0.04 finds index 1, which is frame 2. The
        // small margin absorbs rounding; without a usable stamp the frames are just counted.
        const auto at = std::lower_bound(times.begin(), times.end(), time - 1e-4);
        decoded = time < 0 || at == times.end() ? decoded + 1 : static_cast<int>(at - times.begin()) + 1;
    }
    // The track already stands at this frame, so the pixels stay as they are.
    if (!image)
        return true;
    const auto format = static_cast<AVPixelFormat>(image->format);
    converter = sws_getCachedContext(converter, image->width, image->height, format, GetWidth(), GetHeight(),
                                     AV_PIX_FMT_RGBA, SWS_BILINEAR, nullptr, nullptr, nullptr);
    if (!converter)
        return false;
    std::uint8_t* target = pixels.data();
    const int stride = GetWidth() * 4;
    sws_scale(converter, image->data, image->linesize, 0, image->height, &target, &stride);
    return true;
}

void Movie::NextFrame()
{
    if (frame == GetFrameCount()) {
        GoToFrame(1);
        return;
    }
    const double now = GetTime();
    ++frame;
    // With 25 frames a second and frame 1 left at 0.13 s, frames 2 and 3 are passed over and frame
    // 4, due at 0.12, is next.
    while (frame < GetFrameCount() && TimeOf(frame + 1) <= now)
        ++frame;
}

void Movie::GoToFrame(int number)
{
    frame = std::clamp(number, 1, GetFrameCount());
    MoveClock(TimeOf(frame));
}

void Movie::SetPaused(bool on)
{
    if (paused == on)
        return;
    // Taken before the flag changes, because clockAtZero means something else on each side of it.
    const double now = GetTime();
    paused = on;
    clockAtZero = on ? now : Clock::Seconds() - now;
    if (on)
        sound.Stop();
    else if (started)
        sound.Resume();
}

void Movie::SetVolume(int volume) { sound.SetGain(static_cast<float>(volume) / 32768); }
