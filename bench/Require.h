#pragma once

#include <benchmark/benchmark.h>

#include <cstdio>
#include <cstdlib>

// Every benchmark checks that its work was done. If it was not, the figure is replaced by the message, and the program
// ends with exit code 1 after the other benchmarks have run.
inline void Require(benchmark::State& state, bool isDone, const char* otherwise)
{
    if (isDone)
        return;
    state.SkipWithError(otherwise);
    [[maybe_unused]] static const int failsAtExit = std::atexit([] {
        std::fflush(nullptr);
        std::_Exit(1);
    });
}
