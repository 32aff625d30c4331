#pragma once

#include <cstdint>
#include <string>
#include <vector>

// Tells what the slowest frame did. The profiler would only name the step, such as "drawing" or "events", and what
// makes a frame slow is mostly a function that nobody has thought of timing.
//
// It looks where the game thread is, two thousand times a second, but only in frames that have already taken too long.
// So it does not slow down the others, and of a slow one it sees what makes it slow.
class FrameSampler {
public:
    FrameSampler();
    ~FrameSampler();
    FrameSampler(const FrameSampler&) = delete;
    FrameSampler& operator=(const FrameSampler&) = delete;

    void Reset() { worstTime = 0; }
    void BeginFrame(double allowedSeconds); // from then on it looks
    double EndFrame(double seconds);        // returns the frame's time without that of looking

    // The innermost functions that took a tenth of the worst frame's excess or more, each with its caller and its
    // share.
    std::string DescribeWorstFrame() const;

private:
    using Stack = std::vector<std::uintptr_t>; // return addresses, outermost first

    double worstTime = 0;
    std::vector<Stack> worst;
};
