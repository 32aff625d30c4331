"""The map and the helm, used from the bridge. Whatever the captain opens and closes, he looks where he did before."""
import App
import player

WITH_BRIDGE = True


def direct(director):
    program = director.Start('play', {'tick': 1 / 8, 'window': False})
    yield program.HasEnded, 300.0
    director.Log('printed', [line for line in program.ReadOutput().splitlines() if 'Error' in line])


def View():
    return 'shown: %s, the bridge view is up: %d' % (App.g_kSetManager.GetRenderedSet().GetName(),
                                                     App.TopWindow_GetTopWindow().IsBridgeVisible())


def Heard(menu, event):
    g_courses.append(App.SortedRegionMenu_Cast(event.GetSource()).GetRegionName())
    menu.CallNextHandler(event)


g_courses = []


def WalkThroughMenu(stage):
    """Over the disabled row to the last one, which opens, down to its end, and one row up."""
    yield from player.Press(stage, App.KY_F1)
    rows = []
    for key in [App.KY_DOWN] * 4 + [App.KY_RETURN] + [App.KY_DOWN] * 2 + [App.KY_UP]:
        yield from player.Press(stage, key)
        focus = App.g_kRootWindow.GetTrueFocus()
        rows.append((App.HXButton_Cast(focus) or App.HXMenu_Cast(focus)).GetName().GetCString())
    stage.Log('the arrow keys lead to', rows)
    yield from player.Press(stage, App.KY_F1)


def CloseLog(stage):
    """A hand on the mouse is never quite still."""
    for target in ('Log', 'Close'):
        yield from player.Click(stage, target)
        stage.MoveMouse(3, 2)
        yield 2


def LookAside(stage):
    from Bridge import CaptainsEye
    yield 1.0
    stage.MoveMouse(150, 30)
    yield 2
    before = CaptainsEye.GetCamera().GetWorldForward()
    stage.Log('the mouse turns the head:', '%.2f %.2f %.2f' % (before.x, before.y, before.z))
    for name, keys in (('the helm', (App.KY_F1, App.KY_F1)), ('the log', (App.KY_F3,)),
                       ('science, engineering and the map', (App.KY_F4, App.KY_F5, App.KY_M, App.KY_M))):
        for key in keys:
            yield from player.Press(stage, key)
            yield 0.5
        if name == 'the log':
            yield from CloseLog(stage)
        yield 3.0
        stage.Log('after', name, 'he looks there again:', CaptainsEye.GetCamera().GetWorldForward().Dot(before) > 0.9999)
    yield from player.Press(stage, App.KY_SPACE, App.KY_SPACE)
    yield 1.0
    stage.Log('after the view from outside he looks ahead:', CaptainsEye.GetCamera().GetWorldForward().y < -0.9999)


def play(stage):
    yield from player.StartGame(stage)
    yield 2
    player.StopScenes()
    for step in ('the map opens', 'and closes'):
        yield from player.Press(stage, App.KY_M)
        stage.Log(step, '-', View())

    yield from WalkThroughMenu(stage)
    yield from LookAside(stage)
    yield from player.Press(stage, App.KY_F1)
    App.HXTopLevelMenu_GetOpenMenu().AddPythonFuncHandlerForInstance(App.ET_SET_COURSE, 'story.Heard')
    for words in ('Set course', 'Quenchwater', 'Set course', 'Quenchwater', 'Warp'):
        yield from player.Click(stage, words)
        if words == 'Set course':
            stage.Log('the menu of the course opens at', App.HXMenu_Cast(App.g_kRootWindow.GetTrueFocus()).GetName().GetCString())
    stage.Log('the helm heard of', g_courses)
    ship = App.Game_GetCurrentPlayer()
    size = ship.GetRadius()
    yield lambda: ship.GetContainingSet().GetName() == 'Quenchwater1', 60.0
    yield 2
    eye = App.Game_GetCurrentGame().GetPlayerCamera().GetWorldLocation()
    eye.Subtract(ship.GetWorldLocation())
    stage.Log('stretched by the warp: %.1f times her size - and not seen on her own view screen:' % (ship.GetRadius() / size),
              eye.Length() > ship.GetRadius())
    yield 4.0
    stage.Log('arrived -', View(), '- the button is on:', App.SortedRegionMenu_GetWarpButton().IsEnabled())
