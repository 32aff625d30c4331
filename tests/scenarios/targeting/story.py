"""The player chooses targets and sets the alert level by the keys in the first mission."""
import App
from player import Press, StartGame

TICK = 0.25     # Long ticks: every frame is drawn.


def direct(director):
    program = director.Start('play', {'tick': TICK})
    yield program.HasEnded, 300.0
    director.Log('errors:', program.ReadOutput().count('Traceback'))


def play(stage):
    yield from StartGame(stage)
    import MissionLib
    import Targeting
    ship = App.Game_GetCurrentPlayer()
    App.Game_GetCurrentGame().GetCurrentEpisode().GetCurrentMission().GetEnemyGroup().AddName('Snuffer 1')
    App.ShipClass_GetObject(None, 'Snuffer 1').SetTargetable(1)     # as when he has been reported
    MissionLib.StopScenes()
    reports, report = [], Targeting.Report
    Targeting.Report = lambda text: (reports.append(text), report(text))
    yield 1.5

    def Target(name):
        yield from Press(stage, getattr(App, 'KY_' + name.upper()))
        stage.Log(name, 'targets', ship.GetTarget() and ship.GetTarget().GetName())

    yield from Target('t')
    stage.Keep(stage.TakePicture(), 'unknown')
    yield 4.0
    for name in 'tyunh':
        yield from Target(name)
    stage.Keep(stage.TakePicture(), 'identified')

    choices = set()
    for ticks in range(4):  # in one of them, tactical looks for the next enemy
        ship.SetTarget('Snuffer 1')
        yield (2 + ticks) * TICK
        yield from Press(stage, App.KY_T)
        choices.add(ship.GetTarget().GetName())
    stage.Log('from an enemy, t targets', *sorted(choices))

    MissionLib.Mark('Light 1')
    ship.SetTarget(None)
    names = [each.GetName() for each in Targeting.Candidates(ship)]
    reached = []
    for _ in names:
        yield from Press(stage, App.KY_T)
        reached.append(ship.GetTarget().GetName())
        yield 6.0
    stage.Log('however slowly he reads the names, t begins with', reached[0], 'and reaches all:', set(reached) == set(names))

    App.Game_GetCurrentGame().GetCurrentEpisode().GetCurrentMission().GetEnemyGroup().AddName('Oatsheaf')
    raider = App.ShipClass_GetObject(None, 'Snuffer 1')
    raider.ClearAI()
    raider.SetTarget(ship.GetName())
    ship.SetTarget(None)
    for name in 'tth':  # the last one leads to who attacks, though the first one has done so
        yield from Target(name)

    for name in ('F7', 'F8', 'F9'):
        yield from Press(stage, getattr(App, 'KY_' + name))
        stage.Log(name, 'sets alert level', ship.GetAlertLevel(), 'shields on', ship.GetShields().IsOn(), 'and shows', reports.pop())

    sensors = ship.GetSensorSubsystem()
    sensors.ForceObjectIdentified(ship)     # No other object outlives the mission.
    yield 1
    App.Game_GetCurrentGame().GetCurrentEpisode().LoadMission('Lamplight.Episode1.Mission2.Mission2')
    yield 4
    stage.Log('known in the next mission:', sensors.IsObjectKnown(ship))
