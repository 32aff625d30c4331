#pragma once

#include <functional>

// Runs work(0) to work(count - 1) on all threads that the tool may use. Each item must write only its own outputs, so
// that the result is deterministic.
void Parallel(int count, const std::function<void(int)>& work);
void SetParallelThreads(int threads);
