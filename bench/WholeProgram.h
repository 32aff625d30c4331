#pragma once

#include "bench/Require.h"

#include "app/VeldanApp.h"
#include "platform/Clock.h"

#include <algorithm>
#include <optional>

// Some benchmarks need the whole program, which can start only once in a process and not beside the fixtures of the
// others. Each of these runs the executable again, and that process measures and prints the time.

using Seconds = std::optional<double>; // nothing if the work was not done

template <class Work> Seconds Time(Work work)
{
    const double start = Clock::Seconds();
    return work() ? Seconds(Clock::Seconds() - start) : std::nullopt;
}

// The median of five runs.
template <class Run> Seconds Median(Run run)
{
    Seconds times[5];
    std::ranges::generate(times, run);
    std::ranges::sort(times);
    return times[0] ? times[2] : std::nullopt;
}

// Adds a counter to the benchmark's figures.
void ReportCounter(const char* name, double value);
void ReportRemark(const std::string& remark); // one line, printed below the figures
double GetSecondsSinceLaunch();               // of the measuring process

void PlayIntoFirstRound(VeldanApp& app);

void WholeProgram(benchmark::State& state, const char* name, Seconds (*measure)(VeldanApp&), bool hasWindow);
#define WHOLE_PROGRAM_BENCHMARK(measure, hasWindow, unit)                                                              \
    BENCHMARK_CAPTURE(WholeProgram, measure, #measure, measure, hasWindow)->UseManualTime()->Iterations(1)->Unit(unit)
