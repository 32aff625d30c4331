/*
 * Saves a set as two Python modules, runs them again and compares what a second save writes. The
 * tests fill a set from Python or C++, SaveShoal writes REGION and PLACEMENTS, and LoadShoal runs
 * both texts in the embedded interpreter; equal text from the next save shows that the trip lost
 * nothing. The set, the Python globals and the two files are shared state, and AddShoal has to
 * come before Shoal(), which dereferences what the lookup gives.
 */
#include "tests/platform/FullDisk.h"
#include "tests/script/ScriptProgram.h"

#include "framework/events/EventModule.h"
#include "framework/events/RKEventManager.h"
#include "world/WorldModule.h"
#include "world/lod/LODModelManager.h"
#include "world/objects/LightObjectClass.h"
#include "world/placements/LightPlacement.h"
#include "world/placements/RegionFiles.h"
#include "world/placements/Waypoint.h"
#include "world/sets/SetManager.h"

#include <fstream>
#include <sstream>

namespace {

constexpr const char* REGION = "Scripts/Shoal.py";
constexpr const char* PLACEMENTS = "Scripts/Shoal_P.py";

class RegionModules : public ScriptProgram {
protected:
    RegionModules()
    {
        EventModule::Get().Initialize();
        EventModule::Get().PostInitialize();
    }
    ~RegionModules() override
    {
        // Flush comes first, and the events that still wait are processed while the event module
        // is up, so Terminate has to be last.
        WorldModule::Get().Flush();
        g_kEventManager.ProcessEvents();
        EventModule::Get().Terminate();
    }

    // Runs a module's source, and then one call in it.
    static void Execute(const std::string& source, const std::string& call)
    {
        // The text goes in as a value, so its quotes and backslashes need no escaping. The call is
        // appended directly, so a source must end with a line break. exec gets a new dictionary,
        // which keeps one module's functions from the next. A failed ASSERT leaves only this
        // function, not the calling test.
        ASSERT_TRUE(PyEmbed_SetModuleValue("__main__", "source", source + call));
        ASSERT_EQ(Run("exec(source, {})"), "None");
    }
    static SetClass& AddShoal()
    {
        // A set that already has this name is replaced, so a loop gets a new one at each call.
        g_kSetManager.AddSet(new SetClass, "Shoal");
        return Shoal();
    }
    static SetClass& Shoal() { return *g_kSetManager.GetSet("Shoal"); }
    static bool SaveShoal() { return RegionFiles::SaveRegion(Shoal(), REGION, PLACEMENTS, "Shoal"); }
    static std::string ReadShoal() { return ReadFile(REGION).value() + ReadFile(PLACEMENTS).value(); }
    static void LoadShoal()
    {
        // Initialize() makes the set that LoadPlacements is then told to fill, so the order
        // matters.
        Execute(ReadFile(REGION).value(), "Initialize()");
        Execute(ReadFile(PLACEMENTS).value(), "LoadPlacements('Shoal')");
    }
};

TEST_F(RegionModules, OfTheGameAreExactlyWhatTheWriterWrites)
{
    int regions = 0, missions = 0;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(GAME_FOLDER "Scripts")) {
        const std::string path = entry.path().string().substr(std::strlen(GAME_FOLDER));
        if (!path.ends_with(".py"))
            continue;
        const std::string source = (std::ostringstream() << std::ifstream(entry.path()).rdbuf()).str();
        if (path.ends_with("_P.py")) {
            const SetClass& set = AddShoal();
            Execute(source, "LoadPlacements('Shoal')");
            // A refusal to write becomes an empty text and so shows up as a difference.
            EXPECT_EQ(RegionFiles::WritePlacementsModule(set).value_or(""), source) << path;
            ++missions;
        } else if (path.starts_with("Scripts/Systems/") && source.find("def GetSetName") != std::string::npos) {
            // Nothing adds a set here: Initialize() has to make one under the name that the path
            // gives, as the result of GetSet is dereferenced.
            const std::string name = RegionFiles::GetSetName(path);
            Execute(source, "Initialize()");
            EXPECT_EQ(RegionFiles::WriteRegionModule(*g_kSetManager.GetSet(name), path, name).value_or(""), source)
                << path;
            ++regions;
        }
    }
    // Without this, a folder that holds no such modules would pass.
    EXPECT_TRUE(regions > 0 && missions > 0);
}

