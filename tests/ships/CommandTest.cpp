/*
 * Checks how a ship carries out orders that arrive as direct calls or as events: weapon groups,
 * alert levels, targets and the end of an AI. The fixture puts two ships 900 apart in one set, and
 * a test adds the systems it needs. An event acts once the queue is processed, so events go
 * through one helper that queues and processes them, and the next line can check the result.
 */
#include "tests/ships/FleetProgram.h"
#include "tests/ships/weapons/TestWeapons.h"

#include "ships/subsystems/SensorSubsystem.h"
#include "ships/subsystems/ShieldClass.h"

namespace {

using namespace TestWeapons;

class Command : public FleetProgram {
protected:
    void Send(RKEvent* event)
    {
        g_kEventManager.AddEvent(event);
        g_kEventManager.ProcessEvents();
    }

    // The base class has made and registered the set before these initializers run, so both ships
    // can join it.
    ShipClass& ship = AddShip("Ship");
    ShipClass& other = AddShip("Other", 900);
};

TEST_F(Command, PulseWeaponsStandInForMissingPhasers)
{
    WeaponSystem &pulse = AddSystem<PulseWeapons>(ship), &torpedoes = AddSystem<Torpedoes>(ship);
    EXPECT_EQ(ship.GetWeaponSystemGroup(1), &pulse);
    EXPECT_EQ(ship.GetWeaponGroupForSystem(&pulse), 1);

    WeaponSystem &phasers = AddSystem<Phasers>(ship), &tractors = AddSystem<TractorBeams>(ship);
    std::int32_t group = 0;
    // With phasers fitted, the pulse weapons move from group 1 to group 3. Group 0 stands for no
    // system, so null maps to 0 and back. The increment sits in the second check, after both have
    // used the same number.
    for (const WeaponSystem* const system :
         {static_cast<WeaponSystem*>(nullptr), &phasers, &torpedoes, &pulse, &tractors}) {
        EXPECT_EQ(ship.GetWeaponSystemGroup(group), system);
        EXPECT_EQ(ship.GetWeaponGroupForSystem(system), group++);
    }
}

TEST_F(Command, AlertLevelsSwitchGroupsOfSystems)
{
    const PoweredSubsystem* const systems[] = {ship.GetSensorSubsystem(),   &AddSystem<TractorBeams>(ship),
                                               ship.GetShields(),           &AddSystem<Phasers>(ship),
                                               &AddSystem<Torpedoes>(ship), &AddSystem<PulseWeapons>(ship)};
    const struct {
        std::int32_t order, level;
        const char* on;
    } cases[] = {{0, 0, "++----"}, {3, 0, "++----"}, {2, 2, "++++++"}, {1, 1, "+++---"}};
    // The characters of `expected` follow the order of `systems`. The cases share one ship, so the
    // last one goes down from level 2 to 1 and must switch the three weapon systems off again.
    for (const auto& [order, level, expected] : cases) {
        Send(NewEvent<RKIntEvent>(ET_SET_ALERT_LEVEL, nullptr, &ship, order));
        std::string on;
        for (const PoweredSubsystem* const system : systems)
            on += system->IsOn() ? '+' : '-';
        EXPECT_EQ(on, expected);
        EXPECT_EQ(ship.GetAlertLevel(), level);
    }
}

TEST_F(Command, OnlyANewTargetStopsTheWeapons)
{
    WeaponSystem& system = AddSystem(ship);
    Gun& gun = AddGun(system);
    ship.SetTarget("Other");
    ship.SetTargetSubsystem(other.GetShields());
    system.StartFiring(&other);
    system.Update(0.33f);

    const NiPoint3 aimPoint{1, 2, 3};
    ship.UseTargetOffsetRK(true, &aimPoint);
    EXPECT_EQ(gun.GetTarget().offset, aimPoint);
    // Choosing the same subsystem again must not discard the aim point.
    ship.SetTargetSubsystem(other.GetShields());
    EXPECT_EQ(ship.GetTargetOffsetRK(), aimPoint);

    // Naming the current target again does reset the aim, to the hull and its damage point, but
    // the weapons go on firing.
    ship.SetTarget("Other");
    EXPECT_EQ(ship.GetTargetSubsystem(), other.GetHull());
    EXPECT_EQ(system.FindTargetEntry(&other)->offset, other.GetHull()->GetDamagePoint());

    ShipClass& third = AddShip("Third", 50);
    Send(NewEvent<RKIntEvent>(ET_SET_TARGET, nullptr, &ship, third.GetObjID()));
    EXPECT_EQ(ship.GetTarget(), &third);
    EXPECT_TRUE(system.IsTryingToFire()) << "the event changes the target silently";
    // The target is now Third, so Other counts as new and the weapons stop.
    ship.SetTarget("Other");
    EXPECT_FALSE(system.IsTryingToFire());

    other.SetTargetable(false);
    EXPECT_EQ(ship.GetNextTarget(), &third);
    EXPECT_EQ(ship.GetNextTarget(), &third);
    // Other cannot be targeted and Third is gone, so no target remains.
    set.DeleteObjectFromSet("Third");
    EXPECT_FALSE(ship.GetTarget());
}

TEST_F(Command, IgnoringTheEndOfAnAISparesTheStopButNotTheWeapons)
{
    WeaponSystem& system = AddSystem<TractorBeams>(ship);
    ship.SetImpulse(1, {0, 1, 0}, Spin::MODEL_SPACE);
    ship.IncrementAIDoneIgnore();
    system.StartFiring(&other);
    Send(NewEvent(ET_AI_DONE, nullptr, &ship));
    EXPECT_EQ(ship.GetImpulse(), 1);
    EXPECT_FALSE(system.IsTryingToFire());
    Send(NewEvent(ET_AI_DORMANT, nullptr, &ship));
    EXPECT_EQ(ship.GetImpulse(), 0);
}

} // namespace
