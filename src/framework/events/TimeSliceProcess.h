#pragma once

#include "framework/objects/ClassTable.h"

#include <cstdint>

// Time-sliced background work. Once a frame, after events and AI, processes whose delay has passed run round-robin in
// the time that is left: a frame may take as long as the last sixteen took on average.
//
// All processes of priority 0 run in every frame. Of the priorities 1 to 3 one is chosen in each frame, 1 most often
// and 3 least, and runs at least one process; the other two use what time is left. A process does not run in the frame
// that created it.
//
// A process may end or make others while it runs.
class TimeSliceProcess {
public:
    static constexpr ClassRecord ms_RTTI{{"TimeSliceProcess", nullptr}};
    enum Row : std::int32_t { UNSTOPPABLE, CRITICAL, NORMAL, LOW, ROWS };

    TimeSliceProcess(); // with priority NORMAL
    virtual ~TimeSliceProcess();
    TimeSliceProcess(const TimeSliceProcess&) = delete;
    TimeSliceProcess& operator=(const TimeSliceProcess&) = delete;

    // Does its work and returns before the deadline, in seconds since the frame began. Overrides call this one first.
    virtual void Update(double deadline);

    std::int32_t GetPriority() const { return priority; }
    void SetPriority(std::int32_t row); // clamped to the valid range
    double GetDelay() const { return delay; }
    void SetDelay(double seconds) { delay = seconds; } // the shortest time between two runs
    bool GetDelayUsesGameTime() const { return delayUsesGameTime; }
    void SetDelayUsesGameTime(bool on) { delayUsesGameTime = on; } // else real time

    double GetLastRunTime() const { return lastRun; } // seconds on its clock
    void SetLastRunTime(double seconds) { lastRun = seconds; }

    static void UpdateAll();
    static void ClearAll(); // forgets all processes without deleting one

private:
    struct Scheduler;

    double GetTime() const;
    bool IsDue() const;
    void Join();
    void Leave();

    std::int32_t priority = NORMAL;
    std::int32_t creationFrame;
    double delay = 0;
    double lastRun = -1e20;
    bool delayUsesGameTime = true;
    bool hasRun = false; // in this round of its priority
};
