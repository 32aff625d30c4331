"""Three Lampwrights and three Snuffers fight it out among 40 rocks: with obstacle avoidance, after a load, and without."""
import json
import os

import App

MINUTE = 60.0
SEED = int(os.environ.get('SEED', 1))   # the log must be the same with any other


def direct(director):
    for part in ('fight', 'resume', 'blind', 'tree_log'):
        program = director.Start(part, {'window': False, 'seed': SEED, 'folder': 'shared'})
        yield program.HasEnded, 30 * MINUTE
        if 'Traceback' in program.ReadOutput():
            director.Log(part, 'printed an error')


def Ship(name):
    return App.ShipClass_GetObject(None, name)


def Skirmish():
    from Skirmish import Mission
    return Mission


def Begin():
    yield 1
    App.Game_Create('Skirmish.Game')
    yield lambda: Ship('Cold Wick'), 5.0


def CountBeaten(names):
    from AI import Fighter
    return sum(map(Fighter.IsBeaten, names))


def IsOver():
    return any(CountBeaten(side) == len(side) for side in (Skirmish().TRIMMERS, Skirmish().SNUFFERS))


def Until(isTime, deadline):
    """Waits for it, at most until that game time."""
    while not isTime() and App.g_kVeldanModule.GetGameTime() < deadline:
        yield 0.5


def Finish(stage):
    yield from Until(IsOver, 10 * MINUTE)
    stage.Log('one side is beaten within ten minutes:', IsOver(), '- blows:', Skirmish().g_lBlows)
    print('over after %.0f s' % App.g_kVeldanModule.GetGameTime())


def Describe(stage):
    """A hit would count twice if a load added its handler again."""
    ships = filter(None, map(Ship, Skirmish().TRIMMERS + Skirmish().SNUFFERS))
    return {'targets': {ship.GetName(): ship.GetTarget() and ship.GetTarget().GetName() for ship in ships},
            'handlers': stage.CountLiving()['broadcast handlers']}


def fight(stage):
    yield from Begin()
    yield from Until(lambda: CountBeaten(Skirmish().SNUFFERS), 2 * MINUTE)  # a short fight is saved earlier
    yield stage.SaveGame('fight.sav')
    with open('../saved.json', 'w') as file:
        json.dump(Describe(stage), file)
    yield from Finish(stage)


def resume(stage):
    yield 1
    yield stage.LoadGame('fight.sav')
    with open('../saved.json') as file:
        saved, loaded = json.load(file), Describe(stage)
    for subject in saved:
        stage.Log('the same', subject + ':', saved[subject] == loaded[subject] or (saved[subject], loaded[subject]))
    yield from Finish(stage)


def blind(stage):
    """Blows do no harm here, or there could be only six. A fight that ends or leaves the rocks early is followed by another."""
    from AI import Preprocessors
    wrap = Preprocessors.Wrap
    Preprocessors.Wrap = lambda settings, node: node if isinstance(settings, Preprocessors.AvoidObstacles) else wrap(settings, node)
    blows = 0
    for minutes in range(1, 11):
        yield from Begin()
        for name in Skirmish().TRIMMERS + Skirmish().SNUFFERS:
            Ship(name).DisableCollisionDamage(1)
        yield from Until(lambda: blows + len(Skirmish().g_lBlows) > 10, App.g_kVeldanModule.GetGameTime() + MINUTE)
        blows += len(Skirmish().g_lBlows)
        App.Game_GetCurrentGame().Terminate()
        yield 2
        if blows > 10:
            break
    stage.Log('more than ten blows:', blows > 10)
    print(blows, 'blows in', minutes, 'fights')


def tree_log(stage):
    def LogBranch(title):
        yield 1.0
        App.ArtificialIntelligence_LogAITree('AITree.txt')
        yield 1.0
        App.ArtificialIntelligence_LogAITree(None)
        with open('AITree.txt') as file:
            turns = [turn for turn in file.read().split('Ship(') if turn.startswith('Snuffer 1)')]
        leaves = {line.split('PlainAI(')[1].split(')')[0] for turn in turns for line in turn.splitlines() if 'PlainAI(' in line}
        stage.Log(title, sorted(leaves))

    yield from Begin()
    import MissionLib
    for name in Skirmish().TRIMMERS:
        Ship(name).ClearAI()
    trimmers = MissionLib.GetMission().GetFriendlyGroup()
    trimmers.RemoveAllNames()
    yield from LogBranch('without an enemy:')
    trimmers.AddName('Tallow')
    yield from LogBranch('with one:')
    Ship('Snuffer 1').GetHull().SetConditionPercentage(0.45)
    yield from LogBranch('beaten:')
    yield lambda: not Ship('Snuffer 1'), 30.0
