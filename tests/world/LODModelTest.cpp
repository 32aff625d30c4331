/*
 * Checks how models with several levels of detail are built, shared, freed and saved. The fixture
 * makes three hulls of falling fineness, and a helper joins them into the model "Ship" in the
 * global manager. The tests then create instances, directly or through damageable objects, and
 * read back ranges, texture maps and reference behaviour. Options and models live in global
 * managers, so the fixture empties these when a test ends and compares the number of living engine
 * objects with the number it began with.
 */
#include "framework/streams/RKBufferStream.h"
#include "models/ImageManagerClass.h"
#include "models/ModelTree.h"
#include "platform/files/File.h"
#include "tests/platform/TestFolder.h"
#include "tests/world/RoundHullModel.h"
#include "tests/world/WorldProgram.h"
#include "world/objects/DamageableObject.h"

#include <filesystem>

namespace {

class LODModels : public WorldProgram {
protected:
    LODModels()
    {
        AddRoundHullFile("Near", 12, 12, "near_glow.tga");
        AddRoundHullFile("Mid", 8, 8, "mid_lamps.tga");
        AddRoundHullFile("Far", 4, 4, "far.tga");
    }
    ~LODModels() override
    {
        // The LOD models go first because they hold the model files, and the files go before the
        // images they use. With another order, objects still referenced would live on and spoil
        // the count below.
        g_kLODModelManager = {};
        g_kModelManager.FreeAllModels();
        g_kImageManager.FreeAll();
        EXPECT_EQ(NiObject::GetLivingCount(), engineObjects);
    }

    static LODModel& DefineShip(const LODModel::Settings& settings = {}, const char* midFile = "Mid")
    {
        // Create puts a new "Ship" in the place of an earlier one, so a test may call this
        // repeatedly. The switch distances 1, 3 and 9 come out as range limits of 100, 300 and 900
        // in an instance.
        LODModel& model = *g_kLODModelManager.Create("Ship", settings);
        model.AddLOD(
            {.modelFile = "Near", .leafSize = 8, .switchDistance = 1, .glowText = "_glow", .specularSuffix = "_gloss"});
        model.AddLOD({.modelFile = midFile, .leafSize = 8, .switchDistance = 3, .glowText = "_lamps"});
        model.AddLOD({.modelFile = "Far", .leafSize = 8, .switchDistance = 9});
        return model;
    }
    // The file names of the images in one slot, level by level; "-" for none.
    static std::string Maps(const ModelInstance& instance, NiMultiTextureProperty::Slot slot)
    {
        std::string names;
        for (const ModelInstance::Level& level : instance.GetLevels()) {
            // Reads the first shape of a level only, which is enough for hulls made with one
            // texture.
            const auto* const maps = level.obbModel->GetShapes().front()->GetProperty<NiMultiTextureProperty>();
            names += (maps && maps->maps[slot].image ? maps->maps[slot].image->GetFileName() : "-") + ' ';
        }
        return names;
    }
    static void WriteImage(const std::string& file)
    {
        // A TGA header has 18 bytes: type 2 is uncompressed true colour, then come a width and
        // height of 1 and 24 bits per pixel. The three letters appended are that single pixel.
        std::string header(18, '\0');
        header[2] = 2, header[12] = 1, header[14] = 1, header[16] = 24;
        ReplaceFile(file, header + "rgb");
    }
    static std::string SavedManager()
    {
        RKBufferStream stream;
        stream.OpenBuffer(4096);
        EXPECT_TRUE(g_kLODModelManager.Save(stream));
        // The length is passed along because the saved data may contain zero bytes, at which a
        // plain C string would end.
        return {stream.GetBuffer(), static_cast<std::size_t>(stream.GetPos())};
    }
    static bool LoadManager(std::string bytes)
    {
        // The stream wants writable memory, hence the parameter by value: it reads from this
        // call's own copy.
        RKBufferStream stream(bytes.data(), static_cast<std::int32_t>(bytes.size()));
        return g_kLODModelManager.Load(stream);
    }

