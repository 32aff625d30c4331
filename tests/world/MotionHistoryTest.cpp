/*
 * Checks a record of timed positions and rotations that can be asked for the state at another
 * time. Samples go in by time, and queries interpolate between neighbours or go on beyond the
 * oldest one. A table covers the edge cases, and a second test shows that the record stops growing
 * once it is full.
 */
#include "world/cameras/MotionHistory.h"

#include "tests/engine/Allocations.h"

#include <gtest/gtest.h>

namespace {

// The object is at x and turned by x / 10 radians.
struct Sample {
    float time, x;
};

void Add(MotionHistory& history, const Sample& sample)
{
    // Position and angle both follow from x, so one number states what either query should return.
    history.AddSample(sample.time, {sample.x, 0, 0}, NiMatrix3::ZRotation(sample.x / 10));
}

TEST(MotionHistory, GivesPositionAndRotationAtAnyTime)
{
    // Before the oldest sample the position goes on along the first two, but the rotation stays: 2
    // - 4 * 1 = -2, turned as at 2. In the horizon case the sample at 0 is gone, so the line
    // through 1 and 2 gives -1 at 0.5. After the clock is set back to 1.5, the sample at 1.8 no
    // longer counts.
    const struct {
        const char* what;
        std::vector<Sample> samples;
        float time, x, turnedAsAt;
    } cases[] = {
        {"no sample", {}, 1, 0, 0},
        {"one sample", {{1, 4}}, 0.5f, 4, 4},
        {"between samples", {{1, 0}, {1.5f, 2}, {2, 10}}, 1.75f, 6, 6},
        {"on the oldest sample", {{1, 3}, {2, 10}}, 1, 3, 3},
        {"on the newest sample", {{1, 3}, {2, 10}}, 2, 10, 10},
        {"before the oldest sample", {{1, 2}, {1.5f, 4}, {2, 10}}, 0, -2, 2},
        {"one sample beyond the horizon is kept", {{0, 9}, {1, 0}, {2, 2}, {2.5f, 8}}, 0.5f, -1, 0},
        {"a second sample at the same time wins", {{1, 0}, {2, 1}, {2, 8}}, 1.5f, 4, 4},
        {"the clock was set back", {{1, 0}, {1.8f, 9}, {1.5f, 2}}, 1.25f, 1, 1},
    };
    for (const auto& c : cases) {
        MotionHistory history;
        for (const Sample& sample : c.samples)
            Add(history, sample);
        EXPECT_NEAR(history.GetPosition(c.time).x, c.x, 1e-5f) << c.what;
        const NiPoint3 wanted = NiMatrix3::ZRotation(c.turnedAsAt / 10).GetCol(0);
        EXPECT_LT(history.GetRotation(c.time).GetCol(0).AngleTo(wanted), 1e-4f) << c.what;
    }
}

TEST(MotionHistory, StopsAllocatingOnceItHoldsItsHorizon)
{
    MotionHistory history;
    float time = 0;
    const auto fly = [&](float until) {
        // A step of 1/64 is exact in binary, so the time gathers no rounding error and 19.25 falls
        // right on a sample.
        for (; time < until; time += 1 / 64.0f)
            Add(history, {time, time * time});
    };
    // Fills the record first; the 16 seconds after that must make do with the memory it has.
    fly(4);
    const Allocations allocations;
    fly(20);
    EXPECT_EQ(allocations.Count(), 0u);
    EXPECT_NEAR(history.GetPosition(19.25f).x, 19.25f * 19.25f, 1e-3f);
}

} // namespace
