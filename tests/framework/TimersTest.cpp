/*
 * Drives timers, value watchers and time-sliced processes with clocks that the tests move by hand.
 * Handlers and workers append to the shared text "heard", and each check compares that text, so it
 * covers order and number as well as content. For timers and watchers a step is an update followed
 * by ProcessEvents, which has to come before the text is read. For time slices Frame moves the
 * game clock, uses up part of the frame and lets the processes run.
 */
#include "tests/engine/Allocations.h"
#include "tests/framework/EventProgram.h"

#include "framework/GameClock.h"
#include "framework/events/FloatRangeWatcher.h"
#include "framework/events/TimeSliceProcess.h"
#include "platform/Clock.h"
#include "platform/Format.h"

#include <algorithm>
#include <limits>
#include <memory>
#include <optional>
#include <vector>

namespace {

constexpr std::int32_t ALARM = 0x800101;

// Notes each event: its value, or else the time at which it was due.
void Note(RKEventHandlerObject*, RKEvent* event)
{
    const auto* value = Cast<RKFloatEvent>(event);
    heard += Format("%g ", value ? value->GetValue() : event->GetTimestamp());
}

// Hands the event on, so that a second handler for the same event has its turn too.
void PassOn(RKEventHandlerObject* receiver, RKEvent* event) { receiver->CallNextHandler(event); }

class Timers : public EventProgram {
protected:
    Timers()
    {
        g_kEventManager.GetHandlers().Register<&Note>("Note");
        sleeper.AddInstanceHandler(ALARM, "Note");
    }

    // Without an event of its own the timer gets an ALARM for the sleeper, since a timer without
    // an event is refused. The manager may delete the timer, so the pointer is good only while the
    // timer is known to exist.
    RKTimer* AddTimer(float start, float delay = 0, float duration = 0, RKEvent* event = nullptr)
    {
        auto* timer = new RKTimer;
        timer->SetTimerStart(start);
        timer->SetDelay(delay);
        timer->SetDuration(duration);
        timer->SetEvent(event ? event : NewEvent(ALARM, nullptr, &sleeper));
        EXPECT_TRUE(g_kTimerManager.AddTimer(timer));
        return timer;
    }

    // Returns only what was heard in this step, because the text is cleared first.
    static std::string Update(float now)
    {
        heard.clear();
        g_kTimerManager.Update(now);
        g_kEventManager.ProcessEvents();
        return heard;
    }