    const std::int32_t engineObjects = NiObject::GetLivingCount();
    TestFolder folder;
};

TEST_F(LODModels, CoarseLevelsTakeOverTheRangesOfDroppedOnes)
{
    // The triangle counts tell which file is the finest one left: 12 * 12 * 2 = 288 for Near, 8 *
    // 8 * 2 = 128 for Mid and 4 * 4 * 2 = 32 for Far. With one level dropped, Mid covers 0 to 100
    // and Far 100 to 900. A drop of 5 still leaves the coarsest level, while a maximum of 0 or a
    // negative drop leaves out none.
    const struct {
        std::int32_t drop, maximumDrop;
        std::vector<float> limits;
        int finestTriangles;
    } cases[] = {
        {0, 9, {0, 100, 300, 900}, 288}, {1, 9, {0, 100, 900}, 128},       {5, 9, {0, 900}, 32},
        {2, 0, {0, 100, 300, 900}, 288}, {-1, 9, {0, 100, 300, 900}, 288},
    };
    for (const auto& [drop, maximumDrop, limits, finestTriangles] : cases) {
        SCOPED_TRACE(drop);
        // Set before the instance is made, since that is when the levels are chosen.
        g_kLODModelManager.SetDropLODLevel(drop);
        const auto instance = DefineShip({.maximumDropLevel = maximumDrop}).CreateInstance();
        const auto& ranges = instance->GetNode().ranges;
        // Stops the test on a wrong count, as the loop below indexes both lists.
        ASSERT_EQ(ranges.size(), limits.size() - 1);
        for (std::size_t i = 0; i < ranges.size(); ++i) {
            EXPECT_FLOAT_EQ(ranges[i].near, limits[i]);
            EXPECT_FLOAT_EQ(ranges[i].far, limits[i + 1]);
        }
        EXPECT_EQ(instance->GetCollisionRoot()->GetShapes().front()->GetData()->GetTriangleCount(), finestTriangles);
        EXPECT_EQ(instance->GetDamageLevelIndex(), static_cast<int>(ranges.size()) - 1);
    }
}

TEST_F(LODModels, AMissingFileLeavesItsSlotEmpty)
{
    const auto instance = DefineShip({}, "Nowhere.NIF").CreateInstance();
    EXPECT_EQ(instance->GetNode().GetChildAt(1), nullptr);
    // Asserted first, because two null pointers would pass the comparison that follows. The level
    // after the gap keeps its index 2.
    ASSERT_TRUE(instance->GetNode().GetChildAt(2));
    EXPECT_EQ(instance->GetNode().GetChildAt(2), instance->GetLevels()[2].node);
}

TEST_F(LODModels, InstancesShareGeometryAndTrees)
{
    LODModel& model = DefineShip();
    const auto first = model.CreateInstance(), second = model.CreateInstance();
    const NiTriShape &a = *first->GetCollisionRoot()->GetShapes().front(),
                     &b = *second->GetCollisionRoot()->GetShapes().front();
    // Each instance has shapes of its own, but they point to the same geometry and the same
    // collision tree.
    EXPECT_NE(&a, &b);
    EXPECT_EQ(a.GetData(), b.GetData());
    EXPECT_EQ(a.FindExtraData<OBBRoot>(), b.FindExtraData<OBBRoot>());
    EXPECT_NEAR(second->GetCollisionRoot()->GetModelBounds().extent[1], 10, 1e-4);
}

TEST_F(LODModels, FilesStayUntilTheLastInstanceHasGone)
{
    DefineShip();
    auto first = std::make_unique<DamageableObject>("Ship"), second = std::make_unique<DamageableObject>("Ship");
    first->SetupModel("Ship"); // the instance that this replaces gives its reference back
    first.reset();
    g_kLODModelManager.Purge();
    EXPECT_TRUE(g_kLODModelManager.Contains("Ship"));
    // Losing the last instance does not remove the model by itself; that is left to Purge.
    second.reset();
    EXPECT_TRUE(g_kLODModelManager.Contains("Ship"));

    auto last = std::make_unique<DamageableObject>("Ship");
    // The name now leads to a new model, while the object made before still uses the old one and
    // thereby keeps its files loaded.
    g_kLODModelManager.Create("Ship");
    g_kLODModelManager.Purge();
    EXPECT_TRUE(g_kModelManager.IsModelLoaded("Near")) << "a replaced model lives on for its instances";
    last.reset();
    g_kLODModelManager.Purge();
    EXPECT_FALSE(g_kModelManager.IsModelLoaded("Near"));
    EXPECT_TRUE(g_kLODModelManager.Contains("Ship")) << "a model without instances waits for its first";

    // The temporary object takes an instance of the new "Ship" and gives it back when it changes
    // its model. Having had its first instance, the model may now be purged.
    DamageableObject("Ship").SetupModel("Nowhere.NIF");
    g_kLODModelManager.Purge();
    EXPECT_FALSE(g_kLODModelManager.Contains("Ship"));
}

TEST_F(LODModels, GlowFollowsTheOptionOnTheRightLevelsButNotOnTheDead)
{
    const auto glow = [](const DamageableObject& ship) {
        return Maps(*ship.GetModelInstance(), NiMultiTextureProperty::GLOW_ALPHA);
    };
    DefineShip();
    DamageableObject ship("Ship"), wreck("Ship");
    wreck.SetDead();
    EXPECT_EQ(glow(ship), "near_glow.tga mid_lamps.tga - ");

    g_kLODModelManager.SetGlowMapsEnabled(false);
    // Affects instances made from here on: ship keeps its three levels, coarse gets two. Together
    // they give the five dashes.
    g_kLODModelManager.SetDropLODLevel(1);
    const DamageableObject coarse("Ship");
    EXPECT_EQ(glow(ship) + glow(coarse), "- - - - - ");

    g_kLODModelManager.SetGlowMapsEnabled(true);
    EXPECT_EQ(glow(ship), "near_glow.tga mid_lamps.tga - ");
    EXPECT_EQ(glow(coarse), "mid_lamps.tga - ");
    EXPECT_EQ(glow(wreck), "- - - ");
    // The wreck is built anew under the current drop level, hence two entries instead of three,
    // and stays dark because it is still dead.
    wreck.RemoveVisibleDamage();
    EXPECT_EQ(glow(wreck), "- - ");
}

TEST_F(LODModels, GlossMapsAreFoundBesideTheirTextures)
{
    // The gloss file is found by putting the suffix in place of the glow text or by adding it to
    // the whole name; otherwise the texture itself serves. The images of earlier cases stay on
    // disk, so the third case also shows that the longer name wins, and the last that the option
    // overrules files that exist.
    const struct {
        const char* newFile;
        bool specularMaps;
        const char* gloss;
    } cases[] = {
        {"unrelated.tga", true, "near_glow.tga"},
        {"near_gloss.tga", true, "near_gloss.tga"},
        {"near_glow_gloss.tga", true, "near_glow_gloss.tga"},
        {"unrelated.tga", false, "near_glow.tga"},
    };
    for (const auto& [newFile, specularMaps, gloss] : cases) {
        WriteImage(newFile);
        // The hull is freed and made again so that a case does not start from one set up by the
        // case before.
        g_kModelManager.FreeModel("Near");
        AddRoundHullFile("Near", 4, 4, "near_glow.tga");
        g_kLODModelManager.SetSpecularMapsEnabled(specularMaps);
        EXPECT_EQ(Maps(*DefineShip().CreateInstance(), NiMultiTextureProperty::GLOSS),
                  gloss + std::string(" mid_lamps.tga far.tga "));
    }
}

TEST_F(LODModels, TexturesAreLookedForBesideTheModelThenInTheSharedFolder)
{
    const LODLevel level{.modelFile = "data/Ships/A/A.nif"};
    // The folders are separated by semicolons, the model's own first. Without a share path a
    // default folder is used, and a file name without a folder gives plain "High".
    EXPECT_EQ(level.GetTexturePath(nullptr), "data/Ships/A/High;data/Models/SharedTextures/High");
    EXPECT_EQ(LODLevel{.modelFile = "A.nif"}.GetTexturePath("Paint"), "High;Paint/High");
    EXPECT_EQ(level.GetVoxelCacheFile(), "data/Ships/A/A_vox.nif");
}

TEST_F(LODModels, ComeBackFromASavedGame)
{
    WriteImage("halo.tga");
    LODModel& ship = DefineShip({.collisionTreeDepth = 4, .scale = 0.5f});
    ship.SetTextureSharePath("Paint");
    ship.AddGlowPassTexture("_glow", "halo.tga");
    ship.AddGlowPassTexture("_glow", "missing.tga");
    g_kLODModelManager.Create("Unused");
    // Lifts the protection of a model that has had no instance yet. The purge after loading shows
    // that this state is saved too.
    g_kLODModelManager.Unrefer("Unused");
    const std::string saved = SavedManager();
    EXPECT_TRUE(saved.find("halo.tga") != saved.npos && saved.find("missing.tga") == saved.npos);

    // Emptied so that what is found afterwards can only come from the saved bytes.
    g_kLODModelManager = {};
    ASSERT_TRUE(LoadManager(saved));
    EXPECT_EQ(SavedManager(), saved);
    g_kLODModelManager.Purge();
    EXPECT_FALSE(g_kLODModelManager.Contains("Unused"));
    EXPECT_TRUE(g_kModelManager.IsModelLoaded("Far")) << "a loaded model holds its files";
    const LODLevel& level = g_kLODModelManager.GetModel("Ship")->GetLevel(2);
    EXPECT_STREQ(level.deepTexture.file.Get(), "data/Damage1.tga");
    EXPECT_STREQ(level.innerTexture.iconGroup.Get(), "DamageTextures");

    // Data cut off at lengths 1, 8, 15 and so on must be refused, not half accepted in silence.
    for (std::size_t length = 1; length < saved.size(); length += 7)
        EXPECT_FALSE(LoadManager(saved.substr(0, length))) << length;
}

} // namespace
