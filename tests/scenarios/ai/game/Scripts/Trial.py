"""The blocks, leaves and conditions of the tree under test. They live in a game module so that they can be saved."""
import App
from Conditions.TimedCondition import TimedCondition

AI = App.ArtificialIntelligence
EVENTS = {App.ET_AI_FINISHED_BUILDING: 'built', App.ET_AI_DORMANT: 'dormant', App.ET_AI_DONE: 'done'}

NonSerializedObjects = ['AI', 'notes', 'stage']
notes = []  # of the present frame
stage = None
blockSeconds = 0.0


def Now():
    return App.g_kVeldanModule.GetGameTime()


class Leaf:
    def __init__(self, node, updates, pause):
        self.node, self.updatesLeft, self.pause = node, updates, pause

    def Update(self):
        notes.append(self.node.GetName())
        self.updatesLeft -= 1
        return AI.US_DONE if self.updatesLeft == 0 else AI.US_ACTIVE

    def GetNextUpdateTime(self):
        return self.pause


class Between(TimedCondition):
    def __init__(self, condition, start, end):
        super().__init__(condition)
        self.start, self.end = start, end
        self.registrations = 0

    def RegisterExternalFunctions(self, node):
        self.registrations += 1
        assert self.registrations == 1

    def Check(self):
        self.pCodeCondition.SetStatus(self.start <= Now() < self.end)
        if Now() < self.end:
            self.CheckAfter((self.start if Now() < self.start else self.end) - Now())


def HandleEvent(owner, event):
    notes.append(EVENTS[event.GetEventType()])
    owner.CallNextHandler(event)


def MakeLeaf(owner, name, updates, pause):
    node = App.PlainAI_Create(owner, name)
    node.SetScriptInstance(Leaf(node, updates, pause))
    return node


def Work():
    stage.Sleep(blockSeconds)


def BuildLeaf(owner, settings):
    Work()
    node = MakeLeaf(owner, *settings)
    node.SetInterruptable(node.GetName() != 'A')
    return node


def BuildWrapper(owner, inner):
    Work()
    node = App.PreprocessingAI_Create(owner, 'wrapper')
    node.SetContainedAI(inner)
    return node


def BuildSequence(owner, a, b):
    Work()
    node = App.SequenceAI_Create(owner, 'sequence')
    node.AddAI(a)
    node.AddAI(b)
    return node


def BuildConditional(owner, flee):
    Work()
    node = App.ConditionalAI_Create(owner, 'conditional')
    node.SetContainedAI(flee)
    node.AddCondition(App.ConditionScript_Create(__name__, 'Between', 0.95, 1.95))
    node.AddCondition(App.ConditionScript_Create(__name__, 'Between', 2.45, 99.0))
    node.SetEvaluationFunction(lambda alarm, over: AI.US_DONE if over else AI.US_ACTIVE if alarm else AI.US_DORMANT)
    return node


def BuildList(owner, conditional, sequence):
    Work()
    node = App.PriorityListAI_Create(owner, 'list')
    node.AddAI(conditional, 1)
    node.AddAI(sequence, 2)
    return node


def CreateAI(owner, wrappers):
    builder = App.BuilderAI_Create(owner, 'builder', __name__)

    def Add(block, function, *dependencies):
        builder.AddAIBlock(block, function)
        for dependency in dependencies:
            builder.AddDependency(block, dependency)
        return block

    for settings in (('A', 3, 0.5), ('B', 2, 0.25), ('Flee', -1, 0.25)):
        builder.AddDependencyObject(Add(settings[0], 'BuildLeaf'), settings[0], settings)
    flee = 'Flee'
    for number in range(wrappers):
        flee = Add('wrapper %d' % number, 'BuildWrapper', flee)
    Add('list', 'BuildList', Add('conditional', 'BuildConditional', flee), Add('sequence', 'BuildSequence', 'A', 'B'))
    return builder


def AddObject(name):
    if not App.g_kSetManager.GetSet('Trial'):
        App.g_kSetManager.AddSet(App.SetClass_Create(), 'Trial')
    owner = App.PhysicsObjectClass()
    App.g_kSetManager.GetSet('Trial').AddObjectToSet(owner, name)
    return owner


def Start(wrappers):
    global tree, deletedNode, logic
    owner = AddObject('Runner')
    for event in EVENTS:
        owner.AddPythonFuncHandlerForInstance(event, __name__ + '.HandleEvent')
    tree = CreateAI(owner, wrappers)
    owner.SetAI(tree)

    # Things that a mission may still hold when the game is saved.
    deletedNode = App.PlainAI_Create(owner, 'deleted')
    App.delete_PlainAI(deletedNode)
    logic = App.FuzzyLogic()
    logic.SetMaxRules(4)
