#pragma once

#include <span>
#include <string_view>

// The most that one figure of a benchmark should be in the release build, on one core of an idle machine.
struct Goal {
    std::string_view benchmark;
    double limit;                  // seconds, unless the figure is a count
    std::string_view counter = {}; // none: the figure is the benchmark's time
    std::string_view timesOf = {}; // the limit is a multiple of this earlier benchmark's time
};

std::span<const Goal> GetGoals();