    RKEventHandlerObject sleeper;
};

TEST_F(Timers, FireWhenTheyAreDueAndSayWhenThatWas)
{
    const float for_ever = -1, infinity = std::numeric_limits<float>::infinity();
    // The events carry the time at which they were due, not that of the update. In the second row
    // an update at 3.5 yields 0, 1, 2 and 3 at once, and the one at 4 adds 4. In the row with the
    // delay -1 the timer fires once per update, just as without a delay.
    struct {
        float start, delay, duration;
        std::vector<float> updates;
        const char* fired; // ends with the number of timers left
    } cases[] = {
        {10, 0, 0, {9.9f, 10.5f, 11}, "10 | 0"},
        {0, 1, for_ever, {3.5f, 4}, "0 1 2 3 4 | 1"},
        {0, 1, 2.5f, {0.5f, 1.5f, 2.5f}, "0 1 2 | 0"},
        {0, 1, 2.5f, {0, 1}, "0 | 0"},                        // exactly when it is due: it ends
        {1, 0, for_ever, {1, 2, 2, 3}, "1 1 2 | 1"},          // without a delay once whenever the clock has moved
        {1e9f, 1, for_ever, {1e9f, 2e9f}, "1e+09 1e+09 | 1"}, // a second is nothing there
        {1, 1, for_ever, {1e30f}, "1 1e+30 | 1"},             // it does not catch up with a leap of the clock
        {1, -1, 10, {2, 3, 4}, "1 2 3 | 1"},
        {1, infinity, for_ever, {2, 3}, "1 | 1"},
    };
    for (const auto& test : cases) {
        std::string fired;
        AddTimer(test.start, test.delay, test.duration);
        for (float now : test.updates)
            fired += Update(now);
        // Counts the timers that still exist as objects, which shows that a finished one is
        // deleted and not merely taken off the list.
        const int left = RKObject::GetAllObjects<RKTimer>().size();
        EXPECT_EQ(fired + Format("| %d", left), test.fired);
        g_kTimerManager.DeleteAllTimers();
    }
}

TEST_F(Timers, OfOneTimeTheLastAddedGoesFirst)
{
    std::vector<RKTimer*> timers;
    for (float value : {1, 2, 3})
        timers.push_back(AddTimer(5, 1, -1, NewEvent<RKFloatEvent>(ALARM, nullptr, &sleeper, value)));
    EXPECT_EQ(Update(5), "3 2 1 ");
    // Firing puts each timer back for its next time in the order in which it fired: 3, 2, 1. The
    // last one put back goes first, so the order turns round at every step.
    EXPECT_EQ(Update(6), "1 2 3 ");
    // By itself the next step would give 3 2 1. Adding the first timer again puts it in front of
    // the others.
    g_kTimerManager.AddTimer(timers[0]); // once more: it moves, and stands there once
    EXPECT_EQ(Update(7), "1 3 2 ");

    // The clock stood at 7 and now reads 107, so timers due at 8 are due at 108 and keep their
    // order.
    g_kTimerManager.ShiftTimes(107);
    EXPECT_EQ(Update(107.5f), "");
    EXPECT_EQ(Update(108), "2 3 1 ");
    // Each manager knows only its own timers.
    EXPECT_FALSE(g_kRealtimeTimerManager.DeleteTimer(timers[0]->GetObjID()));
    // Deleting a timer directly also takes it out of its manager. RemoveTimer only takes it out,
    // which is why the second one is deleted by hand further down.
    delete timers[0];
    EXPECT_TRUE(g_kTimerManager.RemoveTimer(timers[1]->GetObjID()));
    EXPECT_EQ(Update(109), "3 ");
    EXPECT_TRUE(g_kTimerManager.DeleteTimersForDestination(&sleeper, ALARM));
    EXPECT_EQ(Update(110), "");
    delete timers[1];

    RKTimer mute;
    EXPECT_FALSE(g_kTimerManager.AddTimer(&mute));
}

TEST_F(Timers, AndTheirEventsAllocateNothingOnceWarm)
{
#ifdef __SANITIZE_ADDRESS__
    GTEST_SKIP() << "every object comes from the heap here";
#endif
    g_kEventManager.GetHandlers().Register<&PassOn>("PassOn");
    RKEventHandlerObject listener;
    listener.AddInstanceHandler(ALARM, "PassOn");
    g_kEventManager.AddBroadcastHandler(ALARM, &listener, "PassOn");
    // Staggered starts keep several timers in the list, so every step of the run has to sort them
    // in again.
    for (float start : {0, 1, 2})
        AddTimer(start, 1, -1, NewEvent(ALARM, nullptr, &listener));
    float now = 0;
    const auto run = [&] {
        for (int i = 0; i < 100; ++i) {
            g_kTimerManager.Update(now += 0.3f);
            g_kEventManager.ProcessEvents();
        }
    };
    // The first run may allocate whatever is then kept for reuse. Only the second, the same
    // length, is counted.
    run();
    const Allocations allocations;
    run();
    EXPECT_EQ(allocations.Count(), 0u);
}

TEST_F(Timers, WatchersTellWhatTheValueCrossed)
{
    float charge = 1;
    FloatRangeWatcher watcher;
    // Without a variable to watch, this must simply do nothing.
    watcher.CheckValue();
    watcher.SetWatchedVariable(&charge);
    const auto add = [&](float threshold, FloatRangeWatcher::Kind kind) {
        // The threshold is only the event's first value. What arrives is the watched value at the
        // time of the check, such as 0.49 for the threshold 0.5.
        return watcher.AddRangeCheck(threshold, kind, NewEvent<RKFloatEvent>(ALARM, nullptr, &sleeper, threshold));
    };
    const auto half = add(0.5f, FloatRangeWatcher::FRW_BELOW);
    const auto quarter = add(0.25f, FloatRangeWatcher::FRW_BOTH);
    add(0.75f, FloatRangeWatcher::FRW_ABOVE);
    // A check without an event is allowed and sends nothing, even when its threshold is crossed.
    const auto full = watcher.AddRangeCheck(1, FloatRangeWatcher::FRW_BOTH, nullptr);
    EXPECT_EQ(half, FloatRangeWatcher::RID_INVALID + 1);

    const auto check = [&](float value) {
        charge = value;
        heard.clear();
        watcher.CheckValue();
        g_kEventManager.ProcessEvents();
        return heard;
    };
    EXPECT_EQ(check(0.5f), ""); // reaching it from above is not below it
    EXPECT_EQ(check(0.49f), "0.49 ");
    // Reaching a threshold from below already counts as above it, while reaching it from above
    // does not count as below.
    EXPECT_EQ(check(0.75f), "0.75 ");
    // The value falls past 0.5 and 0.25, and each sends an event. The check at 0.75 is passed too,
    // but it reports only the way up.
    EXPECT_EQ(check(0.1f), "0.1 0.1 ");
    EXPECT_EQ(check(2), "2 2 ");
    watcher.RemoveRangeCheck(quarter);
    watcher.RemoveRangeCheck(full);
    // Removing the invalid number has no effect.
    watcher.RemoveRangeCheck(FloatRangeWatcher::RID_INVALID);
    EXPECT_EQ(check(-1), "-1 ");
    EXPECT_EQ(check(std::numeric_limits<float>::infinity()), "inf ");

    // Adding one between the old and the new value sends nothing.
    charge = 0.1f;
    // The fall from infinity to 0.1 went past 0.5 without a check, and it is not reported later
    // either: the next check sends nothing.
    add(0.3f, FloatRangeWatcher::FRW_BOTH);
    EXPECT_EQ(check(0.2f), "");
}

// -- Time slices ------------------------------------------------------------------------------------------------------

// Works for so many seconds of the frame and writes its name.
class Worker : public TimeSliceProcess {
public:
    Worker(char name_, std::int32_t row, double work_) : name(name_), work(work_) { SetPriority(row); }
    // Sleeping moves the clock, so the work uses up the frame's time. Deleting itself has to be
    // the last step, as no member may be touched after it.
    void Update(double deadline) override
    {
        TimeSliceProcess::Update(deadline);
        heard += name;
        Clock::Sleep(work);
        if (ends)
            delete this;
    }
    bool ends = false;

private:
    char name;
    double work;
};

class TimeSlices : public testing::Test {
protected:
    TimeSlices()
    {
        Clock::SetSource(&time);
        TimeSliceProcess::ClearAll();
        // The game clock is global, so frame number and times start from zero for each test and
        // are cleared again afterwards.
        gameClock = {};
    }
    ~TimeSlices() override
    {
        Clock::SetSource(nullptr);
        gameClock = {};
    }

