"""The bridge's room: its view screen, its alerts, and what hits do to it."""
import itertools

import App
import player

WITH_BRIDGE = True
SLOW = {'tick': 0.25}   # few frames
PARTS = {'screen': SLOW, 'alerts': SLOW, 'reloaded': SLOW, 'hits': {'window': False}, 'orders': SLOW,
         'gaze': dict(SLOW, window=False), 'voyage': dict(SLOW, window=False)}
SMALL_SCREEN = (640, 480)


def direct(director):
    for part, options in PARTS.items():
        program = director.Start(part, options)
        yield program.HasEnded, 300.0
        if 'Traceback' in program.ReadOutput():
            director.Log('a script error was printed in', part)


def StartAlone(stage):
    """Nothing moves: there is no crew, the screen is off, and the windows show nothing but stars."""
    stage.ChangeScreen(*SMALL_SCREEN)
    yield from player.StartGame(stage)
    import LoadBridge
    import MissionLib
    MissionLib.StopScenes()
    bridge = LoadBridge.GetSet()
    for crewman in bridge.GetClassObjectList(App.CT_CHARACTER):
        bridge.DeleteObjectFromSet(crewman.GetName())
    bridge.GetViewScreen().SetIsOn(0)
    MissionLib.Place(App.Game_GetCurrentPlayer(), (0.0, -5000.0, 0.0), (0.0, -1.0, 0.0))
    App.ShipClass_GetObject(None, 'Oatsheaf').SetDeleteMe(1)     # or a subtitle announces her
    yield 2


def Order(level):
    import UIHelpers
    App.g_kEventManager.AddEvent(UIHelpers.CreateEvent(App.ET_SET_ALERT_LEVEL, App.Game_GetCurrentPlayer(), level))


def Brightness(picture, channel=1):
    points = [(x, y) for x in range(0, picture.GetWidth(), 16) for y in range(0, picture.GetHeight(), 16)]
    return sum(picture.GetPixel(x, y)[channel] for x, y in points) / len(points)


def alerts(stage):
    yield from StartAlone(stage)
    first = stage.TakePicture()
    stage.Keep(first, 'green')
    for _ in range(10):
        for level in (App.ShipClass.RED_ALERT, App.ShipClass.GREEN_ALERT):
            Order(level)
            yield 2
    yield 4
    stage.Log('pixels changed by ten alerts:', stage.TakePicture().CountDifferences(first, 0))

    Order(App.ShipClass.YELLOW_ALERT)
    yield 6
    pulse = stage.TakePicture()
    stage.Keep(pulse, 'yellow pulse')
    red, green = (Brightness(pulse, channel) - Brightness(first, channel) for channel in range(2))
    stage.Log('yellow alert adds red light:', red > 5, 'and takes none away:', green > -0.5)

    Order(App.ShipClass.RED_ALERT)
    yield 2
    dark = stage.TakePicture()
    stage.Keep(dark, 'red')
    stage.Log('red alert is less than half as bright:', Brightness(dark) < Brightness(first) / 2)
    yield 4
    stage.Keep(stage.TakePicture(), 'red pulse')
    stage.Log('the red light pulses:', stage.TakePicture().CountDifferences(dark, 8) > 50000)
    yield stage.SaveGame('red.sav')


def reloaded(stage):
    stage.ChangeScreen(*SMALL_SCREEN)
    yield 2
    yield stage.LoadGame('red.sav')
    yield 2
    stage.Log('still dark:', Brightness(stage.TakePicture()) < Brightness(stage.GetKept('green')) / 2)
    Order(App.ShipClass.GREEN_ALERT)
    yield 6
    stage.Keep(stage.TakePicture(), 'green again')
    stage.Log('pixels that differ from the first picture:', stage.TakePicture().CountDifferences(stage.GetKept('green'), 0))
    yield from ShowDamage(stage)


