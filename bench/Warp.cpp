/*
 * Measures the effects that rework a hull's vertices, which are the fade of a cloak and the
 * stretch of a warp, then the making of the ship's own model copy, and a frame of warp trails.
 * RoundShip supplies a ship with a dense ball as its hull; the benchmarks drive its ModelCopy and
 * read the outcome from the geometry that the ship then shows.
 */
#include "bench/Ball.h"
#include "bench/Require.h"
#include "bench/RunningEvents.h"
#include "engine/scene/NiCamera.h"
#include "ships/warp/WarpTrailNode.h"
#include "tests/ships/TestShips.h"

#include <algorithm>

namespace {

// A ship whose hull has 9,025 vertices.
struct RoundShip {
    // 94 gives 95 * 95 = 9,025 vertices.
    RoundShip() { ship->SetNiObject(new NiTriShape(MakeBall(94))); }
    // Asks the ship for its model each time, because an effect can put a copy in place of the one
    // set above.
    const NiTriShapeData& GetShown() const { return *static_cast<NiTriShape*>(ship->GetNiObject())->GetData(); }

    // The order of the members matters: the events outlive the ship, and `copy` refers to a part
    // of the ship.
    const RunningEvents events;
    const std::unique_ptr<ShipClass> ship = TestShips::MakeEmpty();
    ModelCopy& copy = ship->GetModelCopy();
};

void CloakFadeFrame(benchmark::State& state)
{
    const RoundShip round;
    for (auto _ : state)
        round.copy.SetFade({.amount = 0.5f});
    const float alpha = round.GetShown().GetColors().back().a;
    Require(state, alpha > 0 && alpha < 0.3f, "the hull has not faded");
}
BENCHMARK(CloakFadeFrame)->Unit(benchmark::kMicrosecond);

void WarpStretchStep(benchmark::State& state)
{
    const RoundShip round;
    int steps = 0;
    float longest = 0;
    for (auto _ : state) {
        // Switches between 1 and 0, so every pass has a change to make. The last pass may leave
        // the hull unstretched, which is why the longest radius is kept.
        round.copy.SetStretch(steps ^= 1);
        longest = std::max(longest, round.GetShown().GetBound().radius);
    }
    Require(state, longest > 1.2f, "the hull has not grown");
}
BENCHMARK(WarpStretchStep)->Unit(benchmark::kMicrosecond);

void CloakPrivateCopy(benchmark::State& state)
{
    const RoundShip round;
    for (auto _ : state) {
        // Ending the fade first makes the next line start afresh. The pass ends with a fade, so a
        // copy is there for the check.
        round.copy.EndFade();
        round.copy.SetFade({});
    }
    Require(state, round.ship->HasClonedModel(), "there is no copy");
}
BENCHMARK(CloakPrivateCopy)->Unit(benchmark::kMicrosecond);

void WarpTrailsFrame(benchmark::State& state)
{
    const NiPointer<WarpTrailNode> node = new WarpTrailNode(400, true, {0.07f, 12, nullptr});
    const NiPointer<NiCamera> camera = new NiCamera;
    camera->SetRotation({{0, 1, 0}, {0, 0, 1}, {1, 0, 0}}); // Looks along the trails.
    camera->Update(0);
    for (auto _ : state) {
        node->Advance(1.0f / 60);
        node->PreDisplay(*camera);
    }
    const auto trails = node->GetTrails();
    Require(state, trails.front().position.y > 80 && trails.back().position.y < -80, "the trails are not sorted");
}
BENCHMARK(WarpTrailsFrame)->Unit(benchmark::kMicrosecond);

} // namespace
