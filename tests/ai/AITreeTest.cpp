/*
 * Checks how behaviour trees run by building them from Python expressions and comparing printed
 * traces. Most tests hand pairs of a tree and a trace to one helper, which starts the tree, plays
 * it, compares the trace and requires that no node is left over. In a trace, +X means that X is
 * activated, X that it is updated and -X that it is deactivated; a bar separates two updates, and
 * a closing word such as done is the status of the root. The later tests call the nodes from
 * scripts and look at the answers, the error output or a log.
 */
#include "tests/ai/AIProgram.h"

#include "platform/Random.h"

#include <algorithm>

namespace {

class AITree : public AIProgram {
protected:
    // The letters given to a leaf are the statuses of its successive updates: a for active, d for
    // done, z for dormant. The last letter repeats, so a leaf with 'ad' that a loop activates
    // again is done at its next update.
    struct Case {
        const char* tree;
        std::string trace;
    };
    // The expected trace also sets the number of updates: '+A A|A -A' has one bar, so the tree is
    // played twice. A trace that ends in a bar therefore checks that the last update does nothing.
    static void ExpectTraces(std::initializer_list<Case> cases)
    {
        for (const Case& c : cases) {
            SCOPED_TRACE(c.tree);
            Start(c.tree);
            EXPECT_EQ(Play(1 + static_cast<int>(std::ranges::count(c.trace, '|'))), c.trace);
            // The trees must go before the count, because it includes nodes that are still in use.
            RemoveTrees();
            EXPECT_EQ(ArtificialIntelligence::GetNodeCount(), 0u);
        }
    }

