/*
 * Tests what happens when hits cut a hull in two: which part the ship keeps, what becomes an
 * object of its own, and how detail levels, saved games, collisions and scripts cope with it. The
 * fixture builds dumbbell hulls in code, registers them as models and places ships in one set.
 * Hits don't change the hull at once. They are worked in over the following frames by RunSlices,
 * or immediately by DamageRefresh(true), so a test has to call one of them before it looks.
 */
#include "framework/EventTypes.h"
#include "framework/events/TimeSliceProcess.h"
#include "framework/streams/RKMemoryFileStream.h"
#include "tests/geometry/DumbbellHull.h"
#include "tests/world/RoundHullModel.h"
#include "tests/world/WorldProgram.h"
#include "world/collision/CollisionRecord.h"
#include "world/objects/DamageableObject.h"
#include "world/sets/CurrentGame.h"

#include <functional>

namespace {

// Stands for a ship whose scripts react when its hull breaks.
struct Listener : DamageableObject {
    using DamageableObject::DamageableObject;
    void OnHullChanged() override { react(); }
    bool CanSee(const ObjectClass&) const override { return true; }
    std::function<void()> react = [] {};
};

class BreakingHulls : public WorldProgram {
protected:
    BreakingHulls() { Define("Dumbbell", {40}); }
    // The game set by a test is a local of that test and is gone by now, so the pointer to it must
    // not stay. The models are dropped because the next test defines "Dumbbell" again.
    ~BreakingHulls() override
    {
        CurrentGame::Set(nullptr);
        g_kLODModelManager.ForgetAll();
        g_kModelManager.FreeAllModels();
    }

    // One level for each size of the bow, at scale 1.
    static void Define(const std::string& name, std::initializer_list<float> bowSizes, std::int32_t treeDepth = 0)
    {
        LODModel& model = *g_kLODModelManager.Create(name.c_str(), {.collisionTreeDepth = treeDepth, .scale = 1});
        for (const float bowSize : bowSizes) {
            // Named by the number of levels so far, so the first is "Dumbbell0". The node has to
            // be registered under this name before AddLOD refers to it.
            const std::string file = name + std::to_string(model.GetLevelCount());
            const NiPointer<RKAnimNode> root = new RKAnimNode;
            root->AttachChild(MakeDumbbellHull(bowSize));
            g_kModelManager.AddModel(root, file.c_str());
            model.AddLOD({file.c_str(), 8, 1000, 4, 5, 15, 30});
        }
    }
    Listener* Place(const char* model)
    {
        auto* const object = new Listener(model);
        set.AddObjectToSet(object, nullptr);
        return object;
    }
    // The bow lies towards positive y and the stern towards negative y. This hit at y = 10 parts
    // them.
    static void CutNeck(DamageableObject& object) { object.AddModelDamageVolume({0, 10, 0}, 20, 50); }
    // Sixteen frames of 0.1 make 1.6 seconds, longer than the second for which levels off screen
    // wait.
    static void RunSlices(int frames = 16)
    {
        for (int i = 0; i < frames; ++i) {
            RunFrame(0.1f);
            TimeSliceProcess::UpdateAll();
        }
    }
    int CountObjects() const
    {
        int count = 0;
        for ([[maybe_unused]] const DamageableObject* object : set.GetClassObjects<DamageableObject>())
            ++count;
        return count;
    }

