"""A Snuffer circles a freighter, runs from a cruiser and comes back. Then the other leaves fly it."""
import math

import App
from player import ChooseGame

TICKS = 32  # per second


def direct(director):
    for part, window in (('play', False), ('look', True)):
        program = director.Start(part, {'window': window})
        yield program.HasEnded, 600.0
        director.Log(part, 'printed', program.ReadOutput().count('Traceback'), 'errors')


def Ship(name):
    return App.ShipClass_GetObject(None, name)


def Position(name):
    point = Ship(name).GetWorldLocation()
    return point.x, point.y, point.z


def Distance(name, other):
    return math.dist(Position(name), Position(other))


def Move(name, x, y, z):
    Ship(name).SetTranslateXYZ(x, y, z)
    Ship(name).UpdateNodeOnly()


def Doing():
    """The name of the leaf that flies the Snuffer."""
    return Ship('Snuffer 1').GetAI().GetFocusAIs()[-1].GetName()


def Circle(stage, seconds):
    distances, angle = [], 0.0
    for _ in range(seconds):
        x0, y0, _ = Position('Snuffer 1')
        yield TICKS
        x1, y1, _ = Position('Snuffer 1')
        angle += math.atan2(x0 * y1 - y0 * x1, x0 * x1 + y0 * y1)
        distances.append(Distance('Snuffer 1', 'Oatsheaf'))
    stage.Log(Doing(), 'for', seconds, 's: goes around', abs(angle) > 2 * math.pi,
              'between 30 and 100', 30 < min(distances) and max(distances) < 100)


def play(stage):
    ChooseGame('Patrol.Game')
    yield lambda: Ship('Snuffer 1') is not None, 10.0
    yield from Circle(stage, 120)
    yield stage.SaveGame('circling.sav')

    yield from Scare(stage)
    yield 20.0
    before = Distance('Snuffer 1', 'Candlewether')
    yield 1.0
    stage.Log('20 s later the distance grows', Distance('Snuffer 1', 'Candlewether') > before > 100)

    yield 20.0
    stage.Log('it has left the Oatsheaf', Distance('Snuffer 1', 'Oatsheaf') > 150)
    Move('Candlewether', 2000, 0, 0)
    yield lambda: Distance('Snuffer 1', 'Oatsheaf') < 80, 120.0
    stage.Log('it is back')
    yield from Circle(stage, 120)

    yield from Intercept(stage)
    yield from FollowWaypoints(stage)


def Scare(stage):
    """Sets the Candlewether down 100 ahead of the Snuffer."""
    ahead = Ship('Snuffer 1').GetWorldForwardRK()
    Move('Candlewether', *(at + 100 * step for at, step in zip(Position('Snuffer 1'), (ahead.x, ahead.y, ahead.z))))
    yield 1.0
    stage.Log('1 s after the Candlewether has come:', Doing())


def Leaf(kind):
    leaf = App.PlainAI_Create(Ship('Snuffer 1'), kind)
    leaf.SetScriptModule(kind)
    return leaf


def RunThenStay(leaf, longest):
    sequence = App.SequenceAI_Create(Ship('Snuffer 1'), 'errand')
    sequence.AddAI(leaf)
    sequence.AddAI(Leaf('Stay'))
    Ship('Snuffer 1').SetAI(sequence)
    yield 1.0
    yield lambda: Doing() == 'Stay', longest


def Intercept(stage):
    Move('Candlewether', -300, 200, 100)
    Ship('Candlewether').SetSpeed(3.0, App.RKPoint3_GetModelForward(), App.PhysicsObjectClass.DIRECTION_MODEL_SPACE)
    leaf = Leaf('Intercept')
    leaf.CallExternalFunction('SetTarget', 'Candlewether')
    yield from RunThenStay(leaf, 150.0)
    stage.Log('it has caught up with the Candlewether', Distance('Snuffer 1', 'Candlewether') <= 60)
    yield 15.0
    ship = Ship('Snuffer 1')
    stage.Log('and stays', ship.GetVelocity().Length() < 0.01, ship.GetAngularVelocity().Length() < 0.01)


reached = []


def NoteWaypoint(ship, event):
    reached.append(event.GetPlacement().GetName())


def FollowWaypoints(stage):
    x, y, z = Position('Snuffer 1')
    previous = None
    for name, offset in (('Astern', (0, -150, 0)), ('Above', (0, -150, 100)), ('Home', (60, 0, 0))):
        waypoint = App.Waypoint_Create(name, 'Lane', None)
        waypoint.SetTranslateXYZ(x + offset[0], y + offset[1], z + offset[2])
        waypoint.UpdateNodeOnly()
        if previous:
            previous.InsertAfterObj(waypoint)
        previous = waypoint
    Ship('Snuffer 1').AddPythonFuncHandlerForInstance(App.ET_AI_REACHED_WAYPOINT, __name__ + '.NoteWaypoint')
    leaf = Leaf('FollowWaypoints')
    leaf.GetScriptInstance().SetFirstWaypoint('Astern')
    yield from RunThenStay(leaf, 180.0)
    yield 1
    stage.Log('it has reached', *reached)


def look(stage):
    """The saved patrol goes on in another program, and is seen from above."""
    yield stage.LoadGame('circling.sav')
    stage.Log('loaded:', Doing())
    yield from Scare(stage)

    lane = Ship('Oatsheaf').GetContainingSet()
    for name in ('Oatsheaf', 'Snuffer 1', 'Candlewether'):
        Ship(name).SetScale(12 * Ship(name).GetScale())  # or they would be a few pixels long
    camera = App.CameraObjectClass_Create(0, 0, 500, 0, 0, 0, 1, 'Above')
    camera.AlignToVectors(App.RKPoint3_GetModelDown(), App.RKPoint3_GetModelForward())
    lane.AddCameraToSet(camera, 'Above')
    lane.SetActiveCamera('Above')
    App.g_kSetManager.MakeRenderedSet('Lane')
    yield 2
    stage.Keep(stage.TakePicture(), 'from above')
