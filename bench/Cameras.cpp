/*
 * Times camera modes that follow a circling ship, and the loading of a placements module with 200
 * waypoints. CameraSet gives both a set named Region in the global set manager, and resets that
 * manager, the event queue and the game clock when it ends. The ship's path is worked out before
 * the loop, so that a frame costs one transform, one node update and the camera itself.
 */
#include "bench/Ball.h"
#include "bench/Events.h"

#include "bench/Require.h"
#include "framework/GameClock.h"
#include "framework/events/RKEventManager.h"
#include "script/PyEmbed.h"
#include "world/cameras/CameraObjectClass.h"
#include "world/placements/PlacementRegistry.h"
#include "world/placements/RegionFiles.h"
#include "world/placements/Waypoint.h"
#include "world/sets/SetManager.h"

#include <benchmark/benchmark.h>

namespace {

class CameraSet {
public:
    CameraSet()
    {
        StartEvents();
        g_kSetManager.AddSet(set, "Region");
    }
    ~CameraSet()
    {
        g_kSetManager.Terminate();
        g_kEventManager.ProcessEvents();
        // Game time starts afresh for the next run, so that it does not add up over the runs.
        gameClock = {};
    }
    ObjectClass* AddBall(const char* name, const NiPoint3& position) const
    {
        // MakeBall(4) gives a small mesh of 2 * 4 * 4 = 32 triangles.
        auto* const ball = new ObjectClass(new NiTriShape(MakeBall(4)));
        ball->SetTranslate(position);
        set->AddObjectToSet(ball, name);
        return ball;
    }

    SetClass* const set = new SetClass;
};

// One update of a camera behind a ship that flies in a circle. Moving the ship is part of the figure.
void CameraFrame(benchmark::State& state, const char* modeType)
{
    constexpr int FRAMES_PER_LAP = 1024;
    const CameraSet region;
    ObjectClass *ship = region.AddBall("Ship", {}), *target = region.AddBall("Target", {200, 0, 0});
    std::vector<NiTransform> lap;
    for (int frame = 0; frame < FRAMES_PER_LAP; ++frame) {
        // A lap is a circle of radius 20 around the origin in 1024 steps. Frame 256 is a quarter
        // turn, and at 64 frames per second a lap takes 16 seconds.
        const NiMatrix3 heading = NiMatrix3::ZRotation(6.2831853f * static_cast<float>(frame) / FRAMES_PER_LAP);
        lap.push_back({heading, heading * NiPoint3(-20, 0, 0)});
    }

    region.set->CreateCamera(0, 0, 0, 0, 0, 0, 1, "Eye");
    CameraObjectClass& camera = *region.set->GetCamera("Eye");
    CameraMode* const mode = CameraMode::Create(modeType, &camera);
    mode->SetAttrFloat("SweepTime", 0);
    // A target camera needs two objects, the ship it looks from and the target it looks at. The
    // chase camera has the ship itself as its target.
    if (mode->IsTypeOf(CT_TARGET_CAMERA_MODE))
        mode->SetAttrIDObject("Source", ship);
    mode->SetAttrIDObject("Target", mode->IsTypeOf(CT_TARGET_CAMERA_MODE) ? target : ship);
    camera.PushCameraMode(mode);

    std::size_t frame = 0;
    for (auto _ : state) {
        gameClock.gameTime += gameClock.gameStep = 1 / 64.0f;
        // The ship moves before the camera is updated, so that the camera works from the ship's
        // place in this frame.
        ship->GetNode()->SetLocal(lap[frame++ % FRAMES_PER_LAP]);
        ship->UpdateNodeOnly();
        camera.Update(gameClock.gameTime);
    }
    const float distance = (camera.GetWorldLocation() - ship->GetWorldLocation()).Length();
    // The first 64 frames, one second, are granted to the camera to catch up. After that it must
    // be between 1.5 and 8 units from the ship.
    Require(state, frame <= 64 || (distance >= 1.5f && distance <= 8), "the camera has not followed the ship");
}
// The count is fixed because a float game time stops resolving frames after some days.
BENCHMARK_CAPTURE(CameraFrame, Chase, "Chase")->Iterations(500000);
// 500,000 steps of 1/64 second make 7,812.5 seconds. From 2^18 = 262,144 seconds on, a float can
// no longer take up such a step.
BENCHMARK_CAPTURE(CameraFrame, Target, "Target")->Iterations(500000);

// A compiled placements module: 200 waypoints in paths of ten.
void LoadPlacements200(benchmark::State& state)
{
    constexpr std::size_t COUNT = 200;
    const CameraSet region;
    Waypoint* last = nullptr;
    for (std::size_t i = 0; i < COUNT; ++i) {
        auto* const waypoint = new Waypoint(("Buoy " + std::to_string(i)).c_str(), "Region", nullptr);
        waypoint->RandomOrientation();
        waypoint->Update(0);
        // Every tenth waypoint starts a new path: 11 is put behind 10, but 10 is not linked to 9.
        // As 0 starts a path as well, `last` is set before its first use.
        if (i % 10 != 0)
            last->InsertAfterObj(waypoint);
        last = waypoint;
    }
    // Running the text defines LoadPlacements in `__main__`. If no text could be written, an empty
    // one is run and the check in the loop reports the failure.
    PyEmbed_RunString(RegionFiles::WritePlacementsModule(*region.set).value_or("").c_str());

    for (auto _ : state) {
        state.PauseTiming();
        // The first pass also removes the waypoints made by hand above, so the 200 that are
        // counted come from the module.
        g_kPlacementRegistry.ClearRegistry();
        state.ResumeTiming();
        Require(state,
                PyEmbed_CallFunction("__main__", "LoadPlacements", "Region") &&
                    PlacementObject::GetPlacementsInSet(region.set).size() == COUNT,
                "the placements were not loaded");
    }
}
BENCHMARK(LoadPlacements200)->Unit(benchmark::kMillisecond);

} // namespace
