"""The map and the helm, used from the bridge."""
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


def play(stage):
    yield from player.StartGame(stage)
    yield 2
    player.StopScenes()
    for step in ('the map opens', 'and closes'):
        yield from player.Press(stage, App.KY_M)
        stage.Log(step, '-', View())

    yield from player.Press(stage, App.KY_F1)
    App.HXTopLevelMenu_GetOpenMenu().AddPythonFuncHandlerForInstance(App.ET_SET_COURSE, 'story.Heard')
    for words in ('Set course', 'Quenchwater', 'Set course', 'Quenchwater', 'Warp'):
        yield from player.Click(stage, words)
    stage.Log('the helm heard of', g_courses)
    ship = App.Game_GetCurrentPlayer()
    yield lambda: ship.GetContainingSet().GetName() == 'Quenchwater1', 60.0
    yield 4.0
    stage.Log('arrived -', View(), '- the button is on:', App.SortedRegionMenu_GetWarpButton().IsEnabled())
