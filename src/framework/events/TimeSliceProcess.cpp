#include "framework/events/TimeSliceProcess.h"

#include "framework/GameClock.h"

#include <algorithm>
#include <array>
#include <numeric>
#include <vector>

struct TimeSliceProcess::Scheduler {
    // The processes of one priority. A process keeps its slot; a vacated slot is null until it is reused.
    using Row = std::vector<TimeSliceProcess*>;

    std::array<Row, ROWS> rows;
    std::array<double, 16> usedTimes{}; // by each recent frame, before it came here
    std::size_t nextUsedTime = 0;
    std::int32_t turn = 0;

    // Never destroyed: processes may outlive static objects.
    static Scheduler& Get()
    {
        static Scheduler* const scheduler = new Scheduler;
        return *scheduler;
    }

    // As long as the recent frames took, without the longest and the shortest.
    double GetTargetTime() const
    {
        const auto [shortest, longest] = std::minmax_element(usedTimes.begin(), usedTimes.end());
        return (std::accumulate(usedTimes.begin(), usedTimes.end(), 0.0) - *shortest - *longest) /
               static_cast<double>(usedTimes.size() - 2);
    }

    void RunRow(Row& row, double target, double& left);
};

// Iterates by index, because processes come and go while others run.
void TimeSliceProcess::Scheduler::RunRow(Row& row, double target, double& left)
{
    bool isAnyDue = false, hasAnyRun = false;
    do {
        for (std::size_t i = 0; i < row.size(); ++i) {
            TimeSliceProcess* process = row[i];
            if (!process || !process->IsDue())
                continue;
            isAnyDue = true;
            if (process->hasRun)
                continue;
            hasAnyRun = true;
            process->Update(gameClock.GetTimeSinceFrameStart() + left);
            left = target - gameClock.GetTimeSinceFrameStart();
            if (left < 0)
                return;
        }
        if (!isAnyDue || hasAnyRun)
            return;
        // All that are due have had their turn: a new round begins.
        for (TimeSliceProcess* process : row)
            if (process)
                process->hasRun = false;
    } while (true);
}

void TimeSliceProcess::UpdateAll()
{
    constexpr double shortest_budget = 0.01f;
    Scheduler& scheduler = Scheduler::Get();
    const double used = gameClock.GetTimeSinceFrameStart();
    scheduler.usedTimes[scheduler.nextUsedTime] = used;
    scheduler.nextUsedTime = (scheduler.nextUsedTime + 1) % scheduler.usedTimes.size();
    const double target = scheduler.GetTargetTime();
    const double budget = std::max(target - used, shortest_budget);

    Scheduler::Row& always = scheduler.rows[0];
    for (std::size_t i = 0; i < always.size(); ++i)
        if (always[i] && always[i]->IsDue())
            always[i]->Update(gameClock.GetTimeSinceFrameStart() + budget);

    // In seven frames priority 1 goes first four times, priority 2 twice and priority 3 once.
    if (++scheduler.turn % 8 == 0)
        ++scheduler.turn;
    const std::size_t first = scheduler.turn & 1 ? 1 : scheduler.turn & 2 ? 2 : 3;
    double left = std::max(target - gameClock.GetTimeSinceFrameStart(), 0.0);
    scheduler.RunRow(scheduler.rows[first], target, left);
    for (std::size_t row = 1; row < ROWS; ++row)
        if (row != first && left > 0)
            scheduler.RunRow(scheduler.rows[row], target, left);
}

void TimeSliceProcess::ClearAll()
{
    Scheduler& scheduler = Scheduler::Get();
    for (Scheduler::Row& row : scheduler.rows)
        row.clear();
    scheduler.nextUsedTime = 0;
    scheduler.turn = 0;
}

TimeSliceProcess::TimeSliceProcess() : creationFrame(gameClock.frame) { Join(); }
TimeSliceProcess::~TimeSliceProcess() { Leave(); }

void TimeSliceProcess::Join()
{
    Scheduler::Row& row = Scheduler::Get().rows[static_cast<std::size_t>(priority)];
    if (const auto free = std::find(row.begin(), row.end(), nullptr); free != row.end())
        *free = this;
    else
        row.push_back(this);
}

void TimeSliceProcess::Leave()
{
    Scheduler::Row& row = Scheduler::Get().rows[static_cast<std::size_t>(priority)];
    std::replace(row.begin(), row.end(), this, static_cast<TimeSliceProcess*>(nullptr));
    if (!row.empty() && !row.back())
        row.pop_back();
}

void TimeSliceProcess::SetPriority(std::int32_t row)
{
    Leave();
    priority = std::clamp(row, 0, ROWS - 1);
    Join();
}

double TimeSliceProcess::GetTime() const { return static_cast<double>(gameClock.GetTime(!delayUsesGameTime)); }

bool TimeSliceProcess::IsDue() const { return gameClock.frame != creationFrame && GetTime() - lastRun >= delay; }

void TimeSliceProcess::Update(double)
{
    hasRun = true;
    lastRun = GetTime();
}
