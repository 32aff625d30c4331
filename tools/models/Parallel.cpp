#include "tools/models/Parallel.h"

#include <atomic>
#include <thread>
#include <vector>

namespace {
int parallelThreads = 1;
}

void SetParallelThreads(int threads) { parallelThreads = threads < 1 ? 1 : threads; }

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