    // A frame whose other work takes 0.02 s.
    std::string Frame()
    {
        ++gameClock.frame;
        gameClock.gameTime += 1;
        // Taken before the clock moves, so that 0.02 s of the frame are already gone when the
        // processes get their turn.
        gameClock.frameStart = Clock::Seconds();
        time.Step(0.02);
        heard.clear();
        TimeSliceProcess::UpdateAll();
        return heard;
    }

    SteppedTime time;
};

TEST_F(TimeSlices, ShareTheTimeThatFramesLeave)
{
    // Sixteen equal frames pass first, so the processes start after a steady run of frame times.
    for (int i = 0; i < 16; ++i)
        Frame();
    Worker always('0', 0, 0), a('a', 1, 0.001), b('b', 1, 0.001), c('c', 2, 0.001), d('d', 3, 0.001);
    TimeSliceProcess::UpdateAll(); // the frame that made them
    EXPECT_EQ(heard, "");
    std::string rows;
    // Two rounds of seven frames. Row 0 runs in each, which makes 14. Row 1 has 8 turns, shared by
    // a and b, row 2 has 4 and row 3 has 2. Together that is 28, two letters per frame.
    for (int i = 0; i < 14; ++i)
        rows += Frame();
    // Row 1 four times in seven, by turns; row 2 twice, row 3 once.
    EXPECT_EQ(rows.size(), 28u);
    EXPECT_EQ(std::count(rows.begin(), rows.end(), '0'), 14);
    EXPECT_EQ(std::count(rows.begin(), rows.end(), 'a'), 4);
    EXPECT_EQ(std::count(rows.begin(), rows.end(), 'b'), 4);
    EXPECT_EQ(std::count(rows.begin(), rows.end(), 'c'), 4);
    EXPECT_EQ(std::count(rows.begin(), rows.end(), 'd'), 2);

    always.SetDelay(1.5); // seconds of game time: every second frame
    // A priority below 0 behaves like row 0.
    always.SetPriority(-5);
    std::string times;
    for (int i = 0; i < 4; ++i)
        times += Frame()[0] == '0' ? 'x' : '.';
    EXPECT_EQ(times, ".x.x");

    // Created with new, because it deletes itself in its first update. The frame after that must
    // run on without it.
    auto* mayfly = new Worker('m', 0, 0);
    mayfly->ends = true;
    always.SetDelay(0);
    EXPECT_EQ(Frame().substr(0, 2), "0m");
    EXPECT_EQ(Frame()[0], '0');
}

} // namespace
