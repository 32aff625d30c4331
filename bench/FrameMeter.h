#pragma once

#include "bench/FrameSampler.h"

#include "platform/Clock.h"

class VeldanApp;

// Runs frames of the whole program, and measures the processor time that the game thread needs for each. There is one
// in a process, because it replaces the game's clock and the driver's drawing for good.
class FrameMeter {
public:
    static constexpr int FRAMES_PER_SECOND = 60;

    explicit FrameMeter(VeldanApp& app_);

    void RunFrame();
    void Reset(); // forgets what has been measured
    double GetMean() const { return sum / count; }
    void Report() const; // the longest frame and what it did, how many were too long to be smooth, and the draws

private:
    // The game's time. It moves on by a sixtieth of a second with each frame, and by the thread's own time within one:
    // so work that has a time budget is spread over frames, as it is in a real game.
    class Time : public SteppedTime {
    public:
        using SteppedTime::SteppedTime;
        void BeginFrame();
        std::uint64_t Nanoseconds() override;

    private:
        double start = GetThreadSeconds();
    };

    static double GetThreadSeconds();

    VeldanApp& app;
    Time clock{Clock::Seconds()};
    FrameSampler sampler;
    double sum = 0, worst = 0;
    int count = 0, hitches = 0;
};
