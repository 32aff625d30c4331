/*
 * Sets up and takes down the small world in which the weapon and damage tests run. Scripts are
 * written once for the suite, while models, set and ships are made anew for each test. Play moves
 * this world forward, hits call the script functions, and these add to a list that tests read
 * through Run. Event manager, model managers, clock and machine flags are global, so the
 * destructor has to reset them for the next test.
 */
#pragma once

#include "framework/EventTypes.h"
#include "framework/LocalMachine.h"
#include "framework/events/EventModule.h"
#include "framework/events/RKEventManager.h"
#include "tests/script/ScriptProgram.h"
#include "tests/ships/weapons/ArmedShips.h"
#include "tests/world/RoundHullModel.h"
#include "world/sets/SetManager.h"

// Two armed ships with round hulls, the victim 60 units ahead of the shooter, and the scripts that a fight calls.
// `Effects.calls` lists the effects that have run.
class BattleProgram : public ScriptProgram {
protected:
    // A power of two is exact as a float, so the times add up without rounding and Play(1) takes
    // exactly 32 steps.
    static constexpr float TICK = 1.0f / 32;

    static void SetUpTestSuite()
    {
        ScriptProgram::SetUpTestSuite();
        ASSERT_TRUE(ReplaceFile("Scripts/Shot.py", "def Create(shot): pass\ndef GetLaunchSpeed(): return 20.0\n"));
        // The call is noted before the error is raised, so failed launches can be counted.
        ASSERT_TRUE(ReplaceFile("Scripts/Dud.py", "tries = []\ndef Create(shot): tries.append(1); raise ValueError\n"));
        // The exploding script destroys the hull itself. Its long life time keeps the dying ship
        // in the set for the checks that follow.
        ASSERT_TRUE(ReplaceFile("Scripts/Effects.py", R"(
calls = []
def PhaserHullHit(ship, event): calls.append('beam')
def TorpedoHullHit(ship, event): calls.append('hull')
def TorpedoShieldHit(ship, event): calls.append('shield')
def CollisionEffect(ship, event): ship.CallNextHandler(event)
def ObjectExploding(ship):
    calls.append('death')
    ship.DestroySystem(ship.GetHull())
    ship.SetLifeTime(100)
)"));
    }

    BattleProgram()
    {
        EventModule::Get().Initialize();
        EventModule::Get().PostInitialize();
        gameClock = {};
        // A module that is already imported keeps its list, so the entries of an earlier test have
        // to go.
        Run("import Effects\nEffects.calls.clear()");
        // The model must be defined before AddShip builds ships with it.
        AddRoundHullFile("Hull", 12, 12);
        DefineHullModel("Hull");
        g_kSetManager.AddSet(&set, "Range");
        set.SetProximityManagerActive(true);
        shooter = &AddShip({});
        victim = &AddShip({0, 60, 0});
    }
    ~BattleProgram() override
    {
        // The sets go first, while the models and the event manager that their ships use still
        // exist. What is still queued is delivered before the event module ends.
        g_kSetManager.DeleteAllSets();
        g_kEventManager.ProcessEvents();
        localMachine.SetMultiplayer(false);
        localMachine.SetIsHost(true);
        EventModule::Get().Terminate();
        g_kLODModelManager.ForgetAll();
        g_kModelManager.FreeAllModels();
        gameClock = {};
    }

    ShipClass& AddShip(const NiPoint3& position, const char* module = "Shot")
    {
        return TestShips::AddArmed(set, position, module, "Hull");
    }

    void Play(float seconds)
    {
        // Runs whole ticks until the time is reached, so 1.3 seconds become 42 ticks. Events
        // queued by an update are delivered in the next tick, and those of the last tick stay
        // queued.
        for (const float end = gameClock.gameTime + seconds; gameClock.gameTime < end;) {
            gameClock.gameStep = TICK;
            gameClock.gameTime += TICK;
            g_kEventManager.ProcessEvents();
            set.Update(gameClock.gameTime);
        }
    }

    // The facings keep that many points, and their samples are up to date.
    void HoldShieldsAt(ShipClass& ship, float points)
    {
        for (std::int32_t facing = 0; facing < ShieldClass::NUM_SHIELDS; ++facing) {
            // With any charge rate the facings would refill during the second that is played
            // below.
            ship.GetShields()->GetProperty()->SetShieldChargePerSecond(facing, 0);
            ship.GetShields()->SetCurShields(facing, points);
        }
        Play(1);
    }

    // Scenery that stands in for a planet or a nebula.
    struct Planet : ObjectClass {
        RK_CLASS(Planet, ObjectClass, CT_PLANET, SeenAs{"ObjectClass"}, ClassFlags{KEPT_IN_CLASS_LISTS})
        NiBound GetWorldBound() const override { return {GetWorldLocation(), 5}; }
    };
    struct Nebula : ObjectClass {
        EnvironmentDamage GetEnvironmentDamage(const ObjectClass&) const override { return {2, 2, 0, {}}; }
    };

    // Handed to the set manager, which deletes it in DeleteAllSets.
    SetClass& set = *new SetClass;
    ShipClass *shooter, *victim;
};
