"""In the cinematic view the camera rides behind a torpedo to its hit, also when the game is saved and loaded on the way."""
import sys

import App
from player import Press


def Mode():
    return App.Game_GetCurrentGame().GetPlayerCamera().GetCurrentCameraMode()


def Distance(one, other):
    offset = one.GetWorldLocation()
    offset.Subtract(other.GetWorldLocation())
    return offset.Length()


def Watch(stage):
    camera = App.Game_GetCurrentGame().GetPlayerCamera()
    while torpedo := Mode().GetAttrIDObject('MainTorp'):
        behind, hit = Distance(camera, torpedo), Distance(torpedo, App.Game_GetCurrentPlayer().GetTarget()) < 5
        yield 1
    start, position = App.g_kVeldanModule.GetGameTime(), camera.GetWorldLocation()
    while Mode().GetName() == 'TorpCam':
        drift = camera.GetWorldLocation()
        drift.Subtract(position)
        yield 1
    stage.Log('%.1f behind; hit: %s; held for %.1f s, drift %.2f; then %s' % (
        behind, hit, App.g_kVeldanModule.GetGameTime() - start, drift.Length(), Mode().GetName()))


def play(stage):
    from MainMenu import mainmenu
    mainmenu.NewGame()
    yield App.Game_GetCurrentPlayer, 30.0
    missions, player = sys.modules['MissionLib'], App.Game_GetCurrentPlayer()
    missions.StopScenes()
    missions.Place(player, (0.0, 0.0, 900.0), (0.0, 1.0, 0.0))
    missions.PlaceShip(player.GetContainingSet(), 'Chandler', 'Mark', (0.0, 90.0, 900.0))
    player.SetAlertLevel(App.ShipClass.RED_ALERT)
    yield 1.0
    player.SetTarget('Mark')
    yield from Press(stage, App.KY_K, App.KY_NUMPAD4)
    stage.Log('before the shot:', Mode().GetName())
    stage.Key(App.KY_X, True)
    yield lambda: Mode().GetName() == 'TorpCam', 10.0
    stage.Key(App.KY_X, False)
    yield 0.5
    yield stage.SaveGame('flight.sav')
    yield from Watch(stage)
    yield stage.LoadGame('flight.sav')
    yield from Watch(stage)
    yield from Press(stage, App.KY_X)
    stage.Key(App.KY_X, True)
    yield lambda: Mode().GetName() == 'TorpCam', 20.0
    stage.Log('the loaded mode follows the next shot')


def direct(director):
    yield director.Start('play', {'window': False}).HasEnded, 300.0
