"""The built-in preprocessors choose targets, fire, avoid obstacles and share out power."""
import App

TICKS = 32  # per second


def direct(director):
    for part in ('choose', 'resume', 'duel', 'duel_resumed', 'wrong_types', 'torpedoes_ready', 'avoid', 'manage_power'):
        program = director.Start(part, {'window': False, 'folder': 'shared'})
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
    other = Lane().RemoveObjectFromSet('Snuffer 2')
    yield 2
    LogTarget(stage, 'the other leaves')
    Lane().AddObjectToSet(other, 'Snuffer 2')
    yield 2
    LogTarget(stage, 'and returns')


# -- SelectTarget around FireScript ---------------------------------------------------------------------------------------

def Within(stage, title, ticks, isSo):
    for _ in range(ticks):
        yield 1
        if isSo():
            break
    stage.Log(title + ':', bool(isSo()))


def Targets(name):
    return lambda: (Ship('Candlewether').GetTarget() and Ship('Candlewether').GetTarget().GetName()) == name


def ShootBolt(shooter, damage):
    """From close by, at the Candlewether's hull."""
    start = App.RKPoint3()
    start.SetXYZ(3, -0.5, 0)
    bolt = App.Torpedo_Create('Tactical.Projectiles.Cinder', start)
    bolt.SetParent(Ship(shooter).GetObjID())
    bolt.SetDamage(damage)
    bolt.SetVelocity(App.NiPoint3(-40, 0, 0))
    bolt.UpdateNodeOnly()
    Ship(shooter).GetContainingSet().AddObjectToSet(bolt, None)


def duel(stage):
    import MissionLib
    from AI import Preprocessors
    yield 1
    App.Game_Create('Duel')
    yield lambda: Ship('Oatsheaf'), 5.0
    ship, first, second = map(Ship, ('Candlewether', 'Snuffer 1', 'Snuffer 2'))
    torpedoes, shortly = ship.GetTorpedoSystem(), int(0.3 * TICKS)
    select = Preprocessors.SelectTarget(MissionLib.GetMission().GetEnemyGroup())
    select.bIgnoreSensors = 1
    stay = App.PlainAI_Create(ship, 'Stay')
    stay.SetScriptModule('Stay')
    ship.SetAI(Preprocessors.Wrap(select, Preprocessors.Wrap(Preprocessors.FireScript([torpedoes], 200), stay)))
    yield from Within(stage, 'the first torpedo within 1 s', TICKS, lambda: torpedoes.GetNumReady() < 2)
    stage.Log('the target is', ship.GetTarget().GetName())

    for title, thing, y, fires in (('a friend in the way: stops', Ship('Oatsheaf'), 30, False),
                                   ('the friend has gone: fires', Ship('Oatsheaf'), -900, True),
                                   ('the target at 201: stops', first, 201, False), ('at 199: fires', first, 199, True)):
        Place(thing, 0, y)
        yield from Within(stage, title, shortly, lambda: torpedoes.IsTryingToFire() == fires)
    Place(first, 0, 60)
    yield stage.SaveGame('duel.sav')

    ShootBolt('Snuffer 2', 600)
    yield from Within(stage, 'turns on its attacker within 5.1 s', int(5.1 * TICKS), Targets('Snuffer 2'))
    second.GetCloakingSubsystem().InstantCloak()
    yield from Within(stage, 'that cloaks: the other within two ticks', 2, Targets('Snuffer 1'))
    second.GetCloakingSubsystem().InstantDecloak()
    yield from Within(stage, 'it decloaks: back within two ticks', 2, Targets('Snuffer 2'))

    region = ship.GetContainingSet()
    for name in ('Snuffer 1', 'Snuffer 2'):
        region.RemoveObjectFromSet(name)
    yield 10.0
    stage.Log('both have left: target', ship.GetTarget(), 'firing', bool(torpedoes.IsTryingToFire()))
    region.AddObjectToSet(first, 'Snuffer 1')
    yield from Within(stage, 'one returns: chosen within two ticks', 2, Targets('Snuffer 1'))
    yield from Within(stage, 'and fired at', shortly, torpedoes.IsTryingToFire)
    region.AddObjectToSet(second, 'Snuffer 2')


def duel_resumed(stage):
    """Snuffer 1 leads by 0.5, which is worth 250 points of damage. Snuffer 2 is abeam, where torpedoes wait for the bow."""
    yield 1
    yield stage.LoadGame('duel.sav')
    for title in ('a hit of 200 counts once', 'a second one tips the scales'):
        ShootBolt('Snuffer 2', 200)
        yield 5.5
        ship = Ship('Candlewether')
        stage.Log(title + ':', ship.GetTarget().GetName(), 'firing', bool(ship.GetTorpedoSystem().IsTryingToFire()))


