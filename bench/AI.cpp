/*
 * Times artificial intelligence that is built from Python: one scheduler frame with a single tree,
 * and the evaluation of a conditional node over ten conditions. Both benchmarks run the Python
 * text in TREES, then drive its functions by name in `__main__`, where the nodes stay in globals
 * between calls. After the timed loop a further Python function tells whether the measured work
 * really took place, and the scheduler is cleared for the next run.
 */
#include "bench/Interpreter.h"

#include "ai/AIScheduler.h"
#include "bench/Require.h"
#include "script/PyEmbed.h"

#include <benchmark/benchmark.h>

namespace {

// The tree has 13 nodes: a priority list with four dormant conditional branches, then a preprocessor around a sequence
// of two leaves.
constexpr char TREES[] = R"(
AI = App.ArtificialIntelligence
class BenchLeaf:
    def Update(self): return 0
    def GetNextUpdateTime(self): return 0.0
class PausingLeaf(BenchLeaf):
    def GetNextUpdateTime(self): return 1000.0
class BenchCondition:
    def __init__(self, condition): pass

def MakeConditional(conditions):
    node = App.ConditionalAI_Create(None, 'when')
    for _ in range(conditions):
        node.AddCondition(App.ConditionScript_Create('__main__', 'BenchCondition'))
    return node

def MakeLeaf(script):
    leaf = App.PlainAI_Create(None, 'leaf')
    leaf.SetScriptInstance(script)
    return leaf

def StartTree(leafClass):
    global aiOwner, runningLeaf
    aiOwner, runningLeaf = App.PhysicsObjectClass(), MakeLeaf(globals()[leafClass]())
    root, step = App.PriorityListAI_Create(None, 'list'), App.PreprocessingAI_Create(None, 'step')
    for priority in range(4):
        branch = MakeConditional(1)
        branch.SetContainedAI(MakeLeaf(BenchLeaf()))
        branch.SetEvaluationFunction(lambda on: AI.US_DORMANT)
        root.AddAI(branch, priority)
    sequence = App.SequenceAI_Create(None, 'sequence')
    sequence.AddAI(runningLeaf)
    sequence.AddAI(MakeLeaf(BenchLeaf()))
    step.SetContainedAI(sequence)
    root.AddAI(step, 9)
    aiOwner.SetAI(root)

def IsTreeRunning(): return runningLeaf.HasFocus() and len(aiOwner.GetAI().GetAllAIsInTree()) == 13

def StartTable():
    global tableNode
    tableNode = MakeConditional(10)
def FillTable(): tableNode.SetEvaluationFunction(lambda *on: 0)
def CountTableCalls():
    calls = []
    tableNode.SetEvaluationFunction(lambda *on: calls.append(on))
    return len(set(calls))
)";

// One frame of the scheduler with a single tree, which therefore has a turn in every frame.
void AITurn(benchmark::State& state, const char* leafClass)
{
    StartInterpreter();
    PyEmbed_RunString(TREES);
    PyEmbed_CallFunction("__main__", "StartTree", leafClass);
    for (auto _ : state)
        AIScheduler::Get().Update();
    AIScheduler::Get().Update(); // the first turn only builds, and the run may have had no other
    // The 13 nodes are the list, four branches with a leaf each (8), the preprocessor, the
    // sequence and its two leaves. A Python call that fails yields no value and counts as a tree
    // that does not run.
    Require(state, PyEmbed_CallFunction<bool>("__main__", "IsTreeRunning").value_or(false), "the leaf does not run");
    // The scheduler lets go of its trees while their owner still exists; the owner is deleted
    // after that.
    AIScheduler::Get().Clear();
    PyEmbed_RunString("App.delete_PhysicsObjectClass(aiOwner)");
}
// PausingLeaf gives 1000 as its next update time and BenchLeaf gives 0, so the two runs differ
// only in how soon the leaf asks for its script again.
BENCHMARK_CAPTURE(AITurn, LeafPauses, "PausingLeaf");
BENCHMARK_CAPTURE(AITurn, EmptyScript, "BenchLeaf");

void AITruthTableOfTenConditions(benchmark::State& state)
{
    StartInterpreter();
    PyEmbed_RunString(TREES);
    PyEmbed_CallFunction("__main__", "StartTable");
    for (auto _ : state)
        PyEmbed_CallFunction("__main__", "FillTable");
    // CountTableCalls installs a function that records its arguments, and the set drops repeated
    // tuples. Ten conditions with two states each give 2^10 = 1024 tuples. The count is taken
    // directly after the function is set, so an evaluation put off until later would fail here
    // too.
    Require(state, PyEmbed_CallFunction<int>("__main__", "CountTableCalls") == 1024,
            "not every combination is evaluated");
    AIScheduler::Get().Clear();
}
BENCHMARK(AITruthTableOfTenConditions)->Unit(benchmark::kMillisecond);

} // namespace
