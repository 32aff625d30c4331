/*
 * Measures what a set of many objects costs: its update in each frame, the culling of its scene,
 * adding and removing an object, and a search by name. Each benchmark builds a Region, which
 * starts the events and the world, fills the set and runs one update before the timing begins. The
 * game clock, the set manager and the event manager are global, so Region also has to clear up
 * after itself. The checks with Require tie each figure to work that really took place.
 */
#include "bench/Events.h"

#include "engine/meshes/NiTriShape.h"
#include "engine/scene/NiCamera.h"
#include "framework/GameClock.h"
#include "framework/events/RKEventManager.h"
#include "world/WorldModule.h"
#include "world/objects/ObjectClass.h"
#include "world/sets/SceneCulling.h"
#include "world/sets/SetManager.h"

#include "bench/Require.h"

#include <string>

namespace {

// A set of many things that stand still, in rows before the camera: near ones, and beyond a gap far ones.
class Region {
public:
    explicit Region(int count)
    {
        StartEvents();
        WorldModule::Get().Initialize();
        g_kSetManager.AddSet(set, "Region");
        gameClock.gameTime += 1; // a new set has its first turn at a random time within a second
        NiVertexArrays corners;
        corners.vertices = {{-1, 0, -1}, {1, 0, -1}, {0, 0, 1}};
        // One triangle serves all objects, so a larger count adds nodes but no geometry.
        const NiPointer<NiTriShapeData> triangle = new NiTriShapeData(std::move(corners), {{{0, 1, 2}}});
        for (int i = 0; i < count; ++i) {
            auto* const object = new ObjectClass(new NiTriShape(triangle));
            // Columns and rows are 20 apart, 32 to a row. Of 1000 objects, number 517 is in column
            // 5 and row 16, so x is -220 and z is 0; as 517 is not below 500, it is a far one.
            object->SetTranslateXYZ(static_cast<float>(i % 32) * 20 - 320, i < count / 2 ? 50.0f : 9000.0f,
                                    static_cast<float>(i / 32) * 20 - 320);
            set->AddObjectToSet(object, ("Object " + std::to_string(i)).c_str());
        }
        Update();
    }
    ~Region()
    {
        g_kSetManager.Terminate();
        // Handles what the teardown has queued, so that no event is left for the next benchmark.
        g_kEventManager.ProcessEvents();
    }
    void Update()
    {
        // The step is set first and then added to the time. A float holds 1/64 exactly.
        gameClock.gameTime += gameClock.gameStep = 1 / 64.0f;
        g_kEventManager.ProcessEvents();
        set->Update(gameClock.gameTime);
    }

    SetClass* const set = new SetClass;
};

void UpdateSetOf1000(benchmark::State& state)
{
    Region region(1000);
    for (auto _ : state)
        region.Update();
    // The times can be compared for equality, because Update passed this very value to the set.
    Require(state, region.set->GetObject("Object 517")->GetLastUpdateTime() == gameClock.gameTime,
            "the last update was skipped");
}
BENCHMARK(UpdateSetOf1000)->Unit(benchmark::kMicrosecond);

// What of the scene is seen, and where its depths part.
void CullAndSplit1000(benchmark::State& state)
{
    Region region(1000);
    const NiPointer<NiCamera> camera = new NiCamera;
    camera->LookAt(NiPoint3::UNIT_Y, NiPoint3::UNIT_Z);
    camera->Update(0);
    std::uint32_t mark = 1000000; // no renderer's
    for (auto _ : state) {
        SceneCulling culling(*camera, ++mark, 1e30f);
        culling.Add(*region.set->GetSceneRoot());
        benchmark::DoNotOptimize(DepthSplit::Find(culling.GetIntervals(), 200));
        Require(state, !culling.GetIntervals().empty(), "nothing is in view");
    }
}
BENCHMARK(CullAndSplit1000)->Unit(benchmark::kMicrosecond);

// With the two events that tell of it.
void AddAndRemoveObject(benchmark::State& state)
{
    Region region(static_cast<int>(state.range(0)));
    // Declared after the region and so destroyed before it. The set must not hold it by then,
    // which is why each pass ends with its removal.
    ObjectClass object;
    for (auto _ : state) {
        Require(state, region.set->AddObjectToSet(&object, "Visitor"), "it was not added");
        region.set->RemoveObjectFromSet("Visitor");
        g_kEventManager.ProcessEvents();
    }
}
BENCHMARK(AddAndRemoveObject)->Arg(10)->Arg(1000);

void FindObjectByName(benchmark::State& state)
{
    const Region region(1000);
    for (auto _ : state)
        Require(state, region.set->GetObject("Object 517"), "not found");
}
BENCHMARK(FindObjectByName);

} // namespace
