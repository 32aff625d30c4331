/*
 * Follows visible damage from a hit to the hull: volumes are added directly, by collisions or by
 * messages, kept in the space of the model file, and taken away by a repair. The tests also cover
 * hit testing, the clone that is shown in place of a hull and the wrecks left by destroyed ships.
 * The fixture makes two models from one file at a scale of 0.5, so a length in the model is
 * doubled on its way into a volume. Game and models are global and have to be reset after a test.
 */
#include "framework/EventTypes.h"
#include "framework/LocalMachine.h"
#include "framework/streams/RKBufferStream.h"
#include "network/RKMessage.h"
#include "tests/world/RoundHullModel.h"
#include "tests/world/WorldProgram.h"
#include "world/collision/CollisionEvent.h"
#include "world/objects/DamageableObject.h"
#include "world/sets/CurrentGame.h"

#include <limits>

namespace {

constexpr float NOT_A_NUMBER = std::numeric_limits<float>::quiet_NaN();

// "Egg" is 20 long and 6 across in its file, and half of that in the world.
class Damage : public WorldProgram {
protected:
    Damage()
    {
        AddRoundHullFile("Egg.NIF", 12, 12, "egg_glow.tga");
        for (const char* name : {"Egg", "Asteroid 3"})
            g_kLODModelManager.Create(name, {.scale = 0.5f})->AddLOD(MakeHullLevel("Egg.NIF", 1000, "_glow"));
    }
    ~Damage() override
    {
        CurrentGame::Set(nullptr);
        g_kLODModelManager.ForgetAll();
        g_kModelManager.FreeAllModels();
    }

