/*
 * Checks the fuzzy logic through Python, by comparing printed results, and the recognition of
 * incoming torpedoes directly in C++, with a table of cases.
 */
#include "tests/ai/AIProgram.h"

#include "ai/AIScriptAssist.h"
#include "world/objects/PhysicsObjectClass.h"

namespace {

using AIAssist = AIProgram;

TEST_F(AIAssist, FuzzyRulesCombineMemberships)
{
    Run(R"(
import pickle, struct
logic = App.FuzzyLogic()
logic.SetMaxRules(3)
def Rule(logic, index):
    output, confidence = bytearray(4), bytearray(4)
    return logic.GetRule(None, output, confidence, index) and struct.unpack('if', output + confidence)
)");
    EXPECT_EQ(Run("logic.AddRule(0, 9), logic.AddRule(1, 3), logic.AddRule(2, 3, 0.5), logic.AddRule(3, 3)"),
              "(0, 1, 2, -1)");
    EXPECT_EQ(Run("[logic.SetPercentageInSet(*each) for each in ((1, 0.25), (2, 0.5), (7, 1))]"), "[1, 1, 0]");
    // The last rule fills the gap: rule 2 with its confidence of 0.5 is now rule 0, and index 2 is
    // empty.
    EXPECT_EQ(Run("logic.RemoveRule(0), logic.RemoveRule(2), Rule(logic, 0), Rule(logic, 2)"), "(1, 0, (3, 0.5), 0)");
    // Both remaining rules lead to set 3 and add up: 0.5 * 0.5 + 0.25 * 1 = 0.5. With room for one
    // rule, only the first product of 0.25 is left.
    EXPECT_EQ(Run("copy = pickle.loads(pickle.dumps(logic, 1)); copy.GetResultBySet(3), copy.GetMaxRules()"),
              "(0.5, 3)");
    EXPECT_EQ(Run("logic.SetMaxRules(1); logic.GetResultBySet(3)"), "0.25");
    EXPECT_EQ(Run("App.delete_FuzzyLogic(copy); copy.GetMaxRules()"), "Type error. Expected _p_FuzzyLogic");

    // The expected share of the upper set is the value divided by the upper limit: 5 / 10 = 0.5
    // and 15 / 20 = 0.75. Beyond the limits the outermost set gets everything.
    EXPECT_EQ(Run("[App.FuzzyLogic_BreakIntoSets(x, [0, 10, 20]) for x in (-1, 5, 15, 25)]"),
              "[(1.0, 0.0, 0.0), (0.5, 0.5, 0.0), (0.0, 0.25, 0.75), (0.0, 0.0, 1.0)]");
    EXPECT_EQ(Run("App.BreakIntoSets(None, (1, (0, 0, 4))), App.FuzzyLogic_BreakIntoSets(1, ())"),
              "((0.0, 0.75, 0.25), ())");
}

TEST_F(AIAssist, TorpedoIsIncomingWhileItClosesInTime)
{
    struct Projectile : PhysicsObjectClass {
        std::int32_t GetParentID() const override { return 77; }
        std::int32_t GetTargetID() const override { return target; }
        std::int32_t target = 0;
    };
    // At 100 units and a speed of 50 the torpedo needs 2 seconds, which a horizon of 3 covers and
    // one of exactly 2 does not. The last two cases differ from the first only in the launcher, 78
    // instead of 77, and in the missing target.
    const struct {
        NiPoint3 velocity;
        float horizon;
        std::int32_t launcher;
        bool isAimed, isIncoming;
    } cases[] = {
        {{0, -50, 0}, 3, 77, true, true},   {{0, -50, 0}, 2, 77, true, false}, {{50, 0, 0}, 3, 77, true, true},
        {{0, 50, 0}, 3, 77, true, false},   {{0, 0, 0}, 3, 77, true, false},   {{0, -50, 0}, 3, 78, true, false},
        {{0, -50, 0}, 3, 77, false, false},
    };
    PhysicsObjectClass object;
    Projectile torpedo;
    torpedo.SetTranslate({0, 100, 0});
    torpedo.UpdateNodeOnly();
    for (const auto& c : cases) {
        torpedo.SetVelocity(c.velocity);
        torpedo.target = c.isAimed ? object.GetObjID() : 0;
        // The pointer difference prints the index of the case that failed.
        EXPECT_EQ(AIScriptAssist::TorpIsIncoming(object, torpedo, c.horizon, c.launcher, true), c.isIncoming)
            << &c - cases;
    }
}

} // namespace
