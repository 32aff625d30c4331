// What scripts cannot see of broken hulls: voxels, their cache, and the shapes that are drawn.

#include "engine/objects/NiStream.h"
#include "geometry/voxels/NiBinaryVoxelExtraData.h"
#include "models/RKModelManager.h"
#include "platform/Format.h"
#include "platform/files/File.h"
#include "script/PyEmbed.h"
#include "tests/geometry/DumbbellHull.h"
#include "tests/stage/GameProgram.h"
#include "world/lod/LODModelManager.h"
#include "world/objects/DamageableObject.h"
#include "world/sets/SetManager.h"

#include <limits>

namespace hull {

constexpr const char *MODEL_FILE = "Dumbbell.NIF", *CACHE_FILE = "Dumbbell_vox.NIF";

// As a new start of the program would, with nothing in memory.
static void DefineDumbbell(float voxelSize)
{
    // Both managers have to be emptied before the model is defined again. The next object then has
    // to take the hull and its voxels from the files.
    g_kLODModelManager.ForgetAll();
    g_kModelManager.FreeAllModels();
    g_kLODModelManager.Create("Dumbbell")->AddLOD({MODEL_FILE, 8, 1000, 4, voxelSize, 15, 30});
}

static int CountVoxels(const char* model)
{
    // The temporary object makes the model load, and its voxels with it; it is gone once the count
    // is returned.
    return DamageableObject(model).GetModelInstance()->GetHull()->GetVoxelCount();
}

// -- The cache --------------------------------------------------------------------------------------------------------

static Play StartFirst(Stage& stage)
{
    const GameProgram program(stage);
    NiStream stream;
    stream.AddObject(MakeDumbbellHull());
    stream.Save(MODEL_FILE);
    DefineDumbbell(5);
    const int voxels = CountVoxels("Dumbbell");
    stage.Log(Format("%d voxels, cached: %d", voxels, FileExists(CACHE_FILE)));
    co_return;
}
static const CompiledPart startFirst("hull", "first", StartFirst);

static Play StartAgain(Stage& stage)
{
    const GameProgram program(stage);
    // Read before the model is loaded. If the time is the same afterwards, the cache was used and
    // not written again.
    const auto written = std::filesystem::last_write_time(CACHE_FILE);
    DefineDumbbell(5);
    const int voxels = CountVoxels("Dumbbell");
    stage.Log(Format("%d voxels, computed again: %d", voxels, std::filesystem::last_write_time(CACHE_FILE) != written));

    const std::string whole = *ReadFile(CACHE_FILE);
    int madeAnew = 0;
    for (std::size_t percent = 0; percent < 100; ++percent) {
        // Keeps the first 0 to 99 percent: of 1000 bytes, 37 percent leaves 370, and 0 percent an
        // empty file.
        ReplaceFile(CACHE_FILE, whole.substr(0, whole.size() * percent / 100));
        DefineDumbbell(5);
        // Counts only if both are right: the voxels in memory, and a file on disk that equals the
        // complete one byte for byte.
        madeAnew += CountVoxels("Dumbbell") == voxels && ReadFile(CACHE_FILE) == whole;
    }
    stage.Log(Format("of 100 caches cut short, %d are made anew", madeAnew));
    co_return;
}
static const CompiledPart startAgain("hull", "again", StartAgain);

// -- Damage -----------------------------------------------------------------------------------------------------------

static DamageableObject* Place(SetClass& set, const char* name, float x)
{
    auto* const object = new DamageableObject("Dumbbell");
    object->SetMass(1000);
    object->SetRotationalInertia(1000);
    object->SetTranslateXYZ(x, 0, 0);
    set.AddObjectToSet(object, name);
    return object;
}

// What is seen along a line across the middle of the large block's side.
static std::string DescribeSide(const DamageableObject& object)
{
    constexpr float step = 0.001f;
    float rim = 0, hole = 0;
    // 580 rays, 0.001 apart, look along -x at y from -0.69 to -0.111, which is around the spot
    // that hitSide strikes. They are placed relative to the object's location but not turned with
    // it.
    for (int i = -290; i < 290; ++i) {
        const NiPoint3 eye = object.GetWorldLocation() + NiPoint3(1, -0.4f + static_cast<float>(i) * step, 0.001f);
        const std::string layer = FindVisibleLayer(*object.GetNiObject(), eye, {-1, 0, 0});
        rim += layer == DamageNodes::NAMES[DamageNodes::RIM] ? step : 0;
        hole += layer == DamageNodes::NAMES[DamageNodes::INNER] ? step : 0;
    }
    // Each ray stands for 0.001 of width. With 200 rays on the rim and 100 on the inner layer this
    // says "burning 0.30 wide with a hole of 0.10". Without any rim the side counts as whole.
    return rim == 0 ? "whole" : Format("burning %.2f wide with a hole of %.2f", rim + hole, hole);
}

// Tries a line straight through the object along z, from 1 above to 1 below, at the given y.
static bool IsHitAt(DamageableObject& object, float y)
{
    return object.LineCollides(object.GetWorldLocation() + NiPoint3(0.01f, y, 1),
                               object.GetWorldLocation() + NiPoint3(0.01f, y, -1));
}

// Pieces that broke off are the objects without a name. Asking has an effect: those reported are
// marked for deletion, and marked ones are skipped, so each piece is told of once.
static std::string DescribePieces(SetClass& set)
{
    std::string text;
    for (DamageableObject* piece : set.GetClassObjects<DamageableObject>())
        if (!piece->GetName() && !piece->IsDeleteMe()) {
            text += Format("a piece of mass %.0f at speed %.1f, tumbling: %d. ", piece->GetMass(),
                           piece->GetVelocity().Length(), piece->GetAngularVelocity().Length() > 0.001f);
            piece->SetDeleteMe(true);
        }
    return text.empty() ? "no piece. " : text;
}

static Play Break(Stage& stage)
{
    const GameProgram program(stage);
    auto& set = *new SetClass;
    g_kSetManager.AddSet(&set, "Range");
    DefineDumbbell(5);
    DamageableObject &ship = *Place(set, "Ship", 0), &other = *Place(set, "Other", 10);
    // Strikes the middle of the line that DescribeSide looks along.
    const auto hitSide = [&ship](float strength) { ship.AddModelDamageVolume({0.3f, -0.4f, 0}, 0.1f, strength); };
    const auto cutNeck = [](DamageableObject& object) { object.AddModelDamageVolume({0, 0.1f, 0}, 0.2f, 50); };
    // Asks the voxels and the collision shape separately: the first for the middle of the neck at
    // y = 0.1, the second beside it at 0.2 and on the far block at 0.5.
    const auto describeNeck = [&](DamageableObject& object) {
        return DescribePieces(set) + Format("Solid in the neck: %d, hit in the gap: %d, at the bow: %d",
                                            object.IsInsideHull({0, 0.1f, 0}), IsHitAt(object, 0.2f),
                                            IsHitAt(object, 0.5f));
    };

    // Comparisons with NaN are false, so a plain test for too little strength would let it pass.
    // The side should stay whole.
    hitSide(std::numeric_limits<float>::quiet_NaN());
    co_yield 1.0;
    stage.Log("a volume that is no number: " + DescribeSide(ship));
    for (int i = 0; i < 3; ++i) {
        hitSide(20);
        // The damage gets a second to take effect before it is described.
        co_yield 1.0;
        stage.Log("a hit: " + DescribeSide(ship));
    }
    cutNeck(ship);
    co_yield 1.0;
    stage.Log("the neck: " + describeNeck(ship));
    // Made from the same model but never hit, so damage that leaked into shared data would show
    // here.
    stage.Log("the other object: " + DescribeSide(other) + ", " + describeNeck(other));

    ship.RemoveVisibleDamage();
    // Described without waiting, so the repair has to work at once, for the skin as well as for
    // the neck.
    stage.Log("repaired: " + DescribeSide(ship) + ", " + describeNeck(ship));
    // As strong as the three hits of 20 together, but in one blow on a side that has just been
    // repaired.
    hitSide(60);
    co_yield 1.0;
    stage.Log("hit again: " + DescribeSide(ship));

    // The switch is static and holds for all objects, so it is turned on again below, before the
    // last cut.
    DamageableObject::SetBreakableComponentsEnabled(false);
    cutNeck(ship);
    co_yield 1.0;
    stage.Log("unbreakable: " + describeNeck(ship));
    // One volume empties the neck, but only sets its skin on fire. It takes a second to open that.
    DamageableObject& rigid = *Place(set, "Rigid", 30); // has never been breakable
    for (int i = 0; i < 2; ++i) {
        // The second cut falls on a neck whose voxels are already empty.
        cutNeck(rigid);
        co_yield 1.0;
        stage.Log("made unbreakable: " + DescribePieces(set) +
                  Format("Solid in the neck: %d, hit in its middle: %d, at the bow: %d",
                         rigid.IsInsideHull({0, 0.1f, 0}), IsHitAt(rigid, 0.1f), IsHitAt(rigid, 0.5f)));
    }
    DamageableObject::SetBreakableComponentsEnabled(true);

    // The same cut is repeated on a finer lattice; the neck should break there too.
    DefineDumbbell(4);
    DamageableObject& finer = *Place(set, "Finer", 20);
    cutNeck(finer);
    co_yield 1.0;
    stage.Log("with voxels of 4: " + describeNeck(finer));
}
static const CompiledPart breakHull("hull", "break", Break);

// -- The game's own hulls ---------------------------------------------------------------------------------------------

// The share of the inner lattice points where the voxels differ from the parity of a ray's crossings.
static float CompareWithCrossings(const NiBinaryVoxelData& voxels, const OBBModel& trees)
{
    const VoxelGrid& grid = voxels.GetGrid();
    const NiTransform& world = trees.GetModel()->GetWorld();
    int points = 0, different = 0;
    // Starts at 1 on each axis and so leaves out the outermost layer at 0.
    VoxelBox{{1, 1, 1}, grid.size}.ForEach([&](Voxel point) {
        NiPick pick;
        // The ray is slanted a little, so that it seldom runs inside a face or along an edge,
        // where crossings would be miscounted. Its length does not matter, only the number of
        // crossings: an odd one means that the point is inside.
        trees.PickRay(world.Apply(grid.GetCorner(point)), {0.0327f, 0.0535f, 1}, pick);
        ++points;
        different += voxels.IsSolid(point) != (pick.GetRecords().size() % 2 == 1);
    });
    return static_cast<float>(different) / static_cast<float>(points);
}

static Play CheckShips(Stage& stage)
{
    const GameProgram program(stage);
    for (const std::string name : {"Asteroid", "Beacon", "Chandler", "Lampwright", "Lighthall", "Snuffer", "Taper"}) {
        // The script defines the model under its name, so it has to run before GetModel, whose
        // result is dereferenced at once.
        PyEmbed_CallFunction(("ships." + name).c_str(), "LoadModel");
        const LODModel& model = *g_kLODModelManager.GetModel(name.c_str());
        // Creating the ship loads the models of its levels, which the lookups in the loop rely on.
        const DamageableObject ship(name.c_str());
        for (int i = 0; i < model.GetLevelCount(); ++i) {
            const ModelInstance::Level& level = ship.GetModelInstance()->GetLevels()[static_cast<std::size_t>(i)];
            const LODLevel& description = model.GetLevel(i);
            const NiBinaryVoxelData& voxels = *NiBinaryVoxelExtraData::Find(
                g_kModelManager.GetModel(description.modelFile.Get()), description.voxelSize);
            // A cache that was used has been loaded as a model of its own. If it is not there, the
            // voxels were computed.
            if (!g_kModelManager.IsModelLoaded(description.GetVoxelCacheFile().c_str()))
                stage.Log(*description.modelFile + " has no cache that fits, so it is voxelized in every scenario");
            const float share = CompareWithCrossings(voxels, *level.obbModel);
            // Every share is printed, but only one above 2 percent gets into the log: 0.015 is
            // just printed as 1.50 %, 0.023 is logged as 2.3 % too.
            std::printf("%s: %.2f %%\n", description.modelFile.Get(), 100 * share);
            if (share > 0.02f)
                stage.Log(Format("%s: %.1f %% of the lattice is wrong", description.modelFile.Get(), 100 * share));
        }
    }
    co_return;
}
static const CompiledPart checkShips("hull", "ships", CheckShips);

} // namespace hull