    static bool IsHitAt(DamageableObject& object, float x) { return object.LineCollides({x, 0.1f, 9}, {x, 0.1f, -9}); }
};

TEST(MetaVolumes, AddUpAndFallToZeroAtTheirRadius)
{
    const MetaVolume volumes[] = {{{0, 0, 0}, 2, 16}, {{3, 0, 0}, 4, -32}};
    EXPECT_EQ(volumes[0].FieldAt({0, 0, 0}), 16);
    EXPECT_EQ(volumes[0].FieldAt({0, 3, 0}), 0);
    // The values fit strength times the square of 1 - d * d / (r * r): 16 * 0.5625 = 9 at distance
    // 1 of 2, and -32 * 0.5625 = -18 at distance 2 of 4.
    EXPECT_EQ(MetaVolume::SumField({1, 0, 0}, volumes), 9 - 18);

    std::vector<MetaVolume> found;
    MetaVolume::CollectOverlapping({7, 0, 0}, {8, 1, 1}, volumes, found); // touches the second one's box
    // Its lowest z, 4.1, is beyond both volumes. Results are appended, so the size of 1 covers
    // both calls.
    MetaVolume::CollectOverlapping({0, 0, 4.1f}, {1, 1, 5}, volumes, found);
    ASSERT_EQ(found.size(), 1u);
    EXPECT_EQ(found[0].GetRadius(), 4);
}

TEST_F(Damage, VolumesLieInTheSpaceOfTheModelFile)
{
    DamageableObject ship("Egg");
    ship.SetTranslateXYZ(100, 0, 0);
    ship.SetScale(2);
    ship.UpdateNodeOnly();
    ship.SetVisibleDamageStrengthModifier(3);
    const NiPointer<NiNode> spot = new NiNode;
    spot->SetTranslation({100, 8, 0});
    spot->Update(0);
    // The ship's scale of 2 and the model's 0.5 cancel out, so 8 from the ship stays 8 in the file
    // and the radius stays 1.5; the strength is 10 * 3 = 30.
    ship.AddDamage(*spot, 1.5f, 10);
    // One value that is not a number, in the place, the radius or the strength, is enough to have
    // a volume refused.
    ship.AddModelDamageVolume({NOT_A_NUMBER, 0, 0}, 1, 1);
    ship.AddModelDamageVolume({}, NOT_A_NUMBER, 1);
    ship.AddModelDamageVolume({}, 1, NOT_A_NUMBER);

    ASSERT_EQ(ship.GetDamageVolumes().size(), 1u);
    const MetaVolume& volume = ship.GetDamageVolumes()[0];
    ExpectNear({0, 8, 0}, volume.GetCenter());
    EXPECT_FLOAT_EQ(volume.GetRadius(), 1.5f);
    EXPECT_FLOAT_EQ(volume.GetStrength(), 30);
    // Asked in the space of the model, without the ship's scale: half of 20 * 0.5 is 5.
    EXPECT_TRUE(ship.IsInsideHull({0, 4.5f, 0}) && !ship.IsInsideHull({0, 5.5f, 0}));

    ship.SetupModel("Nothing.NIF");
    EXPECT_STREQ(ship.GetModelName(), "Egg");
    EXPECT_EQ(ship.GetDamageVolumes().size(), 1u);
    ship.RemoveVisibleDamage();
    EXPECT_TRUE(ship.GetDamageVolumes().empty() && IsHitAt(ship, 100));
}

TEST_F(Damage, HarderCollisionsLeaveWiderDents)
{
    // Two limits and a force between them. The radii are in world units, and dividing by 0.5 gives
    // those in the file.
    for (const auto& [force, radius] : {std::pair{0.0f, 0.1f}, {40.0f, 0.3f}, {1e6f, 0.5f}}) {
        DamageableObject ship("Egg");
        ship.SetMass(10);
        auto* const collision = NewEvent<CollisionEvent>(ET_HOST_OBJECT_COLLISION, nullptr, &ship);
        collision->SetPoints({{0, 5, 0}, {1, 0, 0}});
        collision->SetCollisionForce(force);
        g_kEventManager.DispatchEvent(EventRef(collision));
        ASSERT_EQ(ship.GetDamageVolumes().size(), 2u);
        EXPECT_FLOAT_EQ(ship.GetDamageVolumes()[1].GetRadius(), radius / 0.5f);
    }
}

TEST_F(Damage, VolumesTravelInMessagesWithoutGrowing)
{
    DamageableObject ship("Egg");
    ship.SetVisibleDamageRadiusModifier(2);
    ship.AddModelDamageVolume({0, 4, 0}, 1, 6000);
    const auto messages = ship.MakeDamageVolumeMessages();
    ASSERT_EQ(messages.size(), 1u);
    EXPECT_EQ(messages[0]->GetData().size(), 14u);
    EXPECT_TRUE(messages[0]->isGuaranteed && messages[0]->isAggregate);

    RKMessage cut;
    cut.SetData(messages[0]->GetData().first(13));
    EXPECT_FALSE(DamageableObject::ApplyDamageVolumeMessage(cut));
    // The call names no ship, so the message itself has to tell which one. The radius was 1 / 0.5
    // * 2 = 4 when sent and must not be doubled again on arrival.
    ASSERT_TRUE(DamageableObject::ApplyDamageVolumeMessage(*messages[0]));
    ASSERT_EQ(ship.GetDamageVolumes().size(), 2u);
    const MetaVolume& received = ship.GetDamageVolumes()[1];
    ExpectNear({0, 8, 0}, received.GetCenter(), 0.1f);
    EXPECT_NEAR(received.GetRadius(), 4, 0.01);
    EXPECT_NEAR(received.GetStrength(), 6000, 5);
}

TEST_F(Damage, SegmentsHitTheNearestSurfaceBeforeTheirEnd)
{
    DamageableObject ship("Egg");
    NiPoint3 point, normal;
    // The hull begins at z = 1.5, half of 6 * 0.5, so this segment ends before it.
    EXPECT_FALSE(ship.SegmentHitTest({0.01f, 0.01f, 9}, {0.01f, 0.01f, 2}, point, normal));
    ASSERT_TRUE(ship.SegmentHitTest({0.01f, 0.01f, 9}, {0.01f, 0.01f, -9}, point, normal));
    ExpectNear({0, 0, 1.5f}, point, 0.05f);
    EXPECT_GT(std::abs(normal.z), 0.9f);
}

TEST_F(Damage, ACloneStandsInUntilTheLastRequestEnds)
{
    DamageableObject ship("Egg");
    const float radius = ship.GetRadius();
    ship.BeginClonedModel();
    ship.BeginClonedModel();
    const NiPointer<NiAVObject> clone = ship.GetNiObject();
    EXPECT_FLOAT_EQ(ship.GetRadius(), radius);
    EXPECT_FLOAT_EQ(ship.GetClonedModelRadius(), radius);

    // The repair renews the hull while the clone is shown; the new hull has to stay hidden until
    // the second request ends.
    ship.RemoveVisibleDamage();
    ship.EndClonedModel();
    EXPECT_EQ(ship.GetNiObject(), clone);
    EXPECT_TRUE(ship.GetModelInstance()->GetNode().IsHidden());

    for (int i = 0; i < 2; ++i) { // the second call is one too many
        ship.EndClonedModel();
        EXPECT_EQ(ship.GetNiObject(), &ship.GetModelInstance()->GetNode()) << "the repaired hull, not the old one";
        EXPECT_FALSE(ship.GetNiObject()->IsHidden() || ship.HasClonedModel() || ship.GetClonedModelCount());
        EXPECT_EQ(std::ranges::count_if(ship.GetNode()->GetChildren(), [](NiAVObject* child) { return child; }), 1);
    }
}

TEST_F(Damage, WrecksAreLeftOnlyWhereThePlayerWouldMissThem)
{
    struct Player : DamageableObject, CurrentGame {
        ObjectClass* GetPlayer() const override { return const_cast<Player*>(this); }
        bool IsTargeting(const ObjectClass&) const override { return targets; }
        bool CanSee(const ObjectClass&) const override { return sees; }
        bool targets = false, sees = false;
    };
    // A target leaves a wreck in either set, while a ship that is merely seen does so in the
    // player's own set. The last three rows would qualify but for one reason each.
    const struct {
        const char *what, *model;
        bool sameSet, sees, targets, multiplayer, leavesWreck;
    } cases[] = {
        {"seen", "Egg", true, true, false, false, true},
        {"unseen", "Egg", true, false, false, false, false},
        {"in another set", "Egg", false, true, false, false, false},
        {"targeted", "Egg", false, false, true, false, true},
        {"an asteroid", "Asteroid 3", true, true, true, false, false},
        {"without a model", nullptr, true, true, true, false, false},
        {"in multiplayer", "Egg", true, true, true, true, false},
    };
    SetClass &home = AddSet("Home"), &away = AddSet("Away");
    auto* const player = new Player;
    home.AddObjectToSet(player, "Player");
    CurrentGame::Set(player);
    for (const auto& c : cases) {
        SetClass& set = c.sameSet ? home : away;
        const ObjRef<DamageableObject> ship = new DamageableObject(c.model);
        set.AddObjectToSet(ship, "Ship");
        // Held here so that the node outlives the ship and can still be compared: a wreck takes
        // over this very node.
        const NiPointer<NiNode> node = ship->GetNode();
        player->sees = c.sees, player->targets = c.targets;
        localMachine.SetMultiplayer(c.multiplayer);
        g_kEventManager.AddEvent(NewEvent(ET_OBJECT_DESTROYED, nullptr, ship.Get()));
        g_kEventManager.ProcessEvents();
        // Switched back before the set updates, so it counts for the handling of the event alone.
        localMachine.SetMultiplayer(false);
        set.Update(gameClock.gameTime += 1);
        g_kEventManager.ProcessEvents();

        EXPECT_FALSE(ship) << c.what;
        BaseObjectClass* const last = set.GetObjects().Last();
        const bool leftWreck = last && last->GetNode() == node;
        EXPECT_EQ(leftWreck, c.leavesWreck) << c.what;
        if (leftWreck)
            delete last;
    }
}

} // namespace
