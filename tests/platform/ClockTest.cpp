/*
 * Checks that stepped time moves every clock, and that Random gives a fixed sequence for a seed.
 */
#include "platform/Clock.h"
#include "platform/Random.h"

#include <gtest/gtest.h>

TEST(Clock, AllClocksFollowTheSteppedSource)
{
    SteppedTime time(4294967); // just before the milliseconds wrap
    Clock::SetSource(&time);
    const std::uint32_t before = Clock::Milliseconds();
    time.Step(1.0 / 32);
    EXPECT_EQ(Clock::Seconds(), 4294967.03125);
    EXPECT_EQ(Clock::Seconds(), 4294967.03125) << "it stands within a tick";
    Clock::Sleep(2);
    Clock::Sleep(-1);
    // 4294967 s is 296 ms before 2^32 ms. The unsigned difference is right across the wrap: 31.25
    // + 2000 ms, and nothing for the negative sleep.
    EXPECT_EQ(Clock::Milliseconds() - before, 2031u);
    EXPECT_LT(Clock::Milliseconds(), before);
    Clock::SetSource(nullptr);

    const std::uint64_t start = Clock::Counter();
    Clock::Sleep(0.01);
    EXPECT_GE(Clock::Counter() - start, 10000000u);
}

TEST(Random, SameSeedSameNumbers)
{
    Random::Seed(1);
    for (const int expected : {41, 18467, 6334, 26500, 19169, 15724})
        EXPECT_EQ(Random::Draw(), expected);
    Random::Seed(1);
    // Uses up no number: the next call still gets 41, and 41 % 10 is 1.
    EXPECT_EQ(Random::Below(0), 0);
    EXPECT_EQ(Random::Below(10), 1);
    EXPECT_EQ(Random::Below(0xFFFFFFFF), 18467);
}
