#include "ai/preprocessors/EscapeCourse.h"

#include <benchmark/benchmark.h>

#include <vector>

namespace {

// A ship flies along a row of 20 drifting objects, of which the three nearest to its path are obstacles.
void EscapeCourseAmongTwenty(benchmark::State& state)
{
    std::vector<EscapeCourse::Body> nearObjects, obstacles;
    for (int i = 0; i < 20; ++i)
        nearObjects.push_back({{7.0f * static_cast<float>(i), 70, 0}, {0, i % 2 ? -1.0f : 0.0f, 0}, {}, 5});
    EscapeCourse::Body ship{{}, {0, 8, 0}, {0, 1, 0}, 5};
    EscapeCourse::Orders orders{};
    for (auto _ : state) {
        benchmark::DoNotOptimize(ship);
        const EscapeCourse course(ship, NiPoint3::UNIT_Y);
        obstacles.clear();
        for (const EscapeCourse::Body& object : nearObjects)
            if (course.IsObstacle(object))
                obstacles.push_back(object);
        orders = course.Choose(obstacles);
    }
    if (obstacles.size() != 3 || orders.direction.y > 0.5f)
        state.SkipWithError("the ship does not avoid the objects");
}
BENCHMARK(EscapeCourseAmongTwenty);

} // namespace