def hits(stage):
    yield from player.StartGame(stage)
    import Bridge.bridgeeffects
    ship, camera = App.Game_GetCurrentPlayer(), Bridge.CaptainsEye.GetCamera()
    Bridge.bridgeeffects.DoHullDamage = lambda condition: stage.Log('    DoHullDamage(%.1f)' % condition)
    yield 1.0
    for condition in (0.9, 0.25, 0.2):
        stage.Log('a torpedo leaves', condition, 'of a shield')
        stage.ReportHit(ship, False, condition)
        yield 1
        stage.Log('    the camera shakes by', camera.GetShake())
    for condition in (0.9, 0.8, 0.7):
        stage.Log('a hit leaves', condition, 'of the hull')
        stage.ReportHit(ship, True, condition)
        yield 0.3
    yield 1.5
    stage.Log('the shake ends at the eye:', camera.GetShake(), camera.GetWorldLocation().z)

    engines = ship.GetWarpEngineSubsystem()
    for subsystem in (ship.GetHull(), engines.GetChildSubsystem(0), engines.GetChildSubsystem(1), ship.GetShields()):
        subsystem.SetConditionPercentage(0.1)
        yield 1
    for seconds in (0.5, 4.5):
        yield seconds
        stage.Log('the shields broke last - are they being mended:', ship.GetRepairSubsystem().IsBeingRepaired(ship.GetShields()))

    stage.Log('the player takes the Oatsheaf')
    freighter = App.ShipClass_GetObject(None, 'Oatsheaf')
    App.Game_GetCurrentGame().SetPlayer(freighter)
    stage.ReportHit(ship, True, 0.6)
    stage.ReportHit(freighter, True, 0.5)
    yield from WatchReactions(stage)


def WatchReactions(stage):
    import LoadBridge
    from Bridge import Officers
    room, asked = LoadBridge.GetRoom(), []
    for officer in map(Officers.Get, ('Helm', 'Tactical', 'Science')):
        location = officer.GetLocation()
        officer.ClearAnimations()   # of two with the same name, either may be found
        officer.SetLocationName(location)
        for word in ('HitStanding', 'HitHardStanding', 'ReactLeftStanding', 'ReactRightStanding', 'Fly'):
            name = officer.GetLocation() + word
            globals()[name] = lambda character, name=name: asked.append(name)
            officer.AddAnimation(name, 'story.' + name)
    yield 1.5
    for emitter in ('Guns Sparks Left', 'glass sparks right', 'Wheel Sparks', 'Guns Explosion', 'Guns Smoke', 'Nowhere', None):
        room.DoCrewReactions(emitter)
        stage.Log(emitter, '-', *asked)
        asked.clear()
    App.Game_GetCurrentPlayer().SetLifeTime(5.0)
    room.DoCrewReactions()
    stage.Log('on a dying ship -', *asked)


def ShowDamage(stage):
    import Bridge.bridgeeffects as effects
    import LoadBridge
    room, screen = LoadBridge.GetRoom(), LoadBridge.GetViewScreen()
    calm = stage.TakePicture()
    for Effect, emitter in ((effects.Sparks, 'guns sparks left'), (effects.Explosion, 'Glass Explosion'), (effects.Smoke, 'Guns Smoke')):
        name = Effect(room, emitter)
        yield 5 if Effect is effects.Smoke else 2
        picture = stage.TakePicture()
        stage.Keep(picture, name)
        stage.Log(name, 'shows:', picture.CountDifferences(calm, 12) > 200)
        yield 4

    screen.SetIsOn(1)
    screen.SetStaticVariation(0.4, 0.6)
    screen.SetStaticIsOn(1)
    yield 1
    noise = stage.TakePicture()
    stage.Keep(noise, 'static')
    yield 1
    stage.Log('the static moves:', stage.TakePicture().CountDifferences(noise, 12) > 10000)