    SetClass& set = AddSet("Range");
};

TEST_F(BreakingHulls, AllLevelsKeepWhatTheFinestKeeps)
{
    Define("Uneven", {55, 65}); // left to itself, the second level would keep its bow
    DamageableObject& ship = *Place("Uneven");
    CutNeck(ship);
    RunSlices();
    // The ship and one lost part: the part is a single object, however many levels the model has.
    EXPECT_EQ(CountObjects(), 2);
    EXPECT_TRUE(ship.GetModelInstance()->IsDamageUpToDate());
    for (const ModelInstance::Level& level : ship.GetModelInstance()->GetLevels()) {
        // A ray down the z axis at y = -40 meets the stern in each level, and the one at y = 60
        // finds no bow. An empty name means that nothing was hit.
        EXPECT_NE(FindVisibleLayer(*level.node, {1, -40, 99}, {0, 0, -1}), "");
        EXPECT_EQ(FindVisibleLayer(*level.node, {1, 60, 99}, {0, 0, -1}), "");
    }
}

// The camera cuts to it in the second in which the levels off screen collect hits.
TEST_F(BreakingHulls, ALevelThatComesOnScreenShowsTheLastHit)
{
    Define("Levels", {40, 40, 40});
    DamageableObject& ship = *Place("Levels");
    ModelInstance& model = *ship.GetModelInstance();
    const auto isUpToDate = [&model](int level) { return model.GetGeometry(level)->IsUpToDate(); };
    ship.AddModelDamageVolume({0, -60, 30}, 10, 50);
    // After 0.4 seconds the level on screen is done and the two others are still waiting.
    RunSlices(4);
    EXPECT_TRUE(isUpToDate(0) && !isUpToDate(1) && !isUpToDate(2));
    model.GetNode().SetIndex(2);
    // One frame must be enough for the level that has just come on screen, while level 1 keeps
    // waiting for its turn.
    RunSlices(1);
    EXPECT_TRUE(isUpToDate(2) && !isUpToDate(1));
    RunSlices();
    EXPECT_TRUE(isUpToDate(1));
}

// The first cut takes the bow off, and the second halves the stern. Each half is smaller than the bow.
TEST_F(BreakingHulls, ALoadKeepsTheSamePart)
{
    Define("BigBow", {50});
    // In one cut, the bow is compared with the two halves of the stern and stays. With a refresh
    // in between, the whole stern wins first and the bow is gone before the stern is halved.
    for (const bool areOneCut : {true, false}) {
        DamageableObject& ship = *Place("BigBow");
        CutNeck(ship);
        if (!areOneCut)
            ship.DamageRefresh(true);
        // A grid of 25 hits, 12 apart and 14 in radius, overlaps into a slab that cuts through the
        // stern at y = -40.
        for (const float x : {-24.0f, -12.0f, 0.0f, 12.0f, 24.0f})
            for (const float z : {-24.0f, -12.0f, 0.0f, 12.0f, 24.0f})
                ship.AddModelDamageVolume({x, -40, z}, 14, 50);
        ship.DamageRefresh(true);
        const auto keepsBow = [&ship] { return FindVisibleLayer(*ship.GetNode(), {1, 60, 99}, {0, 0, -1}) != ""; };
        EXPECT_EQ(keepsBow(), areOneCut);

        RKMemoryFileStream saved;
        ASSERT_TRUE(ship.Serialize(saved));
        RKMemoryFileStream stream{std::string(saved.GetContents())};
        ASSERT_EQ(RKObject::LoadObject<DamageableObject>(stream), &ship);
        // Loading must not judge all the saved hits as one cut, since that would bring the bow
        // back in the second round.
        RunSlices();
        EXPECT_EQ(keepsBow(), areOneCut);
    }
}

TEST_F(BreakingHulls, WhatIsLostCollidesNoMore)
{
    Define("ByTriangles", {40}, 64);
    // The same check runs for a model without a collision tree and for one with a tree, as both
    // must forget the lost part.
    for (const char* model : {"Dumbbell", "ByTriangles"}) {
        DamageableObject &ship = *Place(model), &other = *Place(model);
        other.SetTranslate({11, 129, 7}); // its stern is around the ship's bow
        other.UpdateNodeOnly();
        // Asks in both directions, so that each ship's hull is tested against the other's.
        const auto countContacts = [&] {
            CollisionRecord first, second;
            return ship.TestCollision(other, first) + other.TestCollision(ship, second);
        };
        EXPECT_GT(countContacts(), 0) << model;
        CutNeck(ship);
        ship.DamageRefresh(true);
        EXPECT_EQ(countContacts(), 0) << model;
    }
}

TEST_F(BreakingHulls, TheWreckCutsInTheKillingHit)
{
    struct Game : CurrentGame {
        ObjectClass* GetPlayer() const override { return player; }
        ObjectClass* player;
    } game;
    game.player = Place("Dumbbell");
    CurrentGame::Set(&game);
    DamageableObject& ship = *Place("Dumbbell");
    CutNeck(ship);
    // The ship is reported destroyed before any frame has worked the hit in, so the cut is still
    // pending when the wreck takes over.
    g_kEventManager.AddEvent(NewEvent(ET_OBJECT_DESTROYED, nullptr, &ship));
    RunSlices();
    EXPECT_EQ(CountObjects(), 3) << "the player, the wreck and its bow";
}

TEST_F(BreakingHulls, ScriptsMayDoAnythingWhenAHullBreaks)
{
    // Each reaction runs inside OnHullChanged and pulls away something that the break is still
    // using: the ship, its damage, its model or the finished cut.
    const std::function<void(DamageableObject&)> reactions[] = {
        [](DamageableObject& ship) { ship.RequestDestroy(); },
        [](DamageableObject& ship) { ship.RemoveVisibleDamage(); },
        [](DamageableObject& ship) { ship.SetupModel("Dumbbell0"); }, // a plain file
        [](DamageableObject& ship) { CutNeck(ship), ship.DamageRefresh(true); },
    };
    for (const auto& reaction : reactions) {
        int calls = 0;
        Listener* const ship = Place("Dumbbell");
        ship->react = [&] { ++calls, reaction(*ship); };
        CutNeck(*ship);
        RunSlices();
        // Once for each break, even for the reaction that cuts and refreshes again from inside the
        // call.
        EXPECT_EQ(calls, 1);
    }
}

} // namespace
