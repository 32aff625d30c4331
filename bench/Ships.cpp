/*
 * Measures a ship's subsystem updates for one frame, the order to turn, and the step that makes
 * subsystems out of properties. The ships come from TestShips, some with extra engines to reach a
 * round number of parts. RunningEvents is declared before the ship in each benchmark, so it is
 * there for the ship's whole life.
 */
#include "bench/Require.h"
#include "bench/RunningEvents.h"
#include "framework/GameClock.h"
#include "framework/events/RKEventManager.h"
#include "tests/ships/TestShips.h"

#include <benchmark/benchmark.h>

#include <string>

namespace {

// The standard test ship has six properties, of which five become subsystems.
std::unique_ptr<ShipClass> MakeShipWithMoreEngines(int engines)
{
    // The ship is returned without subsystems, and the caller has to run SetupProperties. With 10
    // engines it gets 5 + 10 = 15 subsystems; with 34 it has 6 + 34 = 40 properties.
    auto ship = TestShips::MakeUnbuilt();
    for (int i = 0; i < engines; ++i)
        TestShips::AddProperty<EngineProperty>(*ship, ("Engine " + std::to_string(i)).c_str());
    return ship;
}

// The mean of a frame at 60 a second, including the updates that fall due.
void StepFifteenSubsystems(benchmark::State& state)
{
    const RunningEvents events;
    const auto ship = MakeShipWithMoreEngines(10);
    ship->SetupProperties();
    const ObjRef<ShipClass> owner = ship.get();
    std::int64_t frame = 0;
    for (auto _ : state) {
        // Counted from whole frames, so no rounding error adds up. The time returns to 0 after
        // 1000 seconds, which keeps it small enough for a float to resolve a frame.
        gameClock.gameTime = static_cast<float>(++frame % 60000) / 60;
        ship->GetSubsystemTable().Update(1.0f / 60, owner);
    }
    // A run of 60 frames or fewer is exempt, as the engines may not have had their turn yet.
    Require(state, frame <= 60 || ship->GetImpulseEngineSubsystem()->GetPowerReceived() > 0,
            "the engines drew no power");
}
BENCHMARK(StepFifteenSubsystems);

void OrderATurn(benchmark::State& state)
{
    const RunningEvents events;
    const auto ship = TestShips::Make();
    float duration = 0;
    for (auto _ : state)
        benchmark::DoNotOptimize(duration = ship->TurnTowardDirection({1, 0, 0}));
    Require(state, duration == 8.90625f, "the turn has the wrong duration");
}
BENCHMARK(OrderATurn);

void SetUpFortyProperties(benchmark::State& state)
{
    const RunningEvents events;
    for (auto _ : state) {
        state.PauseTiming();
        auto ship = MakeShipWithMoreEngines(34);
        state.ResumeTiming();
        ship->SetupProperties();
        state.PauseTiming();
        // The 34 added engines and two of the standard ship.
        Require(state, ship->GetImpulseEngineSubsystem()->GetNumChildSubsystems() == 36, "the engines were not linked");
        ship.reset();
        g_kEventManager.ProcessEvents();
        state.ResumeTiming();
    }
}
BENCHMARK(SetUpFortyProperties)->Unit(benchmark::kMicrosecond)->Iterations(2000);

} // namespace
