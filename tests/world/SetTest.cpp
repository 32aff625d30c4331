/*
 * Checks how sets hold, find, update and hand over their members. The tests build sets with AddSet
 * and Add, drive them with RunFrame, which moves the clock on and updates the set manager, and
 * then look at the members or at `heard`, the string in which crates write down the order of their
 * updates. Several tests delete objects directly, so they also rely on a dying object taking
 * itself out of its set.
 */
#include "tests/engine/Allocations.h"
#include "tests/world/WorldProgram.h"

#include "world/sets/CurrentGame.h"

namespace {

class Sets : public WorldProgram {
protected:
    // Writes down when it is updated, and may bring another one or mark itself.
    class Crate : public ObjectClass {
        RK_CLASS(Crate, ObjectClass, TYPE_OF_BASE)
        using ObjectClass::ObjectClass;
        void Update(float time) override
        {
            heard += GetName();
            // The exchange clears `brings`, so a crate brings just one other, and in the middle of
            // the set's own pass over its objects.
            if (const char* const name = std::exchange(brings, nullptr))
                GetContainingSet()->AddObjectToSet(new Crate(0), name);
            ObjectClass::Update(time);
        }
        const char* brings = nullptr;
    };
};

// Adds up the time that the beam updates are given, to compare it with the time that went by.
class Gunboat : public ObjectClass {
    RK_CLASS(Gunboat, ObjectClass, CT_SHIP, ClassFlags{KEPT_IN_CLASS_LISTS})
    using ObjectClass::ObjectClass;
    void UpdateBeams(float dt) override { fired += dt; }
    float fired = 0; // seconds
};

TEST_F(Sets, FindTheirMembersByTheirNames)
{
    SetClass& set = AddSet("Harbour");
    ObjectClass *boat = Add(set, "Boat"), *raft = Add(set, nullptr);
    raft->SetName("Raft"); // had none when it came
    EXPECT_EQ(set.GetObject("Raft"), raft);
    // Two members now have the same name. The lookup gives the one that took it last, so the boat
    // can only be removed by its ID below.
    raft->SetName("Boat"); // takes over the name
    EXPECT_EQ(set.GetObject("Boat"), raft);
    EXPECT_EQ(set.GetObject("Raft"), nullptr);
    set.DeleteObjectByID(boat->GetObjID()); // and keeps it when the other one goes
    EXPECT_EQ(set.GetObject("Boat"), raft);

    set.CreateAmbientLight(1, 1, 1, 1, "Lamp");
    // Lives on the stack, so it has to leave the set by itself when the test ends; the set must
    // not delete it.
    ObjectClass buoy(0);
    // Lights, cameras and objects compete for the same names: the lamp keeps the buoy out and the
    // boat keeps a camera out. GetObject still doesn't return a light, and the name is free again
    // once the light is gone.
    EXPECT_FALSE(set.AddObjectToSet(&buoy, "Lamp"));
    EXPECT_FALSE(set.CreateCamera(0, 0, 0, 0, 0, 0, 1, "Boat"));
    EXPECT_EQ(set.GetObject("Lamp"), nullptr);
    set.DeleteLightFromSet("Lamp");
    EXPECT_TRUE(set.AddObjectToSet(&buoy, "Lamp"));
}

TEST_F(Sets, ShareNoMember)
{
    SetClass &harbour = AddSet("Harbour"), &sea = AddSet("Sea");
    ObjectClass* boat = Add(harbour, "Boat");
    // Adding to a second set takes the boat out of the first one's names, class lists and scene
    // graph.
    EXPECT_TRUE(sea.AddObjectToSet(boat, boat->GetName()));
    EXPECT_EQ(harbour.GetObject("Boat"), nullptr);
    EXPECT_EQ(harbour.GetClassObjects<ObjectClass>().GetCount(), 0);
    EXPECT_EQ(boat->GetNode()->GetParent(), sea.GetSceneRoot());
    // Adding to the same set again renames the boat and must not list it twice.
    EXPECT_TRUE(sea.AddObjectToSet(boat, "Ship"));
    EXPECT_EQ(sea.GetObjects().GetCount(), 1);

    // What dies without its set's help leaves nothing in there.
    delete boat;
    EXPECT_EQ(sea.GetObjects().GetCount() + sea.GetClassObjects<BaseObjectClass>().GetCount(), 0);
    EXPECT_EQ(sea.GetObject("Ship"), nullptr);
}

TEST_F(Sets, GoRoundTheirObjects)
{
    SetClass& set = AddSet("Harbour");
    EXPECT_EQ(set.GetNextObject(nullptr), nullptr);
    const ObjectClass *first = Add(set, "1"), *second = Add(set, "2"), *third = Add(set, "3");
    EXPECT_EQ(set.GetNextObject(second), third);
    EXPECT_EQ(set.GetNextObject(third), first);
    EXPECT_EQ(set.GetPreviousObject(first), third);
    const ObjectClass stranger(0);
    // An object from outside counts as standing before the first and after the last one.
    EXPECT_EQ(set.GetNextObject(&stranger), first);
    EXPECT_EQ(set.GetPreviousObject(&stranger), third);
}

TEST_F(Sets, ObjectsAddedDuringUpdateRunInTheSamePass)
{
    SetClass& set = AddSet("Harbour");
    auto *a = Add<Crate>(set, "a"), *b = Add<Crate>(set, "b");
    Add<Crate>(set, "c");
    a->brings = "d";
    // A marked object is still updated in this frame and is gone after it, so "b" is heard once.
    // The new "d" goes to the end of the list, where the running pass still reaches it: "abcd".
    b->SetDeleteMe(true);
    RunFrame();
    EXPECT_EQ(heard, "abcd");
    EXPECT_TRUE(set.GetObject("d") && !set.GetObject("b"));
    heard.clear();
    // The clock has not moved since the frame, so a second update at the same time must do
    // nothing.
    set.Update(gameClock.gameTime); // nothing is due
    EXPECT_EQ(heard, "");
}

TEST_F(Sets, AreNeverWithoutACameraWhileTheyHaveOne)
{
    SetClass& set = AddSet("Harbour");
    for (const char* name : {"Quay", "Mast", "Lighthouse"})
        set.AddCameraToSet(new CameraObjectClass, name);
    EXPECT_TRUE(set.SetActiveCamera("Mast"));
    set.GetActiveCamera()->SetDeleteMe(true);
    RunFrame();
    EXPECT_STREQ(set.GetActiveCamera()->GetName(), "Quay");
    set.DeleteCameraFromSet("Quay");
    EXPECT_STREQ(set.GetActiveCamera()->GetName(), "Lighthouse");
    // The set's only camera is taken out and put back, so it has to become the active one again by
    // itself.
    EXPECT_TRUE(set.AddCameraToSet(set.GetActiveCamera(), "Tower")); // comes anew
    EXPECT_STREQ(set.GetActiveCamera()->GetName(), "Tower");
    set.AddCameraToSet(new CameraObjectClass, "Gate");
    delete set.GetActiveCamera();
    EXPECT_EQ(set.GetActiveCamera(), set.GetCamera("Gate"));
}

TEST_F(Sets, TakeTurnsUnlessTheyAreSeen)
{
    for (const char* name : {"c", "a", "d", "b"}) // they stand by name
        Add<Crate>(AddSet(name), name);
    g_kSetManager.MakeRenderedSet("c");
    for (int frame = 0; frame < 4; ++frame)
        RunFrame();
    // Each frame updates one unseen set in turn and the rendered "c": "ac", "bc", "dc", then "ac"
    // again. "c" takes no turn among the unseen ones.
    EXPECT_EQ(heard, "acbcdcac");
}

TEST_F(Sets, BeamsLoseNoTimeWhereNobodySeesThem)
{
    std::vector<const Gunboat*> boats;
    for (const char* name : {"a", "b", "c", "d"})
        boats.push_back(Add<Gunboat>(AddSet(name), name));
    g_kSetManager.MakeRenderedSet("a");
    // 320 frames of 1/32 s make 10 s. The three unseen sets take turns, so each is updated in
    // about 107 frames; given only the step of those frames, their boats would reach about 3.3 s.
    for (int i = 0; i < 320; ++i)
        RunFrame(1.0f / 32);
    for (const Gunboat* boat : boats)
        EXPECT_NEAR(boat->fired, 10, 0.3f) << boat->GetName();
}

TEST_F(Sets, AReplacedSetPassesThePlayerOn)
{
    SetClass& old = AddSet("Harbour");
    ObjectClass* ship = Add(old, "Candlewether");
    Add(old, "Crate");
    auto* const eye = new CameraObjectClass;
    old.AddCameraToSet(eye, "Eye");

    struct Playing : CurrentGame {
        ObjectClass* ship;
        CameraObjectClass* camera;
        ObjectClass* GetPlayer() const override { return ship; }
        CameraObjectClass* GetPlayerCamera() const override { return camera; }
    } game;
    game.ship = ship, game.camera = eye;
    CurrentGame::Set(&game);
    // Replaces the first set, so `old` must not be used from here on. Only what the current game
    // names as player and camera moves over; the crate does not.
    SetClass& built = AddSet("Harbour");
    EXPECT_EQ(g_kSetManager.GetNumSets(), 1);
    EXPECT_EQ(built.GetObject("Candlewether"), ship);
    EXPECT_EQ(built.GetActiveCamera(), eye);
    EXPECT_EQ(built.GetObject("Crate"), nullptr);
    g_kSetManager.AddSet(&built, "Sea"); // the same one again, under another name
    EXPECT_EQ(g_kSetManager.GetSet("Sea"), &built);
    EXPECT_EQ(g_kSetManager.GetNumSets(), 1);

    // This reference shows whether the camera outlives its set. No set holds it after that, so the
    // test deletes it itself.
    const ObjRef<CameraObjectClass> camera = eye;
    g_kSetManager.DeleteSet("Sea");
    g_kEventManager.ProcessEvents();
    ASSERT_TRUE(camera); // for the player's next set
    delete eye;
    // `game` is a local, so the global pointer to it has to go before it does.
    CurrentGame::Set(nullptr);
}

TEST_F(Sets, UpdatesDoNotAllocate)
{
    SetClass& set = AddSet("Harbour");
    set.CreateCamera(0, 0, 0, 0, 0, 0, 1, "Eye");
    set.CreateAmbientLight(1, 1, 1, 1, "Lamp");
    ObjectClass* const boat = Add(set, "Boat");
    Add(set, "Raft");
    const auto sail = [&] {
        boat->SetTranslateXYZ(gameClock.gameTime, 0, 0);
        RunFrame();
    };
    // The first frame may allocate, for instance to let containers grow. Only the second one is
    // counted, with the boat moved again so that there is something to update.
    sail();
    const Allocations allocations;
    sail();
    EXPECT_EQ(allocations.Count(), 0u);
}

} // namespace
