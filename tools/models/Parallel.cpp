#include "tools/models/Parallel.h"

#include <atomic>
#include <thread>
#include <vector>

// Several files are made side by side, so each takes a part of the machine.
static int parallelThreads = static_cast<int>(std::thread::hardware_concurrency()) / 3;

void SetParallelThreads(int threads) { parallelThreads = threads; }

void Parallel(int count, const std::function<void(int)>& work)
{
    std::atomic<int> next = 0;
    const auto run = [&] {
        for (int i = next++; i < count; i = next++)
            work(i);
    };
    std::vector<std::jthread> helpers;
    for (int i = 1; i < parallelThreads && i < count; ++i)
        helpers.emplace_back(run);
    run();
}
