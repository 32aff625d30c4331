/*
 * Moves hulls into one another and checks the contacts, the speeds after them, and how collision
 * events and motion records survive being written and read. Update moves a body, UpdateNodeOnly
 * brings its scene node to the new place, and the proximity manager then looks for contacts, so
 * the loops keep that order. The event queue is global and outlives a test, which is why the tests
 * empty it.
 */
#include "app/Modules.h"
#include "framework/EventTypes.h"
#include "framework/GameClock.h"
#include "framework/events/EventModule.h"
#include "framework/events/RKEventManager.h"
#include "framework/streams/RKBufferStream.h"
#include "models/RKModelManager.h"
#include "tests/world/RoundHullModel.h"
#include "world/collision/CollisionEvent.h"
#include "world/collision/CollisionRecord.h"
#include "world/collision/ProximityCheck.h"
#include "world/collision/ProximityManager.h"
#include "world/objects/DamageableObject.h"

#include <gtest/gtest.h>

namespace {

class Contact : public testing::Test {
protected:
    Contact()
    {
        EXPECT_TRUE(EnterAllClasses());
        EventModule::Get().Initialize();
        EventModule::Get().PostInitialize();
        AddRoundHullFile("Egg", 24, 48);
        DefineHullModel("Egg");
    }
    ~Contact() override
    {
        EventModule::Get().Terminate();
        g_kLODModelManager.ForgetAll();
    }
};

// By vertices as well as by triangles, whichever of the two is asked.
TEST_F(Contact, HullsMeetWhereTheyOverlap)
{
    for (const std::int32_t depth : {0, 64000})
        for (const float distance : {5.0f, 5.9f, 6.1f, 9.0f}) {
            DefineHullModel("Egg", depth);
            DamageableObject first("Egg"), second("Egg");
            second.SetTranslateXYZ(distance, 0, 0);
            first.UpdateNodeOnly();
            second.UpdateNodeOnly();
            CollisionRecord record;
            // Each hull reaches 3 from its centre along x, so they meet below a distance of 6.
            EXPECT_EQ(first.TestCollision(second, record), distance < 6) << distance << " at depth " << depth;
            std::vector<NiPoint3> points;
            record.CollectPoints(points, CollisionRecord::COLLISION, second, first);
            // The overlap spans distance - 3 to 3; for 5 that is 2 to 3, or 2.5 give or take 0.5.
            // At 6.1 the bound is below zero, so a single point there would fail.
            for (const NiPoint3& point : points)
                EXPECT_LE(std::abs(point.x - distance / 2), 3 - distance / 2 + 0.01f);
        }
    g_kEventManager.ClearEventQueue();
}

// A hull that spins against a wall never leaves it faster than it came.
TEST_F(Contact, TouchingMakesNobodyFaster)
{
    DamageableObject wall("Egg"), ship("Egg");
    // Heavy enough to stay practically still, so that the ship's own energy can be compared.
    wall.SetMass(1e6f);
    wall.SetRotationalInertia(1e9f);
    ship.SetRotationalInertia(200);
    // 3 off along y, so the contact is beside the centre and trades spin for speed.
    ship.SetTranslateXYZ(6.2f, 3, 0);
    ProximityManager manager;
    float time = 0;
    gameClock.gameStep = 1.0f / 32;
    for (DamageableObject* each : {&wall, &ship}) {
        manager.AddObject(*each);
        each->Update(time);
        each->UpdateNodeOnly();
    }
    ship.SetVelocity({-0.4f, 0, 0});
    ship.SetAngularVelocity({0, 0, 0.5f}, Spin::WORLD_SPACE);
    const auto energy = [&ship] {
        // Twice the kinetic energy with a mass of 1. At the start it is 0.16 + 200 * 0.25 = 50.16,
        // nearly all of it spin, and a tenth more is allowed.
        return ship.GetVelocity().SqrLength() + 200 * ship.GetAngularVelocity().SqrLength();
    };
    const float before = energy();
    for (int i = 0; i < 320; ++i) {
        time += gameClock.gameStep;
        for (DamageableObject* each : {&wall, &ship}) {
            each->Update(time);
            each->UpdateNodeOnly();
        }
        manager.Update();
    }
    EXPECT_GT(ship.GetVelocity().x, 0);
    EXPECT_LT(energy(), before * 1.1f);
    g_kEventManager.ClearEventQueue();
}

// Two ships that have arrived at one place drift apart, however near their centres are.
TEST_F(Contact, HullsInsideEachOtherPartGently)
{
    // At offset 0 the centres give no direction to part in. The steps range from 0.004 to 0.25
    // seconds, since a push that is gentle in short steps may throw the hulls apart in long ones.
    for (const auto& [offset, step] : {std::pair(0.0f, 1.0f / 32), {1e-7f, 0.25f}, {1e-4f, 0.25f}, {0.02f, 0.004f}}) {
        gameClock.gameStep = step;
        DamageableObject first("Egg"), second("Egg");
        ProximityManager manager;
        second.SetTranslateXYZ(0, offset, 0);
        second.SetVelocity({0, 0.01f, 0});
        float fastest = 0;
        for (DamageableObject* each : {&first, &second}) {
            each->SetScale(0.1f);
            each->SetMass(10);
            each->SetRotationalInertia(2);
            manager.AddObject(*each);
        }
        for (float time = 0; time < 20; time += step) {
            for (DamageableObject* each : {&first, &second}) {
                each->Update(time);
                each->UpdateNodeOnly();
                // Taken at each step, so a short burst of speed counts even if it is gone by the
                // end.
                fastest = std::max(fastest, each->GetVelocity().Length());
            }
            manager.Update();
        }
        EXPECT_LT(fastest, 5) << offset;
        // The starting speed alone would carry the second hull 0.01 * 20 = 0.2, so the rest comes
        // from the push.
        EXPECT_GT((first.GetWorldLocation() - second.GetWorldLocation()).Length(), 4) << offset;
    }
    g_kEventManager.ClearEventQueue();
}

TEST_F(Contact, EventsTravelAsSeenFromTheirReceiver)
{
    auto* ship = new DamageableObject("Egg");
    ship->SetTranslateXYZ(1000, 0, 0);
    ship->UpdateNodeOnly();
    const EventRef event = NewEvent<CollisionEvent>(ET_OBJECT_COLLISION, ship, ship);
    auto& collision = static_cast<CollisionEvent&>(*event.Get());
    collision.SetPoints({{1000, 9, 0}, {1003, 0, 0}});
    collision.SetCollisionForce(5);
    const EventRef copy = event->Duplicate();
    EXPECT_EQ(Cast<CollisionEvent>(copy.Get())->GetPoints(), collision.GetPoints());

    RKBufferStream message;
    message.OpenBuffer(256);
    ASSERT_TRUE(event->WriteToStream(message));
    // Writing left the position at the end of the message; reading starts from the front.
    message.Seek(0, RKFileStream::FROM_START);
    const EventRef received = RKEvent::CreateFromStream(message);
    ASSERT_TRUE(Cast<CollisionEvent>(received.Get()));
    // Resolves the ship the event names, which PointsToWorld needs because the points travel
    // relative to it. They come back within 0.2 and not exactly.
    RKObject::FixupNow(*received);
    auto& heard = *Cast<CollisionEvent>(received.Get());
    heard.PointsToWorld();
    ASSERT_EQ(heard.GetPoints().size(), 2u);
    EXPECT_LT((heard.GetPoints()[0] - NiPoint3(1000, 9, 0)).Length(), 0.2f);
    EXPECT_EQ(heard.GetCollisionForce(), 5);
    g_kEventManager.ClearEventQueue();
    delete ship;
}

// What a sphere watches, how a ship moves and whom it flies through comes back from a saved game.
TEST_F(Contact, RecordsComeBack)
{
    auto *ship = new DamageableObject("Egg"), *other = new DamageableObject("Egg");
    ship->SetVelocity({1, 2, 3});
    ship->SetAngularAccelerationLinear({1, 0, 0}, {0, 1, 0}, 2);
    ship->SetMass(123);
    ship->EnableCollisionsWith(*other, false);
    auto* check = new ProximityCheck(ET_PROXIMITY_PLANET, nullptr);
    check->SetRadius(7);
    check->AddObjectToCheckList(*ship, ProximityCheck::TT_OUTSIDE);
    check->AddObjectTypeToCheckList(CT_PLANET);

    RKFileStream stream;
    const std::string file = testing::TempDir() + "/motion-records";
    ASSERT_TRUE(stream.Open(file.c_str(), "wb"));
    ASSERT_TRUE(ship->Serialize(stream) && check->Serialize(stream));
    stream.Close();
    // Noted before the deletion, which frees the IDs so that the loaded objects can take them
    // again. The other ship stays alive for the reference to it.
    const std::int32_t shipID = ship->GetObjID(), checkID = check->GetObjID();
    g_kEventManager.ClearEventQueue();
    delete ship;
    delete check;

    ASSERT_TRUE(stream.Open(file.c_str(), "rb"));
    ship = RKObject::LoadObject<DamageableObject>(stream);
    check = RKObject::LoadObject<ProximityCheck>(stream);
    // Both objects are read in the order written, and their references are resolved once both
    // exist.
    ASSERT_TRUE(ship && check && RKObject::FixupAll());
    EXPECT_EQ(ship->GetObjID(), shipID);
    EXPECT_EQ(check->GetObjID(), checkID);
    EXPECT_EQ(ship->GetVelocity(), NiPoint3(1, 2, 3));
    EXPECT_EQ(ship->GetMass(), 123);
    EXPECT_EQ(ship->GetMotionState().spin.target, NiPoint3(0, 1, 0));
    EXPECT_FALSE(ship->CanCollide(other));
    EXPECT_TRUE(ship->GetCollisionRoot());
    EXPECT_EQ(check->GetTriggerType(*ship), ProximityCheck::TT_OUTSIDE);
    EXPECT_EQ(check->GetTriggerType(*other), ProximityCheck::TT_INVALID);
    EXPECT_EQ(check->GetWorldBound().radius, 7);
    g_kEventManager.ClearEventQueue();
    delete ship;
    delete other;
    delete check;
}

} // namespace
