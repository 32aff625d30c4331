"""The built-in preprocessors choose targets, avoid obstacles and share out power."""
import App

TICKS = 32  # per second


def direct(director):
    for part in ('choose', 'resume', 'avoid', 'manage_power'):
        program = director.Start(part, {'window': False})
        yield program.HasEnded, 300.0
        if 'Traceback' in program.ReadOutput():
            director.Log(part, 'printed an error')


def Lane():
    if not App.g_kSetManager.GetSet('Lane'):
        App.g_kSetManager.DeleteAllSets()  # so that this one is updated in every frame
        App.g_kSetManager.AddSet(App.SetClass_Create(), 'Lane')
        App.g_kSetManager.GetSet('Lane').SetProximityManagerActive(1)
    return App.g_kSetManager.GetSet('Lane')


def Ship(name):
    return App.ShipClass_GetObject(None, name)


def Place(thing, x, y):
    thing.SetTranslateXYZ(x, y, 0)
    thing.UpdateNodeOnly()
    return thing


def AddShip(shipClass, name, x, y):
    import loadspacehelper
    return Place(loadspacehelper.CreateShip(shipClass, Lane(), name), x, y)


def AddBall(name, radius, x, y):
    ball = App.ObjectClass_Create(App.g_kModelManager.CloneModel('data/Models/Planets/Sedge/Sedge.NIF'))
    Lane().AddObjectToSet(ball, name)
    ball.UpdateNodeOnly()
    ball.SetScale(radius / ball.GetRadius())
    return Place(ball, x, y)


def Distance(one, other):
    offset = other.GetWorldLocation()
    offset.Subtract(one.GetWorldLocation())
    return offset.Length()


# -- SelectTarget ---------------------------------------------------------------------------------------------------------

def LogTarget(stage, title):
    import Errands
    target = Ship('Candlewether').GetTarget()
    stage.Log(title + ':', target and target.GetName(), 'told', Errands.told)
    Errands.told.clear()


def choose(stage):
    import Errands
    from AI import Preprocessors
    ship = AddShip('Lampwright', 'Candlewether', 0, 0)
    AddShip('Snuffer', 'Snuffer 1', 0, 60)
    AddShip('Snuffer', 'Snuffer 2', 30, 0)
    group = App.ObjectGroupWithInfo()
    for name in ('Candlewether', 'Snuffer 2', 'Snuffer 1'):
        group.AddName(name)
    settings = Preprocessors.SelectTarget(group)
    settings.bIgnoreSensors, settings.fPriorityFactor = 1, 1.0
    node = Preprocessors.Wrap(settings, Errands.Leaf(ship, Errands.Listen))
    scriptedID = node.GetID()
    stage.Log('replaced by', ship.SetAI(node) != scriptedID and type(ship.GetAI().GetPreprocessingInstance()).__name__)
    del group, settings  # the node keeps the group alive
    yield 3
    LogTarget(stage, 'ahead beats nearer')
    yield stage.SaveGame('choice.sav')

    first, second = (Lane().RemoveObjectFromSet(name) for name in ('Snuffer 1', 'Snuffer 2'))
    yield 2
    LogTarget(stage, 'both have left')
    yield 10.0
    Lane().AddObjectToSet(second, 'Snuffer 2')
    yield 2
    LogTarget(stage, 'one returns')
    Lane().AddObjectToSet(first, 'Snuffer 1')
    yield 2
    LogTarget(stage, 'the other returns')

    Place(first, 0, -60)
    yield 4.0
    LogTarget(stage, '4 s after it has moved astern')
    yield 1.25
    LogTarget(stage, 'after 5 s')

    for title, targetGroup in (('missing', None), ('a text', 'Snuffers'), ('deleted', App.ObjectGroup())):
        ship.SetAI(Preprocessors.Wrap(Preprocessors.SelectTarget(targetGroup), Errands.Leaf(ship, Errands.Listen)), 0)
        if title == 'deleted':
            targetGroup.AddName('Snuffer 1')
            App.delete_ObjectGroup(targetGroup)
        yield 3
        LogTarget(stage, 'the group is ' + title)
    yield stage.SaveGame('no group.sav')


