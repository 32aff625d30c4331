/*
 * Checks how a ship picks its target among a group of candidates and how the choice is passed on
 * to the nodes below. The fixture puts four equipped ships in a set and defines Python helpers
 * that give the hunter a tree with chosen settings. The tests play the tree and read the hunter's
 * target, or compare traces in which a=Near means that leaf a was told of the target Near. One
 * test runs the node directly to control its deadline.
 */
#include "tests/ai/AIProgram.h"

#include "framework/EventTypes.h"
#include "ships/subsystems/ShieldClass.h"
#include "ships/weapons/WeaponHitEvent.h"
#include "tests/ships/TestShips.h"
#include "tests/ships/weapons/TestWeapons.h"
#include "world/sets/SetManager.h"

namespace {

// The hunter rests at the origin. "Near" and "Far" are its candidates, and "Wing" is a friend.
class SelectTarget : public AIProgram {
protected:
    void SetUp() override
    {
        AIProgram::SetUp();
        set = new SetClass;
        g_kSetManager.AddSet(set, "Lane");
        hunter = &TestShips::AddEquipped(*set, "Hunter", {});
        nearShip = &TestShips::AddEquipped(*set, "Near", {0, 60, 0});
        farShip = &TestShips::AddEquipped(*set, "Far", {0, 120, 0});
        wing = &TestShips::AddEquipped(*set, "Wing", {50, 0, 0});
        ASSERT_EQ(Run(R"(
hunter, group = App.ShipClass_GetObject(None, 'Hunter'), App.ObjectGroupWithInfo()
group.AddName('Near')
group.AddNameAndInfo('Far', {'Priority': 1})
class SelectTarget:
    def __init__(self, **settings):
        vars(self).update({'pTargetGroup': group, 'bSetShipTarget': 1, 'fDistanceFactor': 1.0, **settings})
def Hunt(child=None, **settings):
    node = App.PreprocessingAI_Create(hunter, 'select')
    node.SetPreprocessingMethod(SelectTarget(**settings), 'Update')
    node.SetContainedAI(child)
    hunter.SetAI(node, 0)
def Told(name):
    node = Leaf(name)
    node.RegisterExternalFunction('SetTarget', {'Name': 'Hear'})
    return node
)"),
                  "");
    }
    void TearDown() override
    {
        // Trees go first, as they use the ships and the group. The group is dropped while the
        // program can still run Python, so before the base class shuts down.
        RemoveTrees();
        Run("del group");
        g_kSetManager.DeleteAllSets();
        AIProgram::TearDown();
    }

    std::string Choose(const std::string& settings)
    {
        EXPECT_EQ(Run("Hunt(" + settings + ")"), "None");
        // A new tree does nothing in the first update, so the choice is made in the second.
        Play(2);
        return hunter->GetTarget() ? hunter->GetTarget()->GetName() : "";
    }

    SetClass* set = nullptr;
    ShipClass *hunter = nullptr, *nearShip = nullptr, *farShip = nullptr, *wing = nullptr;
};

// By distance alone Near scores 0.5 and Far 0.25.
TEST_F(SelectTarget, EachFactorCanOutweighTheDistance)
{
    // The wing's target makes Near the popular one. Half a hull and half a shield facing give Far
    // lower values, which negative factors turn into an advantage.
    wing->SetTargetObject(nearShip);
    farShip->GetHull()->SetConditionPercentage(0.5f);
    farShip->GetShields()->SetCurShields(0, farShip->GetShields()->GetMaxShields(0) / 2);
    TestWeapons::AddSystem(*farShip);
    // Far has to make up a gap of 0.25. Its priority of 1 does so with a factor of 0.3 but not
    // 0.2. For the hull the difference is 0.5, so -0.4 yields 0.2 and -0.6 yields 0.3. The third
    // case relies on the second having made Far the target, so the order of the cases matters.
    const std::pair<const char*, const char*> cases[] = {
        {"", "Near"},
        {"fPriorityFactor=0.3", "Far"},
        {"fIsTargetFactor=0.3", "Far"}, // it is the ship's target by now
        {"fPriorityFactor=0.2", "Near"},
        {"fPriorityFactor=9", "Near"}, // not a float
        {"fPopularityFactor=-0.3", "Far"},
        {"fHullFactor=-0.4", "Near"},
        {"fHullFactor=-0.6", "Far"},
        {"fShieldFactor=-0.4", "Near"},
        {"fShieldFactor=-0.6", "Far"},
        {"fWeaponsFactor=0.2", "Near"},
        {"fWeaponsFactor=0.3", "Far"},
        {"fDistanceFactor=0.0", "Near"}, // the first of equals
    };
    for (const auto& [settings, target] : cases)
        EXPECT_EQ(Choose(settings), target) << settings;
}

TEST_F(SelectTarget, HiddenAndDyingShipsAreNoCandidates)
{
    // This is out of sensor range, while Far stays in range but is about to die.
    nearShip->SetTranslate({0, 5000, 0});
    nearShip->UpdateNodeOnly();
    farShip->SetLifeTime(10);
    EXPECT_EQ(Choose(""), "");
    // Ignoring the sensors brings back the distant ship but not the dying one.
    EXPECT_EQ(Choose("bIgnoreSensors=1"), "Near");
}

TEST_F(SelectTarget, HitsAddUpUntilTheShipTurnsOnItsAttacker)
{
    EXPECT_EQ(Choose("fDamageFactor=1.0"), "Near");
    // Each hit takes 0.2 of the hull and adds to Far's 0.25. After the first it has 0.45 against
    // Near's 0.5, after the second 0.65, and the target changes.
    for (const ShipClass* target : {nearShip, farShip}) {
        auto* const hit = NewEvent<WeaponHitEvent>(ET_WEAPON_HIT, nullptr, hunter);
        hit->SetFiringObject(farShip);
        hit->SetDamage(0.2f * hunter->GetHull()->GetMaxCondition());
        g_kEventManager.AddEvent(hit);
        Play(6);
        EXPECT_EQ(hunter->GetTarget(), target);
    }
}

TEST_F(SelectTarget, ReplacementFunctionIsCalledInPlaceOfTheNodes)
{
    Run("def Hear(name): trace.append('function=' + name)\n"
        "Hunt(Told('a'), bCallSetTargetFunctions=1, sReplacementSetTargetModule='__main__', "
        "sReplacementSetTargetFunction='Hear')");
    // The leaf would have added a=Near if it had been told as well.
    EXPECT_EQ(Play(2), "|+a function=Near a");
}

TEST_F(SelectTarget, PastTheDeadlineTenNodesAreToldPerUpdate)
{
    Run("extra = Told('X'); ship.SetAI(extra)\n"
        "Hunt(Sequence(*map(Told, 'abcdefghij')), bCallSetTargetFunctions=1, lAdditionalSetTargetAITrees=[extra.GetID()])");
    ArtificialIntelligence& node = *hunter->GetAI();
    const AICallScope call;
    // The sequence counts as a node but leaves no trace, so the first ten are the sequence and a
    // to i. The rest and the additional tree follow in the second update, and the child runs only
    // when all have been told.
    for (const char* trace :
         {"a=Near b=Near c=Near d=Near e=Near f=Near g=Near h=Near i=Near", "j=Near X=Near", "+a a"}) {
        // The deadline of -1 has already passed, yet each call must make progress and stay active.
        EXPECT_EQ(node.Run(-1), ArtificialIntelligence::US_ACTIVE);
        EXPECT_EQ(Run("TakeTrace()"), trace);
    }
}

} // namespace
