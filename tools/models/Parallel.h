#pragma once

#include <functional>

// Runs work(0) to work(count - 1) on all threads that the tool may use. Each item must write to places of its own, so
// that the result is the same however they are spread.
void Parallel(int count, const std::function<void(int)>& work);
void SetParallelThreads(int threads);
