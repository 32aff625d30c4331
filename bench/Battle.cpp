/*
 * Times combat at several scales: one arc test, one beam against a hundred ships, the guidance of
 * one torpedo, and a whole frame of beams and bolts. Skirmish sets up the shared scene, a set with
 * an active proximity manager and ships in facing pairs, and clears the global managers again when
 * it ends. The benchmarks pick ships by index, where an even index is the rear ship of a pair and
 * the next one its partner.
 */
#include "bench/Interpreter.h"
#include "bench/Require.h"
#include "bench/RunningEvents.h"
#include "tests/ships/weapons/ArmedShips.h"
#include "tests/world/RoundHullModel.h"
#include "world/sets/SetManager.h"

namespace {

// Armed ships in pairs along the x axis, the second of each 60 units ahead of the first.
struct Skirmish : RunningEvents {
    explicit Skirmish(int count)
    {
        StartInterpreter();
        AddRoundHullFile("Skirmisher", 84, 84);
        DefineHullModel("Skirmisher");
        g_kSetManager.AddSet(&set, "Range");
        set.SetProximityManagerActive(true);
        for (int i = 0; i < count; ++i) {
            // Ship 3, for example, stands at x = 3 / 2 * 100 = 100 and y = 3 % 2 * 60 = 60, as the
            // division is one of integers.
            const NiPoint3 position(static_cast<float>(i / 2 * 100), static_cast<float>(i % 2 * 60), 0);
            ships.push_back(&TestShips::AddArmed(set, position, nullptr, "Skirmisher"));
        }
    }
    ~Skirmish()
    {
        // The ships go first, along with the set. Events that are still queued are then processed
        // before the models are dropped.
        g_kSetManager.DeleteAllSets();
        g_kEventManager.ProcessEvents();
        g_kLODModelManager.ForgetAll();
        g_kModelManager.FreeAllModels();
    }

    // Adds a torpedo that stays in flight for the whole benchmark: its lifetimes are huge, and at
    // 0.01 units per second it hardly leaves its place. Callers may therefore keep the returned
    // reference while the skirmish lasts.
    Torpedo& AddBolt(const NiPoint3& position, const ShipClass& target)
    {
        Torpedo& bolt = *Torpedo::Create(nullptr, position);
        bolt.SetVelocity({0, 0.01f, 0});
        bolt.SetTarget(target.GetObjID());
        bolt.SetLifetime(1e9f);
        bolt.SetGuidanceLifetime(1e9f);
        bolt.UpdateNodeOnly();
        set.AddObjectToSet(&bolt, nullptr);
        return bolt;
    }

    // Handed to g_kSetManager in the constructor and ended by DeleteAllSets, so it must not be
    // deleted here.
    SetClass& set = *new SetClass;
    std::vector<ShipClass*> ships;
};

void BattleArcOfOneBank(benchmark::State& state)
{
    const Skirmish fight(1);
    const PhaserBank& bank = TestShips::FirstWeaponOf<PhaserBank>(fight.ships[0]->GetPhaserSystem());
    bool canHit = true;
    for (auto _ : state)
        canHit &= bank.CanHitLocal({20, 50, 10}).has_value();
    Require(state, canHit, "the point is out of arc");
}
BENCHMARK(BattleArcOfOneBank);

// With one ray at a hull.
void BattleBeamAmongAHundredShips(benchmark::State& state)
{
    const Skirmish fight(100);
    ShipClass& victim = *fight.ships[1];
    // Shields would stop the beam before the hull. The check below wants a negative shield facing,
    // which shows that none was hit.
    victim.GetShields()->TurnOff();
    victim.GetShields()->Update(1);
    BeamContact::Hit hit;
    // The ray runs along y from ship 0, whose partner stands at y = 60. The other pairs start at x
    // = 100, to the side of it.
    for (auto _ : state)
        hit = BeamContact::FindNearest(*fight.ships[0], {0.01f, 0, 0.01f}, {0.01f, 700, 0.01f});
    Require(state, hit.object == &victim && victim.GetLastShieldFacingHit() < 0, "the beam missed the hull");
}
BENCHMARK(BattleBeamAmongAHundredShips);

void BattleGuidanceOfOneTorpedo(benchmark::State& state)
{
    Skirmish fight(1);
    Torpedo& torpedo = fight.AddBolt({50, 0, 0}, *fight.ships[0]);
    for (auto _ : state) {
        // The course is reset so that each call has the same turn to make. The target lies at the
        // origin and the torpedo at x = 50, so a turn towards it shows as a negative x.
        torpedo.SetVelocity({0, 20, 0});
        torpedo.Guide(0.016f);
    }
    Require(state, torpedo.GetVelocity().x < 0, "the torpedo did not turn");
}
BENCHMARK(BattleGuidanceOfOneTorpedo);

// 50 ships, 16 beams and 200 bolts.
void BattleWeaponsOfOneFrame(benchmark::State& state)
{
    // A power of two is exact in a float, so adding it up brings no rounding error.
    constexpr float dt = 1.0f / 64;

    Skirmish fight(50);
    std::vector<PhaserBank*> banks;
    // Even indices from 0 to 30 give 16 shooters, each firing at the ship after it.
    for (std::size_t i = 0; i < 32; i += 2) {
        banks.push_back(&TestShips::FirstWeaponOf<PhaserBank>(fight.ships[i]->GetPhaserSystem()));
        banks.back()->GetProperty()->maxDamage = 1e-4f; // So that shields and charge last.
        banks.back()->SetChargeLevel(1e9f);
        banks.back()->GetProperty()->maxCharge = 1e9f;
        fight.ships[i]->GetPhaserSystem()->StartFiring(fight.ships[i + 1]);
    }
    std::vector<Torpedo*> bolts;
    // The bolts lie 12 units apart in a row away from the ships, and i % 50 gives each ship four
    // of them.
    for (std::size_t i = 0; i < 200; ++i)
        bolts.push_back(&fight.AddBolt({static_cast<float>(i) * 12, 500, 50}, *fight.ships[i % 50]));

    const auto frame = [&] {
        gameClock.gameTime += dt;
        for (Torpedo* const bolt : bolts)
            bolt->Update(gameClock.gameTime);
        for (ShipClass* const ship : fight.ships)
            ship->UpdateBeams(dt);
        g_kEventManager.ProcessEvents();
    };
    // Up to one second of game time, at most 64 frames from zero, passes untimed, so that the loop
    // measures beams that are already burning.
    while (gameClock.gameTime < 1)
        frame();
    for (auto _ : state)
        frame();
    Require(state, std::ranges::all_of(banks, &PhaserBank::IsFiring), "a beam went out");
}
BENCHMARK(BattleWeaponsOfOneFrame)->Unit(benchmark::kMicrosecond);

} // namespace