def wrong_types(stage):
    import Errands
    from AI import Preprocessors
    ship = AddShip('Lampwright', 'Candlewether', 0, 0)
    AddShip('Snuffer', 'Snuffer 1', 0, 100)
    for wrong in ('text', 7, [None, 'x', (1,), ('a', 'b'), ship], {}):
        settings = Preprocessors.FireScript([], 0)
        vars(settings).update(dict.fromkeys(vars(settings), wrong), sTarget='Snuffer 1')
        leaf = Errands.Leaf(ship, Errands.FlyBlindly)
        leaf.CallExternalFunction('SetTarget', 'Snuffer 1')
        ship.CompleteStop()
        ship.SetAI(Preprocessors.Wrap(settings, leaf), 0)
        yield 1.0
        stage.Log('every setting a', type(wrong).__name__, '- flies on:', ship.GetImpulse() == 1,
                  'weapons:', ship.GetAI().GetPreprocessingInstance().GetWeapons())


# -- ConditionTorpsReady --------------------------------------------------------------------------------------------------

def torpedoes_ready(stage):
    AddShip('Lampwright', 'Candlewether', 0, 0)

    def Create(*arguments):
        return App.ConditionScript_Create('Conditions.ConditionTorpsReady', 'ConditionTorpsReady', *arguments)

    def Direction(x, y):
        direction = App.RKPoint3()
        direction.SetXYZ(x, y, 0)
        return direction

    for title, arguments in (('45 degrees off', ('Candlewether', Direction(0.707, 0.707))),
                             ('55 degrees off', ('Candlewether', Direction(0.819, 0.574))),
                             ('no direction', ('Candlewether',)), ('no such ship', ('Nobody', Direction(0, 1))),
                             ('no point', ('Candlewether', 'ahead')), ('no name', ())):
        condition = Create(*arguments)
        stage.Log(title + ':', type(condition).__name__, condition.GetStatus())
        App.delete_RKCondition(condition)

    conditionID = Create('Candlewether', Direction(0, 1)).GetObjID()
    yield stage.SaveGame('ready.sav')
    yield stage.LoadGame('ready.sav')
    condition = App.RKCondition_Cast(App.RKObject_GetRKObjectPtr(conditionID))
    system = Ship('Candlewether').GetTorpedoSystem()

    def LogStatus(title):
        yield 2
        stage.Log(title + ':', system.GetNumReady(), 'ready, the condition is', condition.GetStatus())

    for title, tube in zip(('one of two is fired', 'the last is fired'), system.GetChildSubsystems()):
        yield 1.0
        tube.FireDumb(0, 0)
        yield from LogStatus(title)
    yield system.GetNumReady, 9.0
    yield from LogStatus('the first is reloaded')
    for title, share in (('the system is disabled', 0.1), ('and repaired', 1.0)):
        system.SetConditionPercentage(share)
        yield from LogStatus(title)
    App.delete_RKCondition(condition)


# -- AvoidObstacles -------------------------------------------------------------------------------------------------------

def avoid(stage):
    import Errands
    from AI import Preprocessors
    goal = AddBall('Goal', 0.1, 0, 400)
    Lane().GetProximityManager().RemoveObject(goal)     # it is only a point
    for isCareful, radius in ((False, 25), (True, 10), (True, 25), (True, 60)):
        ball = AddBall('Ball', radius, 0, 200)
        ship = AddShip('Lampwright', 'Candlewether', 0, 0)
        engines = ship.GetImpulseEngineSubsystem()
        tree = Errands.Leaf(ship, Errands.FlyBlindly)
        tree.CallExternalFunction('SetTarget', 'Goal')
        ship.SetAI(Preprocessors.Wrap(Preprocessors.AvoidObstacles(), tree) if isCareful else tree)
        start, gap, power = stage.GetTick(), 999.0, 0.0
        while Distance(ship, goal) > 20 and stage.GetTick() - start < 200 * TICKS:
            yield 4
            gap = min(gap, Distance(ship, ball) - radius - ship.GetRadius())
            power = max(power, engines.GetPowerPercentageWanted())
        seconds = (stage.GetTick() - start) / TICKS
        stage.Log('avoiding' if isCareful else 'blind', 'past a ball of radius %d:' % radius, 'arrives within 70 s', seconds <= 70,
                  '- clear of the ball', gap > 1, '- engines up to', power)
        print('arrived after %.1f s, %.1f clear' % (seconds, gap))
        for thing in ('Candlewether', 'Ball'):
            Lane().DeleteObjectFromSet(thing)
        yield 1

    AddBall('Ball', 30, 0, 200)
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
