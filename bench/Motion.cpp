/*
 * Times the motion of objects and the search for contacts: a single motion step, a thousand moving
 * ships in the ProximityManager, two hulls that nearly touch, and the building and probing of a
 * box tree. Places, speeds and shots are drawn at random during setup, outside the timed loops.
 * The checks make sure that the work was real: that something moved, that no ship was lost, and
 * that enough shots hit.
 */
#include "framework/events/RKEventManager.h"
#include "geometry/OBBModel.h"
#include "models/RKModelManager.h"
#include "platform/Random.h"
#include "tests/world/RoundHullModel.h"
#include "world/collision/CollisionRecord.h"
#include "world/collision/ProximityManager.h"
#include "world/objects/DamageableObject.h"

#include "bench/Require.h"

#include <memory>
#include <vector>

namespace {

// Scales a draw to the range: half of LARGEST between 10 and 20 gives 15.
float Between(float low, float high)
{
    return low + (high - low) * static_cast<float>(Random::Draw()) / static_cast<float>(Random::LARGEST);
}

void MoveOneStep(benchmark::State& state)
{
    MotionState motion;
    motion.velocity = {1, 2, 3};
    motion.acceleration = {0.01f, 0, 0};
    motion.spin.SetVelocity({0.1f, 0.2f, 0.3f});
    for (auto _ : state) {
        // Set again before each step, so that every round starts with the same ramp time and does
        // the same kind of work.
        motion.spin.rampTime = 4;
        motion.Step(1.0f / 60);
        benchmark::DoNotOptimize(motion);
    }
    Require(state, motion.translation.y > 0, "nothing has moved");
}
BENCHMARK(MoveOneStep);

// A thousand ships that all fly, each as large as a cruiser, in a region of common size.
struct Traffic {
    // Returns a stored bound, so a ship is moved by one vector addition and no scene node has to
    // be updated within the timing.
    struct Ship : ObjectClass {
        NiBound GetWorldBound() const override { return bound; }
        NiBound bound;
        NiPoint3 velocity;
    };
    Traffic()
    {
        for (int i = 0; i < 1000; ++i) {
            ships.push_back(std::make_unique<Ship>());
            ships.back()->bound = {{Between(0, 2000), Between(0, 2000), Between(0, 400)}, Between(1, 10)};
            ships.back()->velocity = {Between(-0.1f, 0.1f), Between(-0.1f, 0.1f), Between(-0.1f, 0.1f)};
            manager.AddObject(*ships.back());
        }
    }
    bool HasAll() const
    {
        std::vector<ObjectClass*> found;
        // The radius takes in the whole region: its farthest corner is about 2,857 units from the
        // origin.
        manager.GetNearObjects({}, 5000, found);
        return found.size() == ships.size();
    }

    ProximityManager manager;
    // Declared after the manager, so the ships are destroyed first and the manager still exists
    // while they go.
    std::vector<std::unique_ptr<Ship>> ships;
};

void FindPairsAmongThousand(benchmark::State& state)
{
    Traffic traffic;
    // Asked before the loop, while the ships are where they were placed. They fly on without
    // turning back, and after many rounds they may be outside the radius that HasAll searches.
    Require(state, traffic.HasAll(), "ships are missing");
    for (auto _ : state) {
        for (const auto& ship : traffic.ships)
            ship->bound.center += ship->velocity;
        traffic.manager.Update();
    }
}
BENCHMARK(FindPairsAmongThousand)->Unit(benchmark::kMicrosecond);

void AddToThousand(benchmark::State& state)
{
    Traffic traffic;
    for (auto _ : state) {
        // Takes out one ship and puts the same one back, so the manager holds 999 others at each
        // addition and a thousand at the end.
        traffic.manager.RemoveObject(*traffic.ships[500]);
        traffic.manager.AddObject(*traffic.ships[500]);
    }
    Require(state, traffic.HasAll(), "ships are missing");
}
BENCHMARK(AddToThousand)->Unit(benchmark::kMicrosecond);

// So near that the region's boxes around them overlap, which happens all the time.
void TestTwoHullsWithoutContact(benchmark::State& state)
{
    AddRoundHullFile("MotionHull", 70, 70); // 5,041 vertices
    DefineHullModel("MotionHull");
    {
        // The inner block ends the lives of both hulls before the event queue is cleared and the
        // models are forgotten below.
        DamageableObject first("MotionHull"), second("MotionHull");
        second.SetTranslateXYZ(8, 5, 0);
        second.SetMatrixRotation(NiMatrix3::ZRotation(0.3f));
        first.UpdateNodeOnly();
        second.UpdateNodeOnly();
        CollisionRecord record;
        for (auto _ : state) {
            // Cleared each round, so that no test starts with what an earlier one recorded.
            record.Clear();
            Require(state, !first.TestCollision(second, record), "they touch");
        }
    }
    g_kEventManager.ClearEventQueue();
    g_kLODModelManager.ForgetAll();
}
BENCHMARK(TestTwoHullsWithoutContact)->Unit(benchmark::kMicrosecond);

void BuildTree(benchmark::State& state)
{
    const NiPointer<NiTriShape> hull = MakeRoundHull(100, 100);
    const NiTriShapeData& data = *hull->GetData();
    // The tree is a temporary, so the figure includes freeing it as well as building it.
    for (auto _ : state)
        benchmark::DoNotOptimize(OBBTree(data.GetVertices(), data.GetTriangles(), data.GetBound().radius, 8));
}
BENCHMARK(BuildTree)->Unit(benchmark::kMillisecond);

void FindNearestHit(benchmark::State& state)
{
    const NiPointer<NiTriShape> hull = MakeRoundHull(100, 100);
    hull->Update(0);
    const NiPointer<OBBModel> model = new OBBModel(hull, 8);
    std::vector<std::pair<NiPoint3, NiPoint3>> shots;
    for (int i = 0; i < 1024; ++i) {
        const NiPoint3 start{Between(-20, 20), Between(-20, 20), Between(10, 20)};
        // The second value is an offset, not an end point. Shots start 10 to 20 units above the
        // plane z = 0 and end in it, near the middle of the hull.
        shots.emplace_back(start, NiPoint3(Between(-2, 2), Between(-9, 9), 0) - start);
    }
    std::size_t next = 0, hits = 0;
    for (auto _ : state) {
        NiPick pick;
        pick.pickType = NiPick::PICK_FIRST;
        // Goes round the 1024 prepared shots, so the figure is an average over many directions and
        // contains no random draws.
        const auto& [start, offset] = shots[++next % shots.size()];
        hits += model->PickSegment(start, offset, pick);
    }
    // Here next equals the number of rounds, so 1000 rounds need at least 501 hits. Misses could
    // end early and would make the figure look too good.
    Require(state, hits > next / 2, "most shots miss");
}
BENCHMARK(FindNearestHit);

} // namespace
