"""The bridge's room: its view screen, its alerts, and what hits do to it."""
import App
import player

WITH_BRIDGE = True


def direct(director):
    for part, options in (('screen', {'tick': 0.25}), ('alerts', {'tick': 0.25}), ('reloaded', {'tick': 0.25}), ('hits', {'window': False}),
                          ('damage', {'tick': 0.125})):
        program = director.Start(part, options)
        yield program.HasEnded, 300.0
        if 'Traceback' in program.ReadOutput():
            director.Log('a script error was printed in', part)


def StartAlone(stage):
    """Nothing moves: there is no crew, and the screen is off."""
    yield from player.StartGame(stage)
    import LoadBridge
    import MissionLib
    MissionLib.StopScenes()
    yield 1
    stage.Keep(stage.TakePicture(), 'start')
    bridge = LoadBridge.GetSet()
    for crewman in bridge.GetClassObjectList(App.CT_CHARACTER):
        bridge.DeleteObjectFromSet(crewman.GetName())
    bridge.GetViewScreen().SetIsOn(0)
    App.ShipClass_GetObject(None, 'Oatsheaf').SetDeleteMe(1)     # or a subtitle announces her
    yield 2


def Order(level):
    import UIHelpers
    App.g_kEventManager.AddEvent(UIHelpers.CreateEvent(App.ET_SET_ALERT_LEVEL, App.Game_GetCurrentPlayer(), level))


def Brightness(picture):
    points = [(x, y) for x in range(0, picture.GetWidth(), 16) for y in range(0, picture.GetHeight(), 16)]
    return sum(picture.GetPixel(x, y)[1] for x, y in points) / len(points)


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

    Order(App.ShipClass.RED_ALERT)
    yield 2
    dark = stage.TakePicture()
    stage.Keep(dark, 'red')
    stage.Log('red alert is less than half as bright:', Brightness(dark) < Brightness(first) / 2)
    yield 4
    stage.Keep(stage.TakePicture(), 'red pulse')
    stage.Log('the red light pulses:', stage.TakePicture().CountDifferences(dark, 8) > 100000)
    yield stage.SaveGame('red.sav')


def reloaded(stage):
    yield 2
    yield stage.LoadGame('red.sav')
    yield 2
    stage.Log('still dark:', Brightness(stage.TakePicture()) < Brightness(stage.GetKept('green')) / 2)
    Order(App.ShipClass.GREEN_ALERT)
    yield 6
    stage.Keep(stage.TakePicture(), 'green again')
    stage.Log('pixels that differ from the first picture:', stage.TakePicture().CountDifferences(stage.GetKept('green'), 0))


def hits(stage):
    yield from player.StartGame(stage)
    import Bridge.bridgeeffects
    import LoadBridge
    ship, camera = App.Game_GetCurrentPlayer(), LoadBridge.GetCamera()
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

    stage.Log('the player takes the Oatsheaf')
    freighter = App.ShipClass_GetObject(None, 'Oatsheaf')
    App.Game_GetCurrentGame().SetPlayer(freighter)
    stage.ReportHit(ship, True, 0.6)
    stage.ReportHit(freighter, True, 0.5)
    yield 1


def damage(stage):
    yield from StartAlone(stage)
    import Bridge.bridgeeffects as effects
    import LoadBridge
    room, screen = LoadBridge.GetRoom(), LoadBridge.GetViewScreen()
    calm = stage.TakePicture()
    for Effect, emitter in ((effects.Sparks, 'guns sparks left'), (effects.Explosion, 'Glass Explosion'), (effects.Smoke, 'Guns Smoke')):
        name = Effect(room, emitter)
        yield 10 if Effect is effects.Smoke else 3
        picture = stage.TakePicture()
        stage.Keep(picture, name)
        stage.Log(name, 'shows:', picture.CountDifferences(calm, 12) > 300)
        yield 6

    screen.SetIsOn(1)
    screen.SetStaticVariation(0.4, 0.6)
    screen.SetStaticIsOn(1)
    yield 1
    stage.Keep(stage.TakePicture(), 'static')
