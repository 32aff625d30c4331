"""A tree is built, runs, is interrupted and ends, also across a saved game. There are eight frames per second."""
import App


def direct(director):
    for part in ('run', 'resume', 'build_slowly', 'resume_building', 'share_turns'):
        program = director.Start(part, {'tick': 0.125, 'window': False})
        yield program.HasEnded, 60.0


def CountNodes():
    return sum(App.ArtificialIntelligence_GetAIByID(number) is not None for number in range(100))


def Watch(stage, until, saveAt=None, saveAs=None):
    """Logs on one line what the leaves do and what their object is told, frame by frame."""
    import Trial
    Trial.stage = stage
    frames = []
    while Trial.Now() < until:
        if saveAs and stage.GetTick() == saveAt:
            yield stage.SaveGame(saveAs)
            stage.Log('saved', CountNodes(), 'nodes at %.3f' % Trial.Now())
        else:
            yield 1
        if Trial.notes:
            frames.append('%.3f %s' % (Trial.Now(), ', '.join(Trial.notes)))
            Trial.notes.clear()
    stage.Log(' | '.join(frames))
    stage.Log(CountNodes(), 'nodes are left')


def Resume(stage, name):
    yield stage.LoadGame(name)
    import Trial
    stage.Log('loaded', CountNodes(), 'nodes; the mission holds', Trial.tree.GetName(), 'of',
              Trial.tree.GetObject().GetName(), Trial.deletedNode == None, Trial.logic.GetMaxRules())
    yield from Watch(stage, 3.0)


def run(stage):
    import Trial
    App.ArtificialIntelligence_LogAITree('AITree.txt')
    Trial.Start(wrappers=0)
    yield from Watch(stage, 3.0, saveAt=11, saveAs='running.sav')
    App.ArtificialIntelligence_LogAITree(None)
    with open('AITree.txt') as log:
        trees = log.read().split('\n\n\n')[:-1]
    stage.Log('AITree.txt holds', len(trees), 'trees; in the sixth the alarm takes over:')
    for line in trees[5].splitlines():
        stage.Log(line)


def resume(stage):
    yield from Resume(stage, 'running.sav')


def build_slowly(stage):
    import Trial
    Trial.blockSeconds = 0.004
    Trial.Start(wrappers=5)
    yield from Watch(stage, 3.0, saveAt=0, saveAs='building.sav')


def resume_building(stage):
    yield from Resume(stage, 'building.sav')


def share_turns(stage):
    import Trial
    for name in 'abcdefgh':
        owner = Trial.AddObject(name)
        owner.SetAI(Trial.MakeLeaf(owner, name, -1, 0.0))
    yield 1.0

    def Turns(frames):
        turns = []
        for _ in range(frames):
            Trial.notes.clear()
            yield 1
            turns.append(''.join(Trial.notes))
        return ' '.join(turns)

    stage.Log('eight frames:', (yield from Turns(8)))
    stage.LengthenTick(1.875)
    stage.Log('the second frame takes 2 s:', (yield from Turns(3)))
