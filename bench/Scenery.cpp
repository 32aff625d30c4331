/*
 * Measures the scenery that is updated or fitted to the camera as the game runs: nebulae, an
 * asteroid field and the flames of a sun. Two fixtures build the scenes, one a set with events and
 * proximity checks, the other a sun with a texture of its own, and both clean up when the
 * benchmark returns. Positions and sizes are chosen so that the expected result can be worked out,
 * and the checks after the loops rely on them.
 */
#include "bench/Require.h"
#include "bench/RunningEvents.h"
#include "effects/scenery/FlareController.h"
#include "effects/scenery/MetaNebula.h"
#include "effects/scenery/RKFuzzyClusterGeom.h"
#include "effects/scenery/SunEffect.h"
#include "engine/images/ImageFile.h"
#include "engine/images/NiRawImageData.h"
#include "engine/scene/NiCamera.h"
#include "models/ImageManagerClass.h"
#include "models/ModelTree.h"
#include "platform/Format.h"
#include "tests/platform/TestFolder.h"
#include "tests/ships/TestShips.h"
#include "world/collision/ProximityManager.h"
#include "world/scenery/AsteroidField.h"
#include "world/scenery/AsteroidTile.h"

namespace {

// Holds the event system and the set in which the scenery is placed. The set is reset by hand so
// that events left by its deletion are processed while the event system is still running; events
// is declared before set for the same reason.
struct SceneryRegion {
    SceneryRegion() { set->SetProximityManagerActive(true); }
    ~SceneryRegion()
    {
        set.reset();
        g_kEventManager.ProcessEvents();
    }

    // Twenty spheres in a ring of radius 1,000; neighbours overlap.
    MetaNebula& AddRingNebula()
    {
        auto* const nebula = new MetaNebula({NiColor::WHITE, 150, 4}, nullptr);
        // Neighbouring centres are about 313 apart, less than two radii of 200, so the ring has no
        // gaps.
        for (int i = 0; i < 20; ++i)
            nebula->AddNebulaSphere(OnCircle(1000, i, 20), 200);
        set->AddObjectToSet(nebula, "Nebula");
        return *nebula;
    }
    ShipClass& AddShip(const NiPoint3& position)
    {
        // The name comes from the number of objects already in the set, so it is unique as long as
        // none is removed in between.
        return TestShips::AddEquipped(*set, Format("Ship %d", set->GetObjects().GetCount()).c_str(), position);
    }
    static NiPoint3 OnCircle(float radius, int step, int steps)
    {
        // A full turn is divided into the given steps: step 5 of 20 is a quarter turn, and step 0
        // lies on the x axis.
        return NiMatrix3::ZRotation(6.2832f * static_cast<float>(step) / static_cast<float>(steps)) *
               NiPoint3(radius, 0, 0);
    }

