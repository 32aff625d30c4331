/*
 * Steps a ship's fire script by hand against a victim and checks which subsystem it aims at, which
 * torpedo type it loads and which weapons it fires. Python helpers from the fixture build the
 * tree, damage the victim and make up torpedo types; a test then moves the victim, advances the
 * clock and reads the weapon systems in C++. Ships, torpedo types and Python globals last for a
 * whole test, so where a test has several expectations, the later ones build on the state that the
 * earlier ones left.
 */
#include "tests/ships/weapons/BattleProgram.h"

#include "ai/AIScheduler.h"
#include "ai/preprocessors/OptimizedFireScript.h"
#include "framework/streams/RKBufferStream.h"
#include "tests/engine/Allocations.h"

namespace {

// `Attack(settings)` gives the shooter a fire script with all its weapons, which the tests step by hand.
class FireScript : public BattleProgram {
protected:
    void SetUp() override
    {
        shooter->SetName("Shooter");
        victim->SetName("Victim");
        // Attack makes the script the root of the shooter's tree and keeps its preprocessing
        // instance in the global fire. Settings become attributes of a new class, and they
        // override the usual ones because they are unpacked last. Subsystems with children are
        // made untargetable, so the script has to choose among the parts below them. In Ammo, the
        // default argument value=value ties each getter to its own rating; a plain closure would
        // make them return the last value of the loop.
        ASSERT_EQ(Run(R"(
import sys, types
shooter, victim = (App.ShipClass_GetObject(None, name) for name in ('Shooter', 'Victim'))
beams, bolts, torpedoes, tractors = (shooter.GetPhaserSystem(), shooter.GetPulseWeaponSystem(),
                                     shooter.GetTorpedoSystem(), shooter.GetTractorBeamSystem())
parts = {part.GetName(): part for top in victim.GetSubsystems() for part in (top, *top.GetChildSubsystems())}
for part in parts.values():
    part.GetProperty().SetTargetable(not part.GetChildSubsystems())
def Hurt(name, share): parts[name].SetConditionPercentage(share)

def Wrap(className, contained=None, **settings):
    node = App.PreprocessingAI_Create(shooter, className)
    node.SetPreprocessingMethod(type(className, (), settings)(), 'Update')
    node.SetContainedAI(contained)
    return node
def Fire(contained=None, **settings):
    usual = dict(sTarget='Victim', fMaxFiringRange=1000.0, bEnabled=1, bAttackIfNoSubsystemsLeft=1,
                 lWeapons=[beams, bolts, torpedoes, tractors])
    return Wrap('FireScript', contained, **{**usual, **settings})
def Attack(contained=None, **settings):
    global fire
    shooter.SetAI(Fire(contained, **settings), 0)
    fire = shooter.GetAI().GetPreprocessingInstance()

def Ammo(number, speed=20.0, **ratings):
    module = sys.modules['Ammo%d' % number] = types.ModuleType('Ammo%d' % number)
    module.Create, module.GetLaunchSpeed = lambda shot: 0, lambda: speed
    for name, value in ratings.items():
        setattr(module, 'Get' + name, value if callable(value) else lambda value=value: value)
    torpedoes.GetProperty().SetTorpedoScript(number, module.__name__)
    torpedoes.FillAmmoType(number)
)"),
                  "");
    }
    // The scheduler is shared by the whole program, so what is left in it would reach the next
    // test.
    void TearDown() override { AIScheduler::Get().Clear(); }

    // The cast is unchecked and holds only while the root of the shooter's tree is a node made for
    // the fire script, as Attack makes it.
    OptimizedFireScript& Node() { return *static_cast<OptimizedFireScript*>(shooter->GetAI()); }

    // The script does part of its work in every other step, so the default of two covers both
    // kinds. The result is the status of the last step, or US_INVALID for a count of zero.
    ArtificialIntelligence::UpdateStatus Step(int count = 2)
    {
        const AICallScope call;
        auto status = ArtificialIntelligence::US_INVALID;
        for (int i = 0; i < count; ++i) {
            gameClock.gameTime += 0.125f;
            status = Node().Run(0);
        }
        return status;
    }

