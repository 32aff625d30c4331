#pragma once

#include <cstdint>

// The program's one source of time. Every clock, time-out, seed and time stamp derives from it, so that a test can play
// an hour in a second, deterministically. Nothing else in the program reads the system's time or sleeps.

class TimeSource {
public:
    virtual ~TimeSource() = default;
    virtual std::uint64_t Nanoseconds() = 0;           // never goes back
    virtual void Sleep(std::uint64_t nanoseconds) = 0; // returns when that time has passed on this source
};

// A fake clock that stands still until it is advanced; sleeping advances it. A test that runs several programs in
// lockstep derives from it and yields in Sleep.
class SteppedTime : public TimeSource {
public:
    explicit SteppedTime(double seconds = 0);

    void Step(double seconds);
    std::uint64_t Nanoseconds() override { return now; }
    void Sleep(std::uint64_t nanoseconds) override { now += nanoseconds; }

private:
    std::uint64_t now;
};

class Clock {
public:
    // Null = the system's time. The source belongs to the caller and outlives its use.
    static void SetSource(TimeSource* source) { timeSource = source; }
    static bool IsStepped() { return timeSource; }

    static double Seconds() { return static_cast<double>(Counter()) * 1e-9; }
    // Wraps after 49 days: compare unsigned differences only.
    static std::uint32_t Milliseconds() { return static_cast<std::uint32_t>(Counter() / 1000000); }
    static std::uint64_t Counter(); // nanoseconds; the finest there is
    static constexpr std::uint64_t COUNTS_PER_SECOND = 1000000000;
    static void Sleep(double seconds);

private:
    static inline TimeSource* timeSource = nullptr;
};
