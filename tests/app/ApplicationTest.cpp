/*
 * Checks how an application's frames move the game clock. The fixture is itself an application fed
 * by a hand-stepped time source: Step advances that source, runs one Tick and returns how far the
 * global gameClock went. Scale, game time and pause requests are set between steps, and the pause
 * callbacks are counted.
 */
#include "app/RKApplication.h"
#include "framework/GameClock.h"
#include "platform/Clock.h"

#include <gtest/gtest.h>
#include <limits>

namespace {

class Application : public testing::Test, public RKApplication {
protected:
    Application()
    {
        // The source must be in place before UpdateTime takes the first measurement, and is
        // withdrawn in the destructor because it points to a member.
        Clock::SetSource(&time);
        gameClock = {};
        UpdateTime();
    }
    ~Application() override { Clock::SetSource(nullptr); }

    void OnPause() override { ++pauses; }
    void OnResume() override { ++resumes; }
    float Step(double seconds) // how far the game's time moved
    {
        const float before = gameClock.gameTime;
        time.Step(seconds);
        Tick();
        return gameClock.gameTime - before;
    }

    SteppedTime time{100};
    int pauses = 0, resumes = 0;
};

} // namespace

TEST_F(Application, GameTimeFollowsRealTime)
{
    EXPECT_EQ(gameClock.realTime, 0) << "the first measurement starts the clock";
    EXPECT_FLOAT_EQ(Step(0.125), 0.125f);
    // One frame adds at most 0.25 s of game time, while real time takes the whole 2 s and so
    // reaches 2.125.
    EXPECT_FLOAT_EQ(Step(2), 0.25f) << "a hitch";
    EXPECT_FLOAT_EQ(gameClock.realTime, 2.125f);
    SetTimeScale(2);
    EXPECT_FLOAT_EQ(Step(0.125), 0.25f);
    SetTimeScale(0);
    EXPECT_EQ(Step(0.125), 0);
    // The scale stays at the 0 set before, so the next step still moves nothing.
    SetTimeScale(std::numeric_limits<float>::infinity());
    SetTimeRate(std::numeric_limits<float>::quiet_NaN());
    SetGameTime(std::numeric_limits<float>::infinity());
    EXPECT_EQ(Step(0.125), 0) << "numbers that are none change nothing";

    SetTimeScale(1);
    // Neighbouring floats near 1e9 are 64 apart, so simply adding 0.001 would leave the time
    // unchanged for good.
    SetGameTime(1e9f);
    EXPECT_GT(Step(0.001), 0) << "a step too small for the number grows";
    SetGameTime(std::numeric_limits<float>::max());
    Step(0.001); // ends
    SetGameTime(-5);
    Step(0.001);
    EXPECT_EQ(gameClock.gameTime, 0);
}

TEST_F(Application, GameTimeKeepsItsSpeedForDays)
{
    for (const float hours : {1, 5, 10, 20, 100})
        for (const int rate : {60, 165, 240}) {
            // At 100 hours, or 360000 s, floats are 1/32 s apart, more than a frame at 60 a
            // second. What rounding takes from one frame has to be made up in later ones for ten
            // seconds to come out right.
            SetGameTime(hours * 3600);
            for (int frame = 0; frame < 10 * rate; ++frame)
                EXPECT_GE(Step(1.0 / rate), 0);
            EXPECT_NEAR(gameClock.gameTime - hours * 3600, 10, 0.05) << hours << " hours at " << rate;
        }
}

TEST_F(Application, PauseActsInTheNextFrame)
{
    SetPause(true);
    SetPause(false);
    EXPECT_FLOAT_EQ(Step(0.125), 0.125f);
    EXPECT_EQ(pauses + resumes, 0) << "asked and withdrawn";

    SetPause(true);
    EXPECT_FALSE(IsPaused());
    EXPECT_FLOAT_EQ(Step(0.125), 0.125f);
    EXPECT_TRUE(IsPaused());
    EXPECT_EQ(Step(0.125), 0);
    // Requests between two frames cancel out here too: the game stays paused without a second
    // callback.
    SetPause(false);
    SetPause(true);
    EXPECT_EQ(Step(0.125), 0);
    SetPause(false);
    EXPECT_EQ(Step(0.125), 0);
    EXPECT_FLOAT_EQ(Step(0.125), 0.125f);
    EXPECT_EQ(pauses, 1);
    EXPECT_EQ(resumes, 1);
}
