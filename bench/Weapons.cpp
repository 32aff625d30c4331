/*
 * Measures a ship's sensor scan, its weapon updates, its list of visible targets and the charging
 * of its shields. Battlefield provides a registered set with one equipped ship at the origin, and
 * AddTarget puts further ships ahead of it. Each benchmark prepares its scene untimed, repeats the
 * one step of interest and then checks the state that the step should have left.
 */
#include "bench/Require.h"
#include "bench/RunningEvents.h"
#include "ships/subsystems/PlayerSensorTracker.h"
#include "ships/subsystems/ShieldClass.h"
#include "tests/ships/TestShips.h"
#include "tests/ships/weapons/TestWeapons.h"
#include "world/sets/SetManager.h"

#include <benchmark/benchmark.h>

namespace {

using namespace TestWeapons;

// A ship with sensors and shields, and targets in a row ahead of it.
struct Battlefield : RunningEvents {
    // The members are initialized before this body runs, so the ship is already in the set when
    // the manager receives it.
    Battlefield() { g_kSetManager.AddSet(&set, "Lane"); }
    ~Battlefield()
    {
        // The base RunningEvents is destroyed only after this body, so the events that the
        // deletion queues can still be handled.
        g_kSetManager.DeleteAllSets();
        g_kEventManager.ProcessEvents();
    }

    ShipClass& AddTarget(int number)
    {
        // Target 3 is named "3" and stands 300 ahead. Each number should be used once, or two
        // ships share a name and a place.
        return TestShips::AddEquipped(set, std::to_string(number).c_str(), {0, 100.f * static_cast<float>(number), 0});
    }

    // Must stay above `ship`, whose initializer puts the ship into this set.
    SetClass& set = *new SetClass;
    ShipClass& ship = TestShips::AddEquipped(set, "Ship", {});
};

// A third of them are near, a third far and a third out of range.
void ScanAThousandObjects(benchmark::State& state)
{
    Battlefield field;
    std::vector<PhysicsObjectClass*> objects;
    for (int i = 0; i < 1000; ++i) {
        PhysicsObjectClass* const object = objects.emplace_back(new PhysicsObjectClass);
        // As 7 and 1000 have no common factor, each multiple of 1.5 from 0 to 1498.5 comes up
        // once, but in mixed order: object 143 gets 1001 % 1000 = 1 and so stands at 1.5.
        object->SetTranslateXYZ(0, static_cast<float>(i * 7 % 1000) * 1.5f, 0);
        field.set.AddObjectToSet(object, nullptr);
        object->UpdateNodeOnly();
    }
    PlayerSensorTracker tracker;
    tracker.SetPlayerSensors(field.ship.GetSensorSubsystem());
    for (auto _ : state)
        tracker.PeriodicScan();
    const auto isNear = [&](const ObjectClass* object) {
        return tracker.GetProximity(*object) == SensorSubsystem::Proximity::NEAR;
    };
    // These are the places 0 to 333, the last of them at 499.5.
    Require(state, std::ranges::count_if(objects, isNear) == 334, "the wrong objects are near");
    // Detaches the tracker while the ship with the sensors still exists.
    tracker.SetPlayerSensors(nullptr);
}
BENCHMARK(ScanAThousandObjects)->Unit(benchmark::kMicrosecond);

// One frame of a beam system whose beams are all on.
void UpdateEightWeaponsWithFourTargets(benchmark::State& state)
{
    Battlefield field;
    WeaponSystem& system = AddSystem(field.ship);
    for (int i = 0; i < 8; ++i)
        AddGun(system).isBeam = true;
    for (int i = 1; i <= 4; ++i)
        system.StartFiring(&field.AddTarget(i));
    // One full interval before the timing, so that the loop measures short frames of weapons that
    // already fire.
    system.Update(ShipSubsystem::UPDATE_INTERVAL);
    for (auto _ : state)
        system.Update(1.0f / 60);
    Require(state, system.IsFiring() && system.GetWeapon(7)->IsFiring(), "the weapons do not fire");
}
BENCHMARK(UpdateEightWeaponsWithFourTargets);

void ListSixVisibleTargets(benchmark::State& state)
{
    Battlefield field;
    WeaponSystem& system = AddSystem<Phasers>(field.ship);
    for (int i = 1; i <= 6; ++i)
        system.StartFiring(&field.AddTarget(i));
    for (auto _ : state)
        WeaponSystem::UpdateVisibleTargets(field.ship);
    Require(state, system.IsVisibleTarget(system.GetTargetList().back()), "the last target is not visible");
}
BENCHMARK(ListSixVisibleTargets);

// An update that is long enough to include a charge step, with the power draw that follows it.
void ChargeShields(benchmark::State& state)
{
    Battlefield field;
    ShieldClass& shields = *field.ship.GetShields();
    for (auto _ : state) {
        // Puts the facing back in each pass. Otherwise it would fill up, and later passes would
        // have nothing left to charge.
        shields.SetCurShields(ShieldClass::REAR_SHIELDS, 500);
        shields.Update(0.5f);
    }
    // The 500 points are about half of the facing's maximum. The tolerance leaves room for what a
    // single update adds.
    Require(state, std::abs(shields.GetSingleShieldPercentage(ShieldClass::REAR_SHIELDS) - 0.5f) <= 0.01f,
            "the facing was not sampled");
}
BENCHMARK(ChargeShields);

} // namespace
