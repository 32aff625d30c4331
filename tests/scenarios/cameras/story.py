"""The camera modes with their default attributes, in Oriswell1 with its sky. Positions are relative to the target."""
import math

import App

TICKS = 32 # a second
START = (500.0, -500.0, 0.0) # well away from the station


def direct(director):
    for part in ('balls', 'play', 'again'):
        program = director.Start(part, {'folder': 'shared', 'window': False})
        yield program.HasEnded, 120.0
        if 'Traceback' in program.ReadOutput():
            director.Log(part, 'raised an error')


def Tuple(point):
    return point.x, point.y, point.z


def Minus(a, b):
    return tuple(x - y for x, y in zip(a, b))


def Position(thing):
    return Tuple(thing.GetWorldLocation())


def AddBall(name, radius, position, Create=App.ObjectClass_Create):
    ball = Create(App.g_kModelManager.CloneModel('White.NIF'))
    ball.UpdateNodeOnly()
    ball.SetScale(radius / ball.GetRadius())
    ball.SetTranslateXYZ(*position)
    App.g_kSetManager.GetSet('Oriswell1').AddObjectToSet(ball, name)
    return ball


def Push(camera, kind, **objects):
    mode = camera.GetNamedCameraMode(kind)
    for attribute, thing in objects.items():
        mode.SetAttrIDObject(attribute, thing)
    camera.PushCameraMode(mode)
    return mode


def Chase(stage, camera, ship):
    Push(camera, 'Chase', Target=ship)
    for speed in (0, 8):
        ship.SetVelocity(App.NiPoint3(0, speed, 0))
        yield 2.0
        offset = Minus(Position(camera), Position(ship))
        stage.Log('chase at speed', speed, tuple(round(v, 3) + 0.0 for v in offset))


def ChangeModesInATurn(stage, camera, ship):
    ball = AddBall('Ball', 5, Minus(Position(ship), (200, 0, 0)))
    ship.SetAngularVelocity(App.NiPoint3(0, 0, 0.4), App.PhysicsObjectClass.DIRECTION_MODEL_SPACE)
    positions = []
    for kind, objects in ((None, None), ('Target', dict(Source=ship, Target=ball)), ('Chase', {})):
        if kind:
            Push(camera, kind, **objects)
        for _ in range(5 * TICKS):
            velocity = ship.GetWorldForwardRK()
            velocity.Scale(8)
            ship.SetVelocity(velocity)
            yield 1
            positions.append(Position(camera))
    steps = [Minus(b, a) for a, b in zip(positions, positions[1:])]
    worst = max(math.dist(a, b) for a, b in zip(steps, steps[1:]))
    stage.Log('chase, target, chase in a turn: the step changes by less than 0.3', worst < 0.3 or worst)
    ship.SetAngularVelocity(App.NiPoint3(0, 0, 0), App.PhysicsObjectClass.DIRECTION_MODEL_SPACE)


def DropBesideAPlanet(stage, camera, ship):
    radius = 2000
    ship.SetMatrixRotation(App.PlacementObject_GetObject(None, 'Ambient').GetRotation())
    ship.SetTranslateXYZ(START[0], START[1] - 25, START[2])
    ship.SetVelocity(App.NiPoint3(0, 8, 0))
    planet = AddBall('Planet', radius, Minus(START, (-radius - 2, 0, 0)))
    drops, centred, inside = set(), 0, 0
    for _ in range(20):
        Push(camera, 'DropAndWatch', Target=ship)
        yield 2
        drops.add(Position(camera))
        centred += ship.GetContainingSet().GetDotProductToObject(ship) > 0.99999
        inside += math.dist(Position(camera), Position(planet)) < radius
    stage.Log('drops', len(drops), 'target centred', centred, 'inside the planet', inside)
    planet.SetDeleteMe(1)


def RideAPath(stage, camera, ship):
    path = [App.Waypoint_Create('Rail %d' % i, 'Oriswell1', None) for i in range(3)]
    for i, waypoint in enumerate(path):
        waypoint.SetTranslateXYZ(400, -600 + 300 * i, 20 * i)
        waypoint.Update(0)
    for first, second in zip(path, path[1:]):
        first.InsertAfterObj(second)
    Push(camera, 'PlacementWatch', Source=path[0], Target=ship)
    start = stage.GetTick()
    yield lambda: Position(camera) == Position(path[2]), 20.0
    stage.Log('at the last waypoint after %.0f s' % ((stage.GetTick() - start) / TICKS))
    yield 2.0
    stage.Log('and it stays', Position(camera) == Position(path[2]))


def MakeCamera():
    region = App.g_kSetManager.GetSet('Oriswell1')
    camera = App.SpaceCamera_Create('Eye')
    for kind in ('Chase', 'Target', 'DropAndWatch', 'PlacementWatch'):
        camera.AddNamedCameraMode(kind, App.CameraMode_Create(kind, camera))
    region.AddCameraToSet(camera, 'Eye')
    region.SetActiveCamera('Eye')
    return camera


def play(stage):
    import Systems.Oriswell.Oriswell1
    Systems.Oriswell.Oriswell1.Initialize()
    App.g_kSetManager.DeleteSet('Menu')
    App.g_kSetManager.MakeRenderedSet('Oriswell1')
    yield 1.0
    camera, ship = MakeCamera(), AddBall('Ship', 1.2, START, App.PhysicsObjectClass_Create)
    chase = camera.GetNamedCameraMode('Chase')
    stage.Log('casts', type(App.ChaseCameraMode_Cast(chase)).__name__, App.TargetCameraMode_Cast(chase))
    for step in (Chase, ChangeModesInATurn, DropBesideAPlanet, RideAPath):
        yield from step(stage, camera, ship)

    # Saved after a drop, with a frustum of its own.
    ship.SetVelocity(App.NiPoint3(0, 2, 0))
    camera.SetFrustumValues(0.4, 1, 3000)
    Push(camera, 'DropAndWatch', Target=ship)
    yield 4
    open('dropped.txt', 'w').write(repr(Position(camera)))
    yield stage.SaveGame('dropped.sav')


def again(stage):
    yield 1
    yield stage.LoadGame('dropped.sav')
    yield 4
    camera = App.SpaceCamera_GetObject(None, 'Eye')
    stage.Log('the camera stays', repr(Position(camera)) == open('dropped.txt').read(),
              'half width %.1f' % camera.GetNiFrustum().m_fRight)
    rail = App.Waypoint_Cast(App.PlacementObject_GetObject(None, 'Rail 1'))
    stage.Log('the path is', rail.GetPrev().GetName(), rail.GetName(), rail.GetNext().GetName())
