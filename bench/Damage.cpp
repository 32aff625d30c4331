#include "bench/Require.h"
#include "framework/events/RKEventManager.h"
#include "tests/world/RoundHullModel.h"
#include "world/objects/DamageableObject.h"

#include <benchmark/benchmark.h>

namespace {

// A textured hull with as many triangles in each of its three levels as the cruiser has.
void DefineCruiser()
{
    AddRoundHullFile("Near", 84, 84, "near_glow.tga");
    AddRoundHullFile("Mid", 37, 38, "mid_glow.tga");
    AddRoundHullFile("Far", 14, 20, "far_glow.tga");
    LODModel& model = *g_kLODModelManager.Create("Cruiser");
    for (const auto& [file, distance] : {std::pair{"Near", 15.0f}, {"Mid", 60.0f}, {"Far", 100000.0f}})
        model.AddLOD({.modelFile = file, .leafSize = 8, .switchDistance = distance, .glowText = "_glow"});
}

void ForgetCruiser()
{
    g_kLODModelManager.ForgetAll();
    g_kModelManager.FreeAllModels();
}

void MakeCruiser(benchmark::State& state)
{
    DamageableObject ship("Cruiser");
    g_kEventManager.ClearEventQueue();
    Require(state,
            ship.GetModelInstance()->GetNode().GetChildCount() == 3 &&
                ship.LineCollides({0.001f, 0.001f, 1}, {0.001f, 0.001f, -1}),
            "the ship has no hull");
}

// Goal: 0.5 ms.
void NewShipOfPreparedClass(benchmark::State& state)
{
    DefineCruiser();
    MakeCruiser(state);
    for (auto _ : state)
        MakeCruiser(state);
    ForgetCruiser();
}
BENCHMARK(NewShipOfPreparedClass)->Unit(benchmark::kMicrosecond);

void FirstShipOfClass(benchmark::State& state)
{
    for (auto _ : state) {
        state.PauseTiming();
        ForgetCruiser();
        DefineCruiser();
        state.ResumeTiming();
        MakeCruiser(state);
    }
    ForgetCruiser();
}
BENCHMARK(FirstShipOfClass)->Unit(benchmark::kMillisecond);

} // namespace