def orders(stage):
    """As the player gives them, by keys and mouse."""
    yield from player.StartGame(stage)
    import LoadBridge
    import MissionLib
    from Bridge import CaptainsEye, Officers
    MissionLib.StopScenes()
    ship, episode, eye = App.Game_GetCurrentPlayer(), App.Game_GetCurrentGame().GetCurrentEpisode(), CaptainsEye.GetCamera()
    for goal in ('BoatSaved', 'ColdWickBeaten', 'BoatSaved'):
        episode.RegisterGoal(goal)
    episode.RemoveGoal('ColdWickBeaten')
    yield 1.0

    def LogView(when):
        menu = Officers.GetOpenMenu()
        stage.Log(when, '- menu:', menu and menu.GetName().GetCString(), 'zoomed:', eye.IsZoomed(), 'cursor:',
                  bool(App.globals.g_kRootWindow.GetMouseCursor().IsVisible()))

    LogView('at first')
    yield from player.Press(stage, App.KY_F3)
    LogView('F3')
    yield from player.Click(stage, 'Orders')
    stage.Log('goals:', [stage.FindText(text) is not None for text in ('Haul the boat aboard', 'Beat the Cold Wick')])
    yield from player.Click(stage, 'Haul the boat aboard')
    yield 1.0
    stage.Keep(stage.TakePicture(), 'goal')
    stage.Log('the goal is spoken:', stage.IsPlaying('BoatSavedAudio'))
    yield from player.Click(stage, 'Yellow alert')
    stage.Log('alert level:', ship.GetAlertLevel())
    yield from player.Press(stage, App.KY_F4)
    LogView('F4')
    yield 1.0
    stage.Keep(stage.TakePicture(), 'science')
    yield from player.Press(stage, App.KY_LEFT)
    LogView('left arrow')
    yield 1.25

    stage.MoveMouse(-130, 50)
    yield 1.0
    owner = App.CharacterClass_GetCurrentToolTipOwner()
    stage.Log('looking left shows the tooltip of', owner and owner.GetName())
    stage.Keep(stage.TakePicture(), 'tooltip')
    for size in ((640, 480), (1024, 768)):
        stage.ChangeScreen(*size)
        yield 1
        stage.Log('its texts fit at', size, App.HXStylizedWindow_Cast(owner.GetStatusBox()).GetScrollViewHeight() < 0)
    for dx in (0, 1, 0):
        stage.MoveMouse(dx, 0)
        yield 1.0 if dx else 5.0
        stage.Log('then it' if dx else 'after 5 s without a move it', 'shows:', owner.GetStatusBox().GetTop() == 0)
    for down in (True, False):
        stage.Button(0, down)
        yield 1
    LogView('click')
    yield from player.Press(stage, App.KY_SPACE, App.KY_F3, App.KY_SPACE)
    LogView('closed from outside')
    yield from player.Press(stage, App.KY_F)
    stage.Log('the fire key brings alert level', ship.GetAlertLevel())
    MissionLib.GetMission().GetEnemyGroup().RemoveAllNames()
    App.HXTargetMenu_GetTargetMenu().ClearPersistentTarget()
    ship.SetTarget(None)
    ship.SetAlertLevel(ship.GREEN_ALERT)
    yield from player.Press(stage, App.KY_F)
    stage.Log('without a target or an enemy', ship.GetAlertLevel())

    screen = LoadBridge.GetViewScreen()
    screen.SetMenu(Officers.FindMenu('Science'))
    screen.MenuUp()
    yield 1
    LogView("the screen's menu is up: %d" % screen.IsMenuUp())
    region = ship.GetContainingSet()
    region.CreateCamera(0, 0, 0, 0, 0, 0, 1, 'Remote')
    screen.SetRemoteCam(region.GetCamera('Remote'))
    region.DeleteCameraFromSet('Remote')
    yield 1
    stage.Log('without its camera the screen is on:', screen.IsOn())
    yield from player.Press(stage, App.KY_LEFT)
    LogView('left arrow, the screen shows ' + screen.GetRemoteCam().GetName())


def gaze(stage):
    """All along the crew. Who looks at the edge of an officer keeps the tooltip, although the officer breathes."""
    yield from player.StartGame(stage)
    import MissionLib
    MissionLib.StopScenes()
    stage.MoveMouse(-530, 15)
    found, lost = set(), 0
    for _ in range(40):
        stage.MoveMouse(25, 0)
        yield 1.0
        owners = []
        for _ in range(10):
            owner = App.CharacterClass_GetCurrentToolTipOwner()
            owners.append(owner and owner.GetName())
            yield 0.5
        found.update(owners)
        lost += sum(before not in (None, after) for before, after in itertools.pairwise(owners))
    stage.Log('tooltips of', *sorted(filter(None, found)), '- lost:', lost)


def voyage(stage):
    """The bridge through a load, a change of mission and the end of the game."""
    yield from player.StartGame(stage)
    import LoadBridge
    import MissionLib
    from Bridge import CaptainsEye, Officers

    def LogScreen(when):
        screen = LoadBridge.GetViewScreen()
        stage.Log(when, '- rendered:', App.g_kSetManager.GetRenderedSet().GetName(), 'screen on:', screen.IsOn(), 'shows:',
                  screen.GetRemoteCam().GetContainingSet().GetName())

    MissionLib.StopScenes()
    Officers.Get('XO').MenuUp()
    yield 1.0
    handlers = stage.CountLiving()['broadcast handlers']
    yield stage.SaveGame('talk.sav')
    yield stage.LoadGame('talk.sav')
    LogScreen('loaded')
    stage.Log('more handlers:', stage.CountLiving()['broadcast handlers'] - handlers, 'her menu is up:', Officers.Get('XO').IsMenuUp())
    stage.ReportHit(App.Game_GetCurrentPlayer(), True, 0.4)
    yield 2
    stage.Log('a hit shakes the room:', CaptainsEye.GetCamera().GetShake() > 0, 'alert level:', App.Game_GetCurrentPlayer().GetAlertLevel())

    App.Game_GetCurrentGame().GetCurrentEpisode().LoadMission('Lamplight.Episode1.Mission2.Mission2')
    yield 8
    LogScreen('next mission')
    App.Game_GetCurrentGame().Terminate()
    yield 2
    stage.Log('after the game the bridge is', LoadBridge.GetSet())