    const RunningEvents events;
    std::unique_ptr<SetClass> set = std::make_unique<SetClass>();
};

void NebulaDistanceThrough20Spheres(benchmark::State& state)
{
    SceneryRegion region;
    region.AddRingNebula();
    float distance = 0;
    // The line is 3,000 long and crosses the ring near its edge, so only the nebula can raise the
    // result above 6,000.
    for (auto _ : state)
        benchmark::DoNotOptimize(distance = region.set->GetModifiedDistance({-1500, 900, 0}, {1500, 900, 0}));
    Require(state, distance > 6000, "the line has missed the nebula");
}
BENCHMARK(NebulaDistanceThrough20Spheres);

void Nebula50ShipsAgainst20Spheres(benchmark::State& state)
{
    SceneryRegion region;
    MetaNebula& nebula = region.AddRingNebula();
    std::vector<ShipClass*> ships;
    for (int i = 0; i < 50; ++i) {
        ships.push_back(&region.AddShip({}));
        ships.back()->SetNiObject(new NiNode);
        // Ships with odd numbers stand on the ring and the others at 500, well short of the
        // spheres, which begin at 800. That makes 25 inside.
        ships.back()->SetTranslate(SceneryRegion::OnCircle(i % 2 ? 1000 : 500, i, 50));
        ships.back()->UpdateNodeOnly();
    }
    for (auto _ : state)
        nebula.Update(1);
    const auto inside = std::ranges::count_if(ships, [&](ShipClass* ship) { return nebula.IsObjectInNebula(ship); });
    Require(state, inside == 25, "half of the ships should be inside");
}
BENCHMARK(Nebula50ShipsAgainst20Spheres)->Unit(benchmark::kMicrosecond);

void NebulaCloudFittedToCamera(benchmark::State& state)
{
    const NiPointer<RKFuzzyClusterGeom> cloud = new RKFuzzyClusterGeom({{}, 600}, 120);
    cloud->Update(0);
    for (auto _ : state)
        cloud->UpdateVertexAlpha({0, 0, 690});
    const auto colors = cloud->GetData()->GetColors();
    // The highest alpha of all vertices stands for the thickest part of the cloud.
    const float thickest = std::ranges::max(colors, {}, &NiColorA::a).a;
    Require(state, thickest > 0.1f && thickest < 0.5f, "the cloud has not thinned out near the camera");
}
BENCHMARK(NebulaCloudFittedToCamera)->Unit(benchmark::kMicrosecond);

// The field watches all ships, but only the first is near enough for a cell to get a tile.
void AsteroidField27Cells16Ships(benchmark::State& state)
{
    SceneryRegion region;
    for (int i = 0; i < 16; ++i)
        region.AddShip(SceneryRegion::OnCircle(i == 0 ? 680 : 780, i, 16));
    auto* const field = new AsteroidField;
    field->SetOuterFieldRadius(165);
    field->SetInnerFieldRadius(165);
    // Without asteroids, the figure is that of the cells and the watch over the ships.
    field->SetNumAsteroidsPerTile(0);
    region.set->AddObjectToSet(field, "Field");
    // Events from adding the objects are handled before the proximity pass, and those of the pass
    // before the timed loop.
    g_kEventManager.ProcessEvents();
    region.set->GetProximityManager()->Update();
    g_kEventManager.ProcessEvents();
    for (auto _ : state)
        field->Update(1);
    Require(state, region.set->GetClassObjects<AsteroidTile>().GetCount() == 1, "one cell should have a tile");
}
BENCHMARK(AsteroidField27Cells16Ships)->Unit(benchmark::kMicrosecond);

// A sun that has nothing but its flames.
struct BurningSun {
    BurningSun()
    {
        const NiRawImageData sheet(NiRawImageData::FORMAT_RGBA, 4, 4);
        WriteTargaFile("Flames.tga", &sheet);
        // The manager is global, so the destructor has to remove this container again.
        g_kTextureAnimManager.AddContainer("Flames.tga")->AddTextureTrack(16);
        root = SunEffect::Create("None.tga", "Flames.tga", 465, 420);
        root->Update(1);
        // The flames are found by their type among the sun's parts. The pointer does not own them;
        // root keeps them alive.
        ForEachObject(root, [this](NiAVObject& object) {
            if (auto* const shape = NiDynamicCast<TriShapeParticles>(&object))
                flames = shape;
        });
    }
    ~BurningSun()
    {
        g_kTextureAnimManager.DeleteAll();
        g_kImageManager.FreeAll();
    }

    const TestFolder folder;
    NiPointer<NiNode> root;
    TriShapeParticles* flames = nullptr;
};

void SunFlamesStep(benchmark::State& state)
{
    const BurningSun sun;
    int frame = 0;
    for (auto _ : state)
        sun.root->Update(1 + static_cast<float>(++frame) / 64);
    Require(state, sun.flames->GetParticles().size() > 250, "too few flames burn");
}
BENCHMARK(SunFlamesStep)->Unit(benchmark::kMicrosecond);

void SunFlamesQuads(benchmark::State& state)
{
    const BurningSun sun;
    const NiPointer<NiCamera> camera = new NiCamera;
    // Time stands still here, so each pass builds quads for the same particles.
    for (auto _ : state)
        sun.flames->UpdateQuads(*camera);
    // A quad has two triangles, so this asks for more than 250 quads, in line with the particle
    // count above.
    Require(state, sun.flames->GetData()->GetActiveTriangleCount() > 500, "too few quads were built");
}
BENCHMARK(SunFlamesQuads)->Unit(benchmark::kMicrosecond);

} // namespace
