/*
 * Plays a story with each kind of wait against a stepped clock and records in which tick it goes
 * on.
 */
#include "tests/stage/Part.h"

#include "platform/Clock.h"

#include <gtest/gtest.h>

#include <stdexcept>
#include <string>

namespace {

Play TellStory(std::string& told, const bool& door)
{
    told += "a";
    co_yield 1;
    told += "b";
    co_yield 3;
    told += "c";
    co_yield 0.5;
    told += "d";
    co_yield Wait([&] { return door; }, 10.0);
    told += "e";
    co_yield Wait([] { return false; }, 0.25);
    told += "never";
}

// One letter a tick of 0.1 s: what the part did in it, "." when it rested.
TEST(Part, RestsForTicksSecondsAndConditions)
{
    SteppedTime time(100);
    Clock::SetSource(&time);
    std::string told, all;
    bool door = false;
    Performance performance(std::make_unique<Play>(TellStory(told, door)));
    for (int tick = 0; tick < 15; ++tick) {
        told.clear();
        door = tick == 12;
        ASSERT_TRUE(performance.Tick());
        all += told.empty() ? "." : told;
        time.Step(0.1);
    }
    // The 0.5 s begin in tick 4 and end in tick 9; the door opens in tick 12. The last wait has
    // lasted 0.2 s in tick 14 and exceeds its 0.25 s in the next.
    EXPECT_EQ(all, "ab..c....d..e..");
    EXPECT_THROW(performance.Tick(), std::runtime_error);
    Clock::SetSource(nullptr);
}

} // namespace
