#pragma once

#include "tests/script/ScriptProgram.h"

#include "ai/AIScheduler.h"
#include "framework/GameClock.h"
#include "framework/events/EventModule.h"
#include "framework/events/RKEventManager.h"

// The interpreter, the scheduler, one physics object called `ship` and a short notation for trees. Every test ends with
// a check that it has left no nodes, conditions or events behind.
//
// A leaf follows a plan with one letter per update, of which the last repeats: (a)ctive, (d)one, dormant (z),
// (i)nvalid. The trace shows "A" for an update of leaf A, "+A" and "-A" for its activation and deactivation, and the
// ship's events.
class AIProgram : public ScriptProgram {
protected:
    static void SetUpTestSuite()
    {
        ScriptProgram::SetUpTestSuite();
        EventModule::Get().Initialize();
        EventModule::Get().PostInitialize();
        ASSERT_TRUE(PyEmbed_RunString(R"(
AI, PS = App.ArtificialIntelligence, App.PreprocessingAI
trace, nodes = [], {}

def Status(script):
    letter, script.plan = script.plan[0], script.plan[1:] or script.plan
    return script.letters.index(letter)

class LeafScript:
    letters = 'adzi'
    def __init__(self, name, plan, pause, hooks):
        self.name, self.plan, self.pause, self.hooks = name, plan, pause, hooks
    def Note(self, mark, hook):
        trace.append(mark + self.name)
        self.hooks.pop(hook, lambda: None)()
    def Activate(self): self.Note('+', 'activate')
    def Deactivate(self): self.Note('-', 'deactivate')
    def GetNextUpdateTime(self): return self.pause
    def Update(self):
        self.Note('', 'update')
        return Status(self)
    def Hear(self, target): trace.append(self.name + '=' + target)

class StepScript:
    letters = 'nszd'
    def __init__(self, plan, pause): self.plan, self.pause = plan, pause
    def GetNextUpdateTime(self): return self.pause
    def Step(self, deadline):
        trace.append('step')
        return Status(self)

class Switch:
    def __init__(self, condition, status): condition.SetStatus(status)

def Node(kind, name, **settings):
    node = nodes[name] = getattr(App, kind + '_Create')(ship, name)
    for setting, value in settings.items():
        getattr(node, 'Set' + setting)(value)
    return node

def Leaf(name, plan='a', pause=0, interruptable=1, **hooks):
    node = Node('PlainAI', name, Interruptable=interruptable)
    node.SetScriptInstance(LeafScript(name, plan, pause, hooks))
    return node

def Fill(node, children):
    for child in children:
        node.AddAI(child)
    return node
def Sequence(*children, **settings): return Fill(Node('SequenceAI', 'sequence', **settings), children)
def Random(*children): return Fill(Node('RandomAI', 'random'), children)

def Priority(*children, priorities=range(99)):
    node = Node('PriorityListAI', 'list')
    for child, priority in zip(children, priorities):
        node.AddAI(child, priority)
    return node

def Step(plan, child, pause=0):
    node = Node('PreprocessingAI', 'step', ContainedAI=child)
    node.SetPreprocessingMethod(StepScript(plan, pause), 'Step')
    return node

def When(status, child):
    node = Node('ConditionalAI', 'when', ContainedAI=child)
    nodes['switch'] = App.ConditionScript_Create('__main__', 'Switch', status)
    node.AddCondition(nodes['switch'])
    node.SetEvaluationFunction(lambda on: AI.US_ACTIVE if on else AI.US_DORMANT)
    return node
def Turn(on): return lambda: nodes['switch'].SetStatus(on)

def Builder(*blocks):
    'Each block is a function that receives the AI of the block before it.'
    node = App.BuilderAI_Create(ship, 'builder', '__main__')
    for number, block in enumerate(blocks):
        globals()['Block%d' % number] = lambda owner, *earlier, block=block: block(*earlier)
        node.AddAIBlock(str(number), 'Block%d' % number)
        if number:
            node.AddDependency(str(number), str(number - 1))
    return node

EVENTS = {App.ET_AI_DONE: 'done', App.ET_AI_DORMANT: 'dormant'}
def HandleEvent(receiver, event):
    trace.append(EVENTS[event.GetEventType()])

def NewShip():
    ship = App.PhysicsObjectClass()
    for event in EVENTS:
        ship.AddPythonFuncHandlerForInstance(event, '__main__.HandleEvent')
    return ship

def TakeTrace():
    text = ' '.join(trace)
    trace.clear()
    return text
)"));
    }
    static void TearDownTestSuite()
    {
        EventModule::Get().Terminate();
        ScriptProgram::TearDownTestSuite();
    }

    void SetUp() override
    {
        Run("ship = NewShip()");
        g_kEventManager.ProcessEvents();
        objectCount = RKObject::GetObjectCount();
    }
    void TearDown() override
    {
        RemoveTrees();
        EXPECT_EQ(ArtificialIntelligence::GetNodeCount(), 0u);
        EXPECT_EQ(RKObject::GetObjectCount(), objectCount);
        Run("App.delete_PhysicsObjectClass(ship)");
        AIScheduler::Get().Clear();
    }

    static void RemoveTrees()
    {
        AIScheduler::Get().RemoveAll();
        g_kEventManager.ProcessEvents();
        Run("TakeTrace()");
    }

    // Gives out that many turns, one second of game time apart, and returns their traces with "|" between them.
    static std::string Play(int turns)
    {
        std::string all;
        for (int turn = 0; turn < turns; ++turn) {
            gameClock.gameTime += 1;
            AIScheduler::Get().Update();
            g_kEventManager.ProcessEvents();
            all += (turn ? "|" : "") + Run("TakeTrace()");
        }
        return all;
    }

    // Gives the tree to the ship and plays the turn in which a tree without blocks is built.
    static void Start(const std::string& tree)
    {
        ASSERT_EQ(Run("ship.SetAI(" + tree + ") > 0"), "True");
        Play(1);
    }

private:
    std::size_t objectCount = 0;
};
