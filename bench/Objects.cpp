#include "engine/LivingAddresses.h"
#include "engine/NiExtraData.h"

#include <benchmark/benchmark.h>

#include <vector>

namespace {

// What each script call pays to know that the object it names still lives, among 10,000 others.
void FindLivingObject(benchmark::State& state)
{
    std::vector<NiPointer<NiObject>> objects;
    for (int i = 0; i < 10000; ++i)
        objects.push_back(new NiExtraData);
    std::size_t next = 0;
    for (auto _ : state) {
        next = (next + 7919) % objects.size();
        benchmark::DoNotOptimize(LivingAddresses::Find(objects[next].Get()));
    }
}
BENCHMARK(FindLivingObject);

} // namespace