    // The added None is the value of a program that worked, while one that raises gives its error
    // text instead. A failed assertion leaves this function but not the test that called it.
    void Do(const std::string& code) { ASSERT_EQ(Run(code + "\nNone"), "None") << code; }

    void MoveVictim(const NiPoint3& position)
    {
        victim->SetTranslate(position);
        // The move becomes part of the world position with this update, so it must follow each
        // change.
        victim->UpdateNodeOnly();
    }
};

TEST_F(FireScript, ChoiceOfTheSubsystem)
{
    const std::string list = "lTargetSubsystems=[(App.CT_SHIELD_SUBSYSTEM, 10), 'x', (App.CT_WEAPON_SYSTEM, 5.0)]";
    const std::string killing = ", bAttackDisabledSubsystems=1";
    const std::string engine = "Hurt('Port Engine', 0.1); shooter.SetTargetSubsystem(parts['Port Engine'])";
    // Condition 0.1 counts as disabled and 0 as destroyed. The shields' weight of 10 beats the
    // weapons' 5.0, and the stray 'x' in the list is passed over. A disabled part is skipped
    // unless bAttackDisabledSubsystems is set, a destroyed one even then. bDisableFirst prefers
    // parts that still work: with Shields and Bank at 0.1 it takes Gun, but it returns to the
    // shields if nothing else is listed. When the selected Port Engine is disabled, its twin is
    // taken, and with both disabled there is no choice.
    const struct {
        std::string before, settings;
        const char* chosen;
    } cases[] = {
        {"", list, "Shields"},
        {"Hurt('Shields', 0.1)", list, "Bank"},
        {"Hurt('Shields', 0.1)", list + killing, "Shields"},
        {"Hurt('Shields', 0)", list + killing, "Bank"},
        {"Hurt('Shields', 0); Hurt('Bank', 0)", list + killing, "Gun"},
        {"Hurt('Shields', 0.1); Hurt('Bank', 0.1)", list + killing + ", bDisableFirst=1", "Gun"},
        {"Hurt('Shields', 0.1)", "lTargetSubsystems=[(App.CT_SHIELD_SUBSYSTEM, 1)], bDisableFirst=1" + killing,
         "Shields"},
        {"", "lTargetSubsystems=[(App.CT_CLOAKING_SUBSYSTEM, 1)]", "none"},

        {"Hurt('Gun', 0.6); Hurt('Sensors', 0.55)", "bChooseSubsystemTargets=1", "Gun"},
        {"Hurt('Gun', 0.1); Hurt('Bank', 0.6)", "bChooseSubsystemTargets=1", "Bank"},
        {"Hurt('Gun', 0.1); Hurt('Bank', 0.6)", "bChooseSubsystemTargets=1" + killing, "Gun"},
        {"Hurt('Gun', 0.1); Hurt('Bank', 0.6)", "bChooseSubsystemTargets=1, bDisableFirst=1" + killing, "Bank"},

        {"", "", "Main Hull"}, // what the ship itself has selected
        {"Hurt('Gun', 0.6)", "bHullSelectedChooseAlternate=1", "Gun"},
        {engine, "", "Starboard Engine"},
        {engine, "bHullSelectedChooseAlternate=1" + killing, "Port Engine"},
        {engine + "; Hurt('Starboard Engine', 0.1)", "", "none"},

        {"parts['Power Plant'].GetProperty().SetCritical(1)", "bChooseSubsystemTargets=1", "Power Plant"},
    };
    for (const auto& c : cases) {
        shooter->SetTargetObject(victim);
        // Whole subsystems are restored for each case, but the critical flag set by the last one
        // is not, so a case added behind it would inherit the flag.
        Do("for name in parts: Hurt(name, 1)\n" + c.before + "\nAttack(" + c.settings + ")");
        Step(16); // two candidates are scored in every other step
        const ShipSubsystem* const chosen = Node().GetTargetSubsystem();
        EXPECT_STREQ(chosen ? chosen->GetName() : "none", c.chosen) << c.before << ": " << c.settings;
    }
}

// The victim is 60 away and can fly at 8. Type 0 is good for both, and scores 125.
TEST_F(FireScript, ChoiceOfTheTorpedoType)
{
    // The heavy type flies at 6 for 5 seconds and so reaches 30, which is enough at a distance of
    // 20 but not at 60. Type 0 reaches 20 * 10 = 200. When kills is false, the weaker type is
    // preferred, so 99 beats 100, and a tie stays with type 0.
    const struct {
        const char* change;
        float distance;
        bool kills;
        std::int32_t type;
    } cases[] = {
        {"", 60, true, 0},                                // too slow and too short: 71
        {"", 20, true, 1},                                // 146
        {"heavy['MaxAngularAccel'] = 1", 60, true, 1},    // 300
        {"heavy['PowerCost'] = 50", 20, true, 0},         // 122
        {"del light['Damage']", 60, true, 1},             // counts as 0
        {"light['Damage'] = lambda: 1 / 0", 60, true, 1}, // the same
        {"heavy['Damage'] = 99", 60, false, 1},           // the weakest
        {"heavy['Damage'] = 100", 60, false, 0},          // the first of equals
    };
    for (const auto& c : cases) {
        MoveVictim({0, c.distance, 0});
        // Both dictionaries are made anew, so the change of one case does not carry over to the
        // next.
        Do(std::string("light = dict(Damage=100, GuidanceLifetime=10)\n"
                       "heavy = dict(Damage=300, speed=6.0, GuidanceLifetime=5, MaxAngularAccel=0.25)\n") +
           c.change + "\nAmmo(0, **light); Ammo(1, **heavy)\nAttack(bChooseTorpsWisely=1, bAttackDisabledSubsystems=" +
           (c.kills ? "1)" : "0)"));
        Step();
        EXPECT_EQ(shooter->GetTorpedoSystem()->GetCurrentAmmoTypeNumber(), c.type) << c.change << " at " << c.distance;
    }
    // The last case settled on type 0, so removing it forces a switch to the type that remains.
    shooter->GetTorpedoSystem()->RemoveAmmoType(0);
    Step();
    EXPECT_EQ(shooter->GetTorpedoSystem()->GetCurrentAmmoTypeNumber(), 1) << "the last type in stock";
}

// A volley is four torpedoes. The shields have 200 points, the critical hull 1,000.
TEST_F(FireScript, TorpedoesAreHeldWhenAVolleyWouldDestroy)
{
    // Assigning to heard[:] replaces the contents of the list, so it shows the latest call and not
    // all calls so far.
    Do(R"(
class Listener:
    def Update(self): return 0
    def GetNextUpdateTime(self): return 1.0
    def Hear(self, systems): heard[:] = [system.GetName() for system in systems]
heard, leaf = [], App.PlainAI_Create(shooter, 'leaf')
leaf.SetScriptInstance(Listener())
leaf.RegisterExternalFunction('UsingWeaponType', {'Name': 'Hear'})
Attack(leaf, lWeapons=[bolts, torpedoes], lTargetSubsystems=[(App.CT_SHIELD_SUBSYSTEM, 1)]))");
    // Holds the torpedo system against what the contained leaf was told, so both must agree about
    // the weapons in use.
    const auto isHeld = [&](const char* change) {
        Do(change);
        Step(4);
        const bool held = !shooter->GetTorpedoSystem()->IsTryingToFire();
        EXPECT_EQ(Run("heard"), held ? "['Bolts']" : "['Bolts', 'Torpedoes']") << change;
        return held;
    };
    // A volley of 4 * 50 = 200 uses up the shields exactly, and that already counts as destroying
    // them. With 4 * 49 = 196 the torpedoes may go.
    EXPECT_TRUE(isHeld("Ammo(0, Damage=50)"));
    EXPECT_FALSE(isHeld("Ammo(0, Damage=49)"));
    Torpedo& underWay = *Torpedo::Create(nullptr, {0, 30, 0});
    underWay.SetTarget(victim->GetObjID());
    set.AddObjectToSet(&underWay, nullptr);
    // Only the torpedo under way is new here, and it is enough to hold back the volley of 196 that
    // was allowed before.
    EXPECT_TRUE(isHeld(""));
    // Without the subsystem list the hull sets the limit: 4 * 249 = 996 stays below its 1,000
    // points, and 4 * 250 reaches them.
    EXPECT_FALSE(isHeld("fire.IgnoreSubsystemTargets(); Ammo(0, Damage=249)"));
    EXPECT_TRUE(isHeld("Ammo(0, Damage=250)"));
}

// The bank deals its full damage up to 100.
TEST_F(FireScript, SmartPhasersSaveTheirChargeAtLongRange)
{
    // The script becomes more eager while it steps and keeps this between the calls, so the
    // expectations below depend on their order.
    const auto firesAt = [&](float distance, int steps = 2) {
        MoveVictim({0, distance, 0});
        Step(steps);
        return shooter->GetPhaserSystem()->IsTryingToFire();
    };
    Do("Attack(bSmartPhasers=1, bChangePowerSetting=1, bHighPower=1)");
    // The first limit lies between 290 and 310, about three times the range of full damage.
    EXPECT_FALSE(firesAt(310));
    // The power setting is applied although the phasers are holding their fire.
    EXPECT_EQ(shooter->GetPhaserSystem()->GetPowerLevel(), PhaserSystem::PP_HIGH);
    EXPECT_TRUE(firesAt(290, 16));
    EXPECT_TRUE(firesAt(310)) << "they have become eager";
    victim->GetShields()->SetCurShields(ShieldClass::FRONT_SHIELDS, 0);
    EXPECT_FALSE(firesAt(290)) << "the rear facing is stronger than the others";
    // These 200 steps are 25 seconds of game time, long enough for the script to settle for a
    // stronger facing at 199. The next check shows that waiting does not extend the range to 601.
    EXPECT_TRUE(firesAt(199, 200));
    EXPECT_FALSE(firesAt(601));
}

TEST_F(FireScript, AimedWeaponsWaitUntilTheBowLeadsTheTarget)
{
    const WeaponSystem& bolts = *shooter->GetPulseWeaponSystem();
    Do("bolts.GetProperty().SetAimedWeapon(1); Attack(fFireDotThreshold=0.95)");
    // In three seconds the victim moves 30 sideways, so the aim point is (30, 60) and the bow's
    // dot product with it is 60 / 67.1 = 0.89, below the threshold of 0.95.
    victim->SetVelocity({10, 0, 0}); // the bolt takes three seconds
    Step();
    EXPECT_FALSE(bolts.IsTryingToFire());
    // From here the flight takes about 3.35 seconds and the victim ends up near x = 3.5, almost
    // straight ahead, although it is not there yet.
    MoveVictim({-30, 60, 0});
    Step();
    EXPECT_TRUE(bolts.IsTryingToFire());
}

TEST_F(FireScript, DumbFireAndTractorMode)
{
    Do("Attack(bDumbFireTorps=1, eTractorBeamMode=tractors.TBS_PUSH, lWeapons=[torpedoes, tractors])");
    const TorpedoSystem& torpedoes = *shooter->GetTorpedoSystem();
    MoveVictim({0, -60, 0});
    Step();
    // With the victim astern the four loaded torpedoes stay in their tubes.
    EXPECT_EQ(torpedoes.GetNumReady(), 4);
    // The victim is now barely ahead of the beam, with a dot product of about 1 / 60, and that is
    // enough for an unguided launch.
    MoveVictim({60, 1, 0});
    Step();
    EXPECT_LT(torpedoes.GetNumReady(), 4);
    // The launch does not go through the system's own firing state, so the number of ready
    // torpedoes is the evidence.
    EXPECT_FALSE(torpedoes.IsTryingToFire());
    EXPECT_EQ(shooter->GetTractorBeamSystem()->GetMode(), TractorBeamSystem::TBS_PUSH);
}

TEST_F(FireScript, EachOfTheseEndsTheFiring)
{
    const WeaponSystem& bolts = *shooter->GetPulseWeaponSystem();
    // Attack builds a new tree for each order because an order may have removed the old one. The
    // order that clears the target has to stay last: the step after the loop needs a root node,
    // which would be gone after ClearAI.
    for (const char* order : {"fire.SetEnabled(0)", "fire.RemoveAllWeaponSystems()", "shooter.ClearAI()",
                              "fire.CallExternalFunction('SetTarget', None)"}) {
        Do("Attack()");
        Step();
        ASSERT_TRUE(bolts.IsTryingToFire());
        Do(order);
        EXPECT_FALSE(bolts.IsTryingToFire()) << order;
    }
    EXPECT_EQ(Step(1), ArtificialIntelligence::US_DONE);

    // The weapon systems notice only the departure of ships.
    set.AddObjectToSet(new DamageableObject, "Crate");
    Do("Attack(sTarget='Crate')");
    Step();
    ASSERT_TRUE(bolts.IsTryingToFire());
    set.DeleteObjectFromSet("Crate");
    g_kEventManager.ProcessEvents();
    // The script must tell the weapons to stop even though the object they were firing at no
    // longer exists.
    Do("shooter.ClearAI()");
    EXPECT_FALSE(bolts.IsTryingToFire());
}

TEST_F(FireScript, NewTargetIsCheckedBeforeItIsFiredAt)
{
    // Twice the firing range of 1,000, so a check of the distance must reject this ship.
    AddShip({0, 2000, 0}).SetName("Distant");
    Do("Attack()");
    Step(1);
    Do("fire.SetTarget('Distant')");
    // One step looks at the moment right after the change; the usual two would give the check time
    // to catch up and hide an early shot.
    Step(1);
    EXPECT_FALSE(shooter->GetPulseWeaponSystem()->IsTryingToFire());
}

TEST_F(FireScript, StepsAllocateNothingOnceWarm)
{
    Do("Ammo(0, Damage=1); Ammo(1, Damage=2); Attack(bChooseTorpsWisely=1, bSmartPhasers=1, bChangePowerSetting=1, "
       "lTargetSubsystems=[(App.CT_WEAPON_SYSTEM, 1)])");
    // Buffers and caches may still grow in these steps, so counting starts after them.
    Step(4);
    const Allocations allocations;
    Step(20);
    EXPECT_EQ(allocations.Count(), 0u);
}

TEST_F(FireScript, SavedTreeComesBackAndNoCutOfItLoads)
{
    AIScheduler& scheduler = AIScheduler::Get();
    const auto save = [&] {
        std::string bytes(4096, '\0');
        RKBufferStream stream;
        stream.SetBuffer(bytes.data(), static_cast<std::int32_t>(bytes.size()));
        EXPECT_TRUE(scheduler.Save(stream));
        // The stream position is the number of bytes written, and the unused rest of the buffer is
        // cut off.
        return bytes.substr(0, static_cast<std::size_t>(stream.GetPos()));
    };
    // The bytes are passed by value because the stream needs a buffer it can write to. References
    // are resolved only after a complete load, and completion follows only if that worked too; the
    // comma turns its call into a true result.
    const auto load = [&](std::string bytes) {
        scheduler.Clear();
        RKBufferStream stream;
        stream.SetBuffer(bytes.data(), static_cast<std::int32_t>(bytes.size()));
        return scheduler.Load(stream) && scheduler.FixupReferences() && (scheduler.FixupComplete(), true);
    };
    MoveVictim({0, 0.1f, 0}); // so that there is an obstacle to remember
    // The nested calls put four preprocessing nodes into one tree. The spare weapon system is
    // deleted while the script still lists it, so saving has to cope with a reference to something
    // that is gone.
    Do("spare = App.PhaserSystem()\n"
       "Attack(Wrap('SelectTarget', Wrap('ManagePower', Wrap('AvoidObstacles'))), bChooseSubsystemTargets=1)\n"
       "fire.AddWeaponSystem(spare); App.delete_PhaserSystem(spare)");
    Step(7);
    const std::string bytes = save();
    // Each shorter length must make the load fail, wherever the cut falls. As load clears the
    // scheduler first, a failed attempt leaves nothing for the next one.
    for (std::size_t length = 0; length < bytes.size(); ++length)
        ASSERT_FALSE(load(bytes.substr(0, length))) << length;
    ASSERT_TRUE(load(bytes));
    // Saving the restored tree must give the same bytes, which compares the whole saved state at
    // once.
    EXPECT_EQ(save(), bytes);
    // Five systems were listed before the save, and the deleted one does not come back.
    EXPECT_EQ(Node().GetWeapons().size(), 4u);
}

} // namespace