TEST_F(RegionModules, KeepOddNamesMixedPathsAndBrightness)
{
    g_kLODModelManager.SetGlowMapsEnabled(false);
    AddShoal();
    // The waypoints are created in reverse, names[2] first, but linked as names[0], names[1],
    // names[2], so a writer that relied on the order of creation would break the chain.
    ASSERT_EQ(Run(R"(
names = ['"Quay"', 'back\\slash\n', 'caf\xe9']
last, middle, first = [App.Waypoint_Create(name, 'Shoal', None) for name in reversed(names)]
first.SetStatic(1)
first.InsertAfterObj(middle)
middle.InsertAfterObj(last)
App.PlacementObject_Create(None, 'Shoal', 'data/No Model.NIF').SetNavPoint(1)
App.AsteroidFieldPlacement_Create('Gravel', 'Shoal', None).SetNumTilesPerAxis(5)
lamp = App.LightPlacement_Create('Lamp', 'Shoal', None)
lamp.SetStatic(1)
lamp.ConfigAmbientLight(1, 0.5, 0.25, 0.3))"),
              "None");
    ASSERT_TRUE(SaveShoal());
    const std::string written = ReadShoal();
    LoadShoal();
    ASSERT_TRUE(SaveShoal());
    g_kLODModelManager.SetGlowMapsEnabled(true);

    EXPECT_EQ(ReadShoal(), written);
    // The lamp was given 0.3, but its light holds twice that. A save that wrote the light's own
    // value would double it on each trip, and the texts above would differ.
    EXPECT_FLOAT_EQ(Shoal().GetLight("LampLight")->GetIntensity(), 0.6f);
    EXPECT_EQ(Run("first = App.Waypoint_Cast(App.PlacementObject_GetObject(None, names[0]))\n"
                  "[w.GetName() for w in (first, first.GetNext(), first.GetNext().GetNext())] == names"),
              "True");
    // The Python globals live on between Run calls, so these checks depend on their order. A tuple
    // is evaluated from left to right: 20 counts the lines of both passes.
    EXPECT_EQ(Run(R"(
import io
text = io.StringIO()
first.SaveObject(text, None), first.SaveObjectSecondPass(text, None), text.getvalue().count('\n'))"),
              "(1, 1, 20)");
    EXPECT_EQ(Run("App.PlacementObject_GetObject(None, 'Gravel').SaveObject(text, None)\n"
                  "text.getvalue().splitlines()[-10:-4]"),
              R"(['\tkThis.SetFieldRadius(1000.000000)', '\tkThis.SetNumTilesPerAxis(5)', )"
              R"('\tkThis.SetNumAsteroidsPerTile(2)', '\tkThis.SetAsteroidSizeFactor(10.000000)', )"
              R"('\tkThis.UpdateNodeOnly()', '\tkThis.ConfigField()'])");
}

TEST_F(RegionModules, DirectionsDoNotDriftFromSaveToSave)
{
    AddShoal();
    for (int i = 0; i < 2000; ++i) {
        auto* const placement = new PlacementObject("Buoy", "Shoal", nullptr);
        // The distances from the origin run from 0 to 1999, so coordinates of very different size
        // go through the text.
        placement->SetTranslate(RKPoint3::GetRandomUnitVector() * static_cast<float>(i));
        placement->RandomOrientation();
        placement->Update(0);
    }
    const NiPoint3 forward = PlacementObject::GetObject(&Shoal(), "Buoy")->GetWorldForward();
    ASSERT_TRUE(SaveShoal());
    const std::string written = ReadShoal();
    LoadShoal();
    ASSERT_TRUE(SaveShoal());
    // Compared inside EXPECT_TRUE, as EXPECT_EQ would print both long texts on failure.
    EXPECT_TRUE(ReadShoal() == written);
    EXPECT_LT(PlacementObject::GetObject(&Shoal(), "Buoy")->GetWorldForward().AngleTo(forward), 1e-5f);
}

TEST_F(RegionModules, AFailedSaveLeavesBothFiles)
{
    const SetClass& set = AddShoal();
    ASSERT_TRUE(SaveShoal());
    const std::string before = ReadShoal();
    // The count reveals a temporary file that a failed save left behind.
    const std::size_t files = ListFilesBelow("Scripts").size();
    auto* const waypoint = new Waypoint("Buoy", "Shoal", nullptr);
    (new Waypoint("Quay", "Shoal", nullptr))->SetStatic(true);

    EXPECT_FALSE(RegionFiles::SaveRegion(set, REGION, PLACEMENTS, "My Region"));
    EXPECT_FALSE(RegionFiles::SaveRegion(set, "Nowhere/Shoal.py", PLACEMENTS, "Shoal"));
    // The first file could be written here, so this fails if it is replaced before the second one
    // is known to work.
    EXPECT_FALSE(RegionFiles::SaveRegion(set, REGION, "Nowhere/Shoal_P.py", "Shoal"));
    {
        const FullDisk disk(600); // enough for the placements module alone
        EXPECT_FALSE(SaveShoal());
    }
    waypoint->InsertAfterObj(new Waypoint(nullptr, "Shoal", nullptr)); // the link needs a name
    EXPECT_FALSE(SaveShoal());
    EXPECT_EQ(ReadShoal(), before);
    EXPECT_EQ(ListFilesBelow("Scripts").size(), files);
}

TEST(RegionFiles, NamesFollowFromThePath)
{
    // The set's name ends at the file name's first dot: "Abc2.old.py" gives "Abc2". The module's
    // name drops a leading "Scripts" folder in either case and with either slash, but "Scripts2"
    // is no such folder and stays.
    const struct {
        const char *path, *set, *module;
    } cases[] = {
        {"Scripts/Systems/Abc/Abc2.py", "Abc2", "Systems.Abc.Abc2"},
        {"scripts\\Systems\\Abc\\Abc2.old.py", "Abc2", "Systems.Abc.Abc2"},
        {"Region.py", "Region", "Region"},
        {"Scripts2", "Scripts2", "Scripts2"},
    };
    for (const auto& c : cases) {
        EXPECT_EQ(RegionFiles::GetSetName(c.path), c.set);
        EXPECT_EQ(RegionFiles::GetModuleName(c.path), c.module);
    }
}

} // namespace