def resume(stage):
    yield stage.LoadGame('no group.sav')
    yield stage.LoadGame('choice.sav')
    yield 2
    LogTarget(stage, 'loaded')
    Lane().DeleteObjectFromSet('Snuffer 1')
    yield 2
    LogTarget(stage, 'the target is deleted')


# -- AvoidObstacles -------------------------------------------------------------------------------------------------------

def avoid(stage):
    import Errands
    from AI import Preprocessors
    ball, goal = AddBall('Ball', 30, 0, 200), AddBall('Goal', 0.1, 0, 400)
    for isCareful in (False, True):
        ship = AddShip('Lampwright', 'Candlewether', 0, 0)
        engines = ship.GetImpulseEngineSubsystem()
        tree = Errands.Leaf(ship, Errands.FlyBlindly)
        tree.CallExternalFunction('SetTarget', 'Goal')
        ship.SetAI(Preprocessors.Wrap(Preprocessors.AvoidObstacles(), tree) if isCareful else tree)
        start, gap, power = stage.GetTick(), 999.0, 0.0
        while Distance(ship, goal) > 20 and stage.GetTick() - start < 200 * TICKS:
            yield 4
            gap = min(gap, Distance(ship, ball) - 30 - ship.GetRadius())
            power = max(power, engines.GetPowerPercentageWanted())
        seconds = (stage.GetTick() - start) / TICKS
        stage.Log('avoiding' if isCareful else 'blind', 'arrives after %d to %d s' % (seconds // 20 * 20, seconds // 20 * 20 + 20),
                  'clear of the ball', gap >= ship.GetRadius(), 'engines up to', power)
        Lane().DeleteObjectFromSet('Candlewether')
        yield 1

    ship = AddShip('Lampwright', 'Candlewether', 0, 165)
    choice = App.PriorityListAI_Create(ship, 'choice')
    choice.AddAI(Preprocessors.Wrap(Preprocessors.AvoidObstacles(), Errands.Leaf(ship, Errands.Listen)), 2)
    ship.SetAI(choice)
    yield 4
    boosted = ship.GetImpulseEngineSubsystem().GetPowerPercentageWanted()
    choice.AddAI(Errands.Leaf(ship, Errands.Listen), 1)
    yield 1
    stage.Log('engines at', boosted, 'until another branch takes over, then at',
              ship.GetImpulseEngineSubsystem().GetPowerPercentageWanted())


# -- ManagePower ----------------------------------------------------------------------------------------------------------

def manage_power(stage):
    import Errands
    from AI import Preprocessors
    ship = AddShip('Snuffer', 'Snuffer 1', 0, 0)

    def LogPower(title):
        stage.Log(title, *('%.2f' % system.GetPowerPercentageWanted()
                           for system in (ship.GetImpulseEngineSubsystem(), ship.GetSensorSubsystem())))

    ship.SetAI(Preprocessors.Wrap(Preprocessors.ManagePower(), Errands.Leaf(ship, Errands.Listen)))
    yield 3
    LogPower('engines and sensors with a full battery:')
    ship.GetPowerSubsystem().SetMainBatteryPower(0.0)
    yield 2.5
    LogPower('2.5 s after it is drained:')
    yield 0.75
    engines, sensors = ship.GetImpulseEngineSubsystem(), ship.GetSensorSubsystem()
    stage.Log('after 3 s both are throttled', engines.GetPowerPercentageWanted() < 0.5, 'and the sensors get',
              '%.2f' % (sensors.GetPowerPercentageWanted() * sensors.GetNormalPowerWanted() /
                        (engines.GetPowerPercentageWanted() * engines.GetNormalPowerWanted())), 'of what the engines get')