    // Runs the action and returns what the program and the scripts have printed meanwhile.
    template <class Action> static std::string CaptureErrors(Action action)
    {
        // Python evaluates the right side first, so the old stream is saved in the same statement
        // that replaces it.
        Run("import io, sys; sys.stderr, stderr = io.StringIO(), sys.stderr");
        testing::internal::CaptureStderr();
        action();
        // The same kind of swap puts the old stream back and leaves the captured one in printed,
        // whose text is the value of the last expression.
        const std::string scripts = Run("sys.stderr, printed = stderr, sys.stderr; printed.getvalue()");
        return testing::internal::GetCapturedStderr() + scripts;
    }
    static int Count(const std::string& text, const std::string& word)
    {
        int count = 0;
        // The search goes on one character after a match, so overlapping matches count too: 'aa'
        // occurs twice in 'aaa'.
        for (std::size_t at = text.find(word); at != std::string::npos; at = text.find(word, at + 1))
            ++count;
        return count;
    }
};

TEST_F(AITree, PriorityListRunsTheFirstChildThatCanRun)
{
    // In the first case both children are activated before A answers; A stays active, so B is
    // deactivated again and gets its turn when A is done. With priorities 5, 1 and 5 the lowest
    // number goes first and equal ones keep their order, hence B, A, C. In the last case B turns
    // the switch on in its first update but still finishes in the second, and A's branch takes
    // over in the third.
    ExpectTraces({
        {"Priority()", "done"},
        {"Priority(Leaf('A', 'ad'), Leaf('B', 'ad'))", "+A +B A -B|A +B B|B -A -B done"},
        {"Priority(Leaf('A', 'd'), Leaf('B', 'd'), Leaf('C'), priorities=(5, 1, 5))", "+B +A +C B A C"},
        {"Priority(Leaf('A', 'z'), Leaf('B', 'i'))", "+A +B A B dormant"},
        // Regaining the focus cuts a pause short, and the dormant branch stays active.
        {"Priority(When(0, Leaf('A', update=Turn(0))), Leaf('B', pause=99, update=Turn(1)))", "+B B|+A A -B|+B B|"},
        {"Priority(When(0, Leaf('A')), Sequence(Leaf('B', 'ad', 0, 0, update=Turn(1)), Leaf('C')))",
         "+B B|B -B +C C|+A A -C"},
    });
}

TEST_F(AITree, SequenceStepsThroughItsChildren)
{
    // A child that was already updated is not updated again when a loop comes back to it in the
    // same update. With 'ad' and LoopCount=-1 the second update ends in '+A', and A runs in the
    // third, so an endless loop cannot spin within one update. DoubleCheckAllDone=1 permits the
    // repeat when the whole round was done. A dormant child holds the sequence up unless
    // SkipDormant=1. With ResetIfInterrupted=1 a sequence that lost an update to X starts again at
    // A.
    ExpectTraces({
        {"Sequence(Leaf('A', 'd'), Leaf('B', 'ad'))", "+A A -A +B B|B -B done"},
        {"Sequence(Leaf('A', 'ad'), Leaf('B', 'ada'), LoopCount=-1)", "+A A|A -A +B B|B -B +A A -A +B|B"},
        {"Sequence(Leaf('A', 'ad'), LoopCount=-1)", "+A A|A -A +A|A -A +A"},
        {"Sequence(Leaf('A', 'd'), LoopCount=2)", "+A A -A +A -A done"},
        {"Sequence(LoopCount=-1)", "done"},
        {"Sequence(Leaf('A', 'ada'), Leaf('B', 'ad'), LoopCount=2)", "+A A|A -A +B B|B -B +A A|A"},
        {"Sequence(Leaf('A', 'd'), LoopCount=2, DoubleCheckAllDone=1)", "+A A -A +A A -A done"},
        {"Sequence(Leaf('A', 'zi'), Leaf('B'))", "+A A|A|A"},
        {"Sequence(Leaf('A', 'z'), Leaf('B', 'd'), SkipDormant=1)", "+A A -A +B B dormant"},
        {"Priority(When(0, Leaf('X', 'd')), Sequence(Leaf('A', 'd'), Leaf('B', update=Turn(1))))",
         "+A A -A +B B|+X X B"},
        {"Priority(When(0, Leaf('X', 'ad')), Sequence(Leaf('A', 'd'), Leaf('B', update=Turn(1)), ResetIfInterrupted=1))",
         "+A A -A +B B|+X X -B|X +A A -A +B B"},
    });
}

TEST_F(AITree, DecoratorsDecideWhetherTheirChildRuns)
{
    // Of the letters given to Step, n runs the child, s skips it but stays active, z skips it and
    // is dormant, and d ends the branch. A child with interruptable=0 runs on in spite of a z or a
    // switch that goes off. The pause of 1.5 covers the second update, where A runs without its
    // step. In the priority list the step that answered z is not asked again at once, unless
    // ForceUpdate demands it; its n then takes the turn from B.
    ExpectTraces({
        {"Step('nszd', Leaf('A'))", "+A step A|step|step dormant|step -A done"},
        {"Step('z', Leaf('A', 'ad', interruptable=0))", "+A step A|step A -A done"},
        {"Step('ns', Leaf('A'), pause=1.5)", "+A step A|A|step|"},
        {"Priority(Step('zn', Leaf('A')), Leaf('B'))", "+A +B step B|B|B"},
        {"Priority(Step('zn', Leaf('A')), Leaf('B', update=lambda: nodes['step'].ForceUpdate()))",
         "+A +B step B|step A -B"},
        {"When(1, Leaf('A', update=Turn(0)))", "+A A|dormant"},
        {"When(1, Leaf('A', interruptable=0, update=Turn(0)))", "+A A|A"},
    });
}

// Z sits behind a switch that is off and Q is done at once, so the node has to go on choosing
// until it meets A or B, which stay active after the first update.
TEST_F(AITree, RandomChoiceSkipsChildrenThatEndAtOnce)
{
    int firstCount = 0;
    for (std::uint32_t seed = 0; seed < 40; ++seed) {
        Random::Seed(seed * 7919);
        Start("Random(Leaf('A', 'ad'), When(0, Leaf('Z')), Leaf('Q', 'd'), Leaf('B', 'ad'))");
        // The initializers run from left to right, so second holds the second update. It ends in
        // done because the node finishes with the child it chose and does not try the rest.
        const std::string first = Play(1), second = Play(1);
        firstCount += second == "A -A done";
        EXPECT_TRUE(second == "A -A done" || second == "B -B done") << second;
        EXPECT_EQ(Count(first, "Z"), 0) << first;
        EXPECT_LE(Count(first, "+Q"), 1) << first;
    }
    // A and B are equally likely, so 40 trees should give about 20 each. The standard deviation is
    // near 3.2, which makes ten a wide margin.
    EXPECT_NEAR(firstCount, 20, 10);
    // If one child is done and the other dormant, the node is dormant and not done.
    ExpectTraces({{"Random(Leaf('A', 'd'), When(0, Leaf('Z')))", "+A A -A dormant|dormant"}, {"Random()", "done"}});
}

TEST_F(AITree, ScriptsMayRearrangeTheTreeThatRunsThem)
{
    // A script that removes its own tree still returns into it, so the node has to last until its
    // update is over; the trace shows this as '-A' after 'A'. With 0 as the second argument of
    // SetAI the old tree ends in the same update, without it in the next one, and N starts in the
    // third either way. In the case with RemoveAIByIndex(0), B shifts from index 1 to 0 while it
    // runs, and the sequence must still go on to C.
    ExpectTraces({
        {"Sequence(Leaf('A', 'd', update=ship.ClearAI), Leaf('B'))", "+A A -A done|"},
        {"Sequence(Leaf('A', activate=ship.ClearAI), Leaf('B'))", "+A -A done|"},
        {"Leaf('A', 'd', deactivate=ship.ClearAI)", "+A A -A done|"},
        {"Leaf('A', update=lambda: ship.SetAI(Leaf('N'), 0))", "+A A -A done||+N N"},
        {"Leaf('A', update=lambda: ship.SetAI(Leaf('N')))", "+A A|-A done|+N N"},
        {"Leaf('A', update=lambda: ship.SetAI(ship.GetAI(), 0))", "+A A|A"},
        {"Sequence(Leaf('A', update=lambda: ship.SetAI(nodes['B'], 0)), Leaf('B'))", "+A A -A done||+B B"},
        {"Priority(Leaf('A', update=lambda: nodes['list'].RemoveAI(nodes['A'])), Leaf('B'))", "+A +B A -A|B"},
        {"Sequence(Leaf('A', update=lambda: nodes['sequence'].RemoveAI(nodes['A'])), Leaf('B'))", "+A A -A +B B|B"},
        {"Sequence(Leaf('A', 'd'), Leaf('B', 'ad', update=lambda: nodes['sequence'].RemoveAIByIndex(0)), Leaf('C'))",
         "+A A -A +B B|B -B +C C"},
        {"Sequence(Leaf('A', 'd', update=lambda: nodes['sequence'].AddAI(Leaf('B'))))", "+A A -A +B|B"},
        {"Random(Leaf('A', update=lambda: App.delete_PlainAI(nodes['A'])))", "+A A -A|done"},
        {"Step('n', Leaf('A', 'd', update=lambda: nodes['step'].SetContainedAI(None)))", "+A step A|step"},
        {"When(1, Leaf('A', update=lambda: nodes['when'].RemoveCondition(nodes['switch'])))", "+A A|"},
        {"Leaf('A', update=lambda: App.delete_PlainAI(nodes['A']))", "+A A -A done|"},
    });
}

TEST_F(AITree, BuilderStopsOrFailsWithoutLeavingNodes)
{
    // Building takes up the first update, hence the leading bar. A function that returns None ends
    // the builder as done, and the leaf named never shows that the functions after it are not
    // called. If a function gives the ship another tree, that tree runs instead, even if it is the
    // node the builder has just made.
    ExpectTraces({
        {"Builder(lambda: Leaf('A', 'd'), lambda a: Sequence(a))", "|+A A -A done"},
        {"Builder()", "done"},
        {"Builder(lambda: Leaf('A'), lambda a: None, lambda b: Leaf('never'))", "|done"},
        {"Builder(lambda: Leaf('A'), lambda a: (ship.SetAI(Leaf('N')), Sequence(a))[1], lambda s: Leaf('never'))",
         "|+N N"},
        {"Builder(lambda: Leaf('A'), lambda a: (ship.SetAI(a), a)[1])", "|+A A"},
    });
}

TEST_F(AITree, NodeHasOneHolderAndNoCycles)
{
    Run("a = Leaf('A'); inner = Sequence(a); outer = Priority(inner); ship.SetAI(outer)\n"
        "def Names(nodes): return ' '.join(node.GetName() for node in nodes)");
    // None, the node itself and its own ancestor are turned down without an error. A cycle would
    // leave the walk through the tree without an end.
    EXPECT_EQ(Run("inner.AddAI(None); inner.AddAI(inner); inner.AddAI(outer); Names(outer.GetAllAIsInTree())"),
              "list sequence A");
    // Adding A to the list takes it away from the sequence, and priority -1 puts it in front.
    EXPECT_EQ(Run("outer.AddAI(a, -1); Names(outer.GetAllAIsInTree())"), "list A sequence");
    EXPECT_EQ(Run("outer.GetFocusAIs()"), "()");
    // Nothing has the focus until the tree has run. A tree that SetAI has just installed first
    // runs in the second update.
    Play(2);
    EXPECT_EQ(Run("Names(outer.GetFocusAIs())"), "list A");

    // The replacement of the same size is likely to get the same address.
    Run("old = a.GetID(); outer.RemoveAIByPriority(-1); inner.AddAI(Leaf('B'))");
    // Neither the old ID nor the script's old reference may lead to the new node B, even if it
    // lies at the same address.
    EXPECT_EQ(Run("App.ArtificialIntelligence_GetAIByID(old)"), "None");
    EXPECT_EQ(Run("a.GetName()"), "Type error. Expected _p_ArtificialIntelligence");
}

TEST_F(AITree, ExternalFunctionsReachTheScripts)
{
    // The listeners of the conditions register with the node under the ID of their own condition,
    // whereas the leaf's function is found by name on its script instance. In Tell the list of
    // calls is evaluated before TakeTrace, so the trace holds what these calls appended.
    Run(R"(
class Listener:
    def __init__(self, condition=None): self.condition = condition
    def Hear(self, argument): trace.append(argument)
    def RegisterExternalFunctions(self, node):
        node.RegisterExternalFunction('Tell', {'CodeID': self.condition.GetObjID(), 'FunctionName': 'Hear'})
leaf = Node('PlainAI', 'leaf', ScriptInstance=Listener())
leaf.RegisterExternalFunction('Tell', {'Name': 'Hear'})
when = Node('ConditionalAI', 'when', ContainedAI=leaf)
conditions = [App.ConditionScript_Create('__main__', 'Listener') for _ in range(2)]
for condition in conditions:
    when.AddCondition(condition)
ship.SetAI(Step('n', when))
def Tell(): return [node.CallExternalFunction('Tell', node.GetName()) for node in ship.GetAI().GetAllAIsInTree()], TakeTrace()
)");
    // The name of the conditional comes twice because both its conditions listen.
    EXPECT_EQ(Run("Tell()"), "([1, 1, 1], 'when when leaf')");
    // Removing a condition takes its registration along, so one 'when' remains; the leaf's call
    // finds no function and returns 0.
    EXPECT_EQ(Run("when.RemoveCondition(conditions[0]); leaf.UnregisterExternalFunction('Tell', None); Tell()"),
              "([1, 1, 0], 'when')");
}

TEST_F(AITree, BrokenScriptsAreReportedOnce)
{
    Run("class Broken:\n def Activate(self): 1 / 0\n def Update(self): raise KeyError('update')");
    const std::string missing =
        CaptureErrors([] { ExpectTraces({{"Node('PlainAI', 'A', ScriptModule='Nil')", "done"}}); });
    EXPECT_EQ(Count(missing, "No module named"), 1) << missing;
    // Once the import has failed, the node must not look for functions in the module, which would
    // add a second message.
    EXPECT_EQ(Count(missing, "AttributeError"), 0) << missing;

    // The sequence gets to B, so a script that raises counts as finished and does not hold up its
    // parent.
    const std::string raised = CaptureErrors([] {
        ExpectTraces({{"Sequence(Node('PlainAI', 'A', ScriptInstance=Broken()), Leaf('B'), LoopCount=-1)", "+B B"}});
    });
    EXPECT_EQ(Count(raised, "ZeroDivisionError"), 1) << raised;
    EXPECT_EQ(Count(raised, "KeyError: 'update'"), 1) << raised;

    EXPECT_EQ(Run("App.ConditionScript_Create('__main__')"),
              "Bad arguments to ConditionScript_Create(sModule, sClass, ...)");
    EXPECT_EQ(Run("App.ConditionScript_Create('__main__', 'Nil')"), "module '__main__' has no attribute 'Nil'");
}

TEST_F(AITree, ConditionalWithoutAUsableTableIsInvalid)
{
    Run(R"(
def Guarded(count, function):
    node = Node('ConditionalAI', 'when', ContainedAI=Leaf('A'))
    for _ in range(count):
        node.AddCondition(App.ConditionScript_Create('__main__', 'Switch', 1))
    node.SetEvaluationFunction(function)
    return Priority(node, Leaf('B'))
)");
    // The switches are on, so the first function returns 0, which lets A run. None, an exception
    // and 4 give no usable status; the list passes on to B, and nothing is printed.
    EXPECT_EQ(CaptureErrors([] {
                  ExpectTraces({{"Guarded(3, lambda *on: 0 if all(on) else 1)", "+A +B A -B"},
                                {"Guarded(1, lambda on: None)", "+B B"},
                                {"Guarded(1, lambda on: 1 / 0)", "+B B"},
                                {"Guarded(1, lambda on: 4)", "+B B"}});
              }),
              "");
    // With 21 conditions even a function that returns 0 throughout is refused, and counting line
    // ends shows that one line reports it.
    EXPECT_EQ(Count(CaptureErrors([] { ExpectTraces({{"Guarded(21, lambda *on: 0)", "+B B"}}); }), "\n"), 1);
}

TEST_F(AITree, DeletedHandlerLeavesItsConditions)
{
    Run("ship.SetAI(When(0, Leaf('A'))); other = Node('ConditionalAI', 'other'); nodes['switch'].AddHandler(other)");
    // A status change goes out to the handlers of the switch, so the deleted one must have left
    // its list. The conditional in the tree still hears of it and runs A.
    EXPECT_EQ(Run("App.delete_ConditionalAI(other); nodes['switch'].SetStatus(1)"), "None");
    EXPECT_EQ(Play(2), "|+A A");
}

TEST_F(AITree, LogWritesEachNewShapeAndItsTimings)
{
    ASSERT_TRUE(ReplaceFile("Precious.txt", "kept"));
    // A refused name gives 0, and the end of the test checks that the existing file was left as it
    // was.
    EXPECT_EQ(Run("App.ArtificialIntelligence_LogAITree('Precious.txt'), App.ArtificialIntelligence_LogAITree('../x')"),
              "(0, 0)");
    EXPECT_EQ(Run("App.ArtificialIntelligence_LogAITree('Scripts/New.py')"), "0");
    ASSERT_TRUE(ReplaceFile("Scripts/AILogging.py", "trees = []\ndef Log(tree): trees.append(tree)\n"));
    PyEmbed_ForgetFolders();
    // The percent sign would be garbled if the status text were used as a format string. The
    // missing name of the node is logged as (null).
    Run("class Talker(LeafScript):\n def GetStatusInfo(self): return '100%s'");
    Start("Node('PlainAI', None, ScriptInstance=Talker('A', 'a', 0, {}))");
    Play(1);
    EXPECT_EQ(Run("App.ArtificialIntelligence_LogAITree('AITree.txt', 1)"), "1");
    Play(3);
    EXPECT_EQ(Run("App.ArtificialIntelligence_LogAITree(None)"), "0");

    const std::string log = ReadTextFile("AITree.txt").value_or("");
    EXPECT_TRUE(log.starts_with("Ship((null))::UpdateAI\n  PlainAI((null))::Update\n    100%s\n\n\nShip(")) << log;
    EXPECT_EQ(Count(log, "0:"), 3 * 3) << log; // three scopes, each timed three times in frame 0
    // Three updates were logged, but the tree kept its shape, so the script received it once, as
    // pairs of depth and text.
    EXPECT_EQ(Run("import AILogging; AILogging.trees"),
              "[[(0, 'Ship((null))::UpdateAI'), (1, 'PlainAI((null))::Update'), (2, '100%s')]]");
    EXPECT_EQ(ReadTextFile("Precious.txt"), "kept");
}

} // namespace
