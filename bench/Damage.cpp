/*
 * Times the life of a damageable hull: creating ships with and without a prepared class, turning a
 * hull into voxels, cutting further holes, and testing points against the result. The first half
 * uses round hulls made in code, the second the cruiser's model file. BatteredCruiser brings a
 * hull into a heavily damaged state in its constructor, where hits are first collected, then
 * applied to the voxels, and then shown in the mesh. ForgetCruiser empties the global model
 * managers after each benchmark.
 */
#include "bench/Require.h"
#include "framework/events/RKEventManager.h"
#include "geometry/voxels/Voxelizer.h"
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
        model.AddLOD(MakeHullLevel(file, distance, "_glow"));
}

void ForgetCruiser()
{
    g_kLODModelManager.ForgetAll();
    g_kModelManager.FreeAllModels();
}

// Makes and destroys one ship. The event queue is emptied because nothing processes events here,
// and they would pile up over the passes. The three children are the three levels of detail, and
// the line along z must hit the hull. Both checks are part of the measured time.
void MakeCruiser(benchmark::State& state)
{
    DamageableObject ship("Cruiser");
    g_kEventManager.ClearEventQueue();
    Require(state,
            ship.GetModelInstance()->GetNode().GetChildCount() == 3 &&
                ship.LineCollides({0.001f, 0.001f, 1}, {0.001f, 0.001f, -1}),
            "the ship has no hull");
}

void NewShipOfPreparedClass(benchmark::State& state)
{
    DefineCruiser();
    // One ship is made untimed, so that work done once per class is finished before the loop.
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
        // Dropping and defining the class anew, with the timer stopped, makes the ship of each
        // pass the first of its class.
        ForgetCruiser();
        DefineCruiser();
        state.ResumeTiming();
        MakeCruiser(state);
    }
    ForgetCruiser();
}
BENCHMARK(FirstShipOfClass)->Unit(benchmark::kMillisecond);

// -- Voxels and holes, on the cruiser's own hull ----------------------------------------------------------------------

constexpr const char* CRUISER_FILE = "data/Models/Ships/Lampwright/Lampwright.NIF";
// 43 voxels along the hull make each about 5.58 units wide.
constexpr float CRUISER_LENGTH = 240, CRUISER_VOXEL = CRUISER_LENGTH / 43;

void VoxelizeCruiser(benchmark::State& state)
{
    const NiPointer<NiNode> model = g_kModelManager.CloneModel(CRUISER_FILE);
    Require(state, model, "the cruiser's model is missing");
    // Require reports the failure but does not leave the function, and the missing model would be
    // dereferenced below.
    if (!model)
        return;
    const NiPointer<OBBModel> trees = new OBBModel(model, 8);
    for (auto _ : state)
        Require(state, Voxelizer::Voxelize(*model, CRUISER_VOXEL, "")->GetVoxelCount() > 1000, "the hull is hollow");
    ForgetCruiser();
}
BENCHMARK(VoxelizeCruiser)->Unit(benchmark::kMillisecond);

// The finest level after 3,000 beam hits on twelve spots, which have all become holes.
struct BatteredCruiser {
    BatteredCruiser()
    {
        geometry.SetSwitches({true, true, true});
        for (int i = 0; i < 3000; ++i)
            AddHit();
        // AddDamageVolume leaves the damage pending. It has to be applied before the mesh is
        // updated, or the mesh would not show it.
        geometry.ApplyPendingDamage();
        geometry.UpdateVisibleMesh();
    }
    ~BatteredCruiser() { ForgetCruiser(); }

    std::span<const NiPoint3> GetVertices() const { return trees->GetShapes().front()->GetData()->GetVertices(); }
    // Picks twelve vertices at even distances in the list, in turn. With 1,200 vertices and `hits`
    // at 13, the index is 1200 * 1 / 12 = 100. The 3,000 hits of the constructor thus put 250 on
    // each spot.
    void AddHit() { geometry.AddDamageVolume({GetVertices()[GetVertices().size() * (hits++ % 12) / 12], 10, 1}); }

    // The members are built in this order, and each of the next three uses those before it, so
    // they must not be rearranged.
    const NiPointer<NiNode> model = g_kModelManager.CloneModel(CRUISER_FILE);
    const NiPointer<OBBModel> trees = new OBBModel(model, 8);
    const NiPointer<NiBinaryVoxelData> voxels = Voxelizer::Voxelize(*model, CRUISER_VOXEL, "");
    HullDamageGeometry geometry{*model, trees, voxels, {CRUISER_LENGTH / 60, 15, 30}};
    std::size_t hits = 0;
};

// Times either the voxels with the search for parts, or the meshes.
void OneMoreHit(benchmark::State& state, bool timesMesh)
{
    BatteredCruiser cruiser;
    // Runs both halves of a hit in each pass but stops the timer around the one that is not
    // measured. The damage thus grows in the same way in both benchmarks.
    const auto run = [&state](bool isTimed, const auto& work) {
        if (!isTimed)
            state.PauseTiming();
        work();
        if (!isTimed)
            state.ResumeTiming();
    };
    for (auto _ : state) {
        cruiser.AddHit();
        run(!timesMesh, [&] { cruiser.geometry.ApplyPendingDamage(), cruiser.geometry.FindPieces(); });
        run(timesMesh, [&] { cruiser.geometry.UpdateVisibleMesh(); });
    }
    const NiAVObject* const rim = cruiser.model->GetObjectByName(DamageNodes::NAMES[DamageNodes::RIM]);
    Require(state, cruiser.geometry.IsUpToDate() && rim && !rim->GetChildren().empty(), "the hits have left no holes");
}
// Each pass leaves one more hit behind, so the count is fixed: both runs go from 3,000 to 3,600
// hits, whatever the speed of the machine.
BENCHMARK_CAPTURE(OneMoreHit, Voxels, false)->Unit(benchmark::kMicrosecond)->Iterations(600);
BENCHMARK_CAPTURE(OneMoreHit, Mesh, true)->Unit(benchmark::kMicrosecond)->Iterations(600);

void TestPointInHull(benchmark::State& state, bool isNearSkin)
{
    const BatteredCruiser cruiser;
    const VoxelGrid& grid = cruiser.voxels->GetGrid();
    std::vector<NiPoint3> points;
    grid.GetBox().ForEach([&](Voxel voxel) {
        const std::size_t index = grid.IndexOf(voxel);
        // Near the skin are voxels that have a tree and are not interior points. The other run
        // takes the remaining ones, deep inside the hull or outside it.
        if ((cruiser.voxels->FindVoxelTree(index) && !cruiser.voxels->IsInteriorPoint(index)) == isNearSkin)
            points.push_back(grid.GetCenter(voxel));
    });
    std::size_t inside = 0;
    while (state.KeepRunningBatch(std::ssize(points))) {
        // Set back for each batch, so that the check compares one round over the points with their
        // number. The batch itself makes the result the time per point.
        inside = 0;
        for (const NiPoint3& point : points)
            inside += cruiser.geometry.Contains(point);
    }
    Require(state, inside > 0 && inside < points.size(), "all points are on one side");
}
BENCHMARK_CAPTURE(TestPointInHull, NearSkin, true);
BENCHMARK_CAPTURE(TestPointInHull, Elsewhere, false);

} // namespace
