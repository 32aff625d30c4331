"""Every page and question of the menu at every screen size, with and without a game. The log lists what is wrong with them;
the pictures are kept among the results."""
import App

SIZES = ((640, 480), (800, 600), (1024, 768), (1280, 1024), (1600, 1200))
looks = []


def Look(stage, name, top=None):
    from MainMenu import Widgets
    dialog = Widgets.GetDialog()
    name = '%d %s' % (App.GraphicsModeInfo_GetCurrentMode().GetWidth(), name)
    yield 1
    stage.Keep(stage.TakePicture(), name)
    for fault in stage.FindInterfaceFaults(top or (dialog if dialog.IsVisible() else Widgets.GetOptionsWindow())):
        stage.Log(name + ':', fault)
    looks.append(name)


def LookAtPages(stage, *pages):
    from MainMenu import mainmenu
    for page in pages:
        mainmenu.SwitchMiddlePane(page)
        if page == 'Options':
            resolution = 'Resolution [%d x %d]' % SIZES[App.GraphicsModeInfo_GetCurrentMode().GetCurrentResolution()]
            mainmenu.Widgets.GetList(mainmenu.GetPage()).GetSubmenu(resolution).Open()
        yield from Look(stage, page or ('paused' if App.Game_GetCurrentGame() else 'start'))
        if page == 'Keys':
            window = mainmenu.Widgets.GetList(mainmenu.GetPage()).GetContainingWindow()
            window.Scroll(-1.0)
            yield from Look(stage, 'last keys')


def LookAtQuestions(stage):
    from MainMenu import Widgets
    from MainMenu.SavedGames import LONGEST_NAME
    dialog = Widgets.GetDialog()
    dialog.RunQuitDialog()
    yield from Look(stage, 'quit')
    for key in ('Change Res Help', 'Save Failed'):      # the longest ones
        Widgets.Ask(key, 'OK', None)
        yield from Look(stage, key)
    Widgets.Ask('Delete Prompt', 'OK', None, App.RKString('W' * LONGEST_NAME))
    yield from Look(stage, 'delete')
    dialog.Run(Widgets.Text('Failed to Load'), Widgets.Text('Failed to Load Text'), Widgets.Text('Exit Program'), None, None, None)
    yield from Look(stage, 'failed load')
    dialog.Cancel()


def LookAtLog(stage):
    import MissionLib
    top, log = App.TopWindow_GetTopWindow(), App.HXMissionLog_GetMissionLog()
    top.ToggleOptionsMenu()
    MissionLib.ShowMissionLog()
    yield from Look(stage, 'log', log)
    App.HXButton_Cast(log.GetLastChild()).SendActivationEvent()
    yield 1
    top.ToggleOptionsMenu()


def IsPlaying():
    game = App.Game_GetCurrentGame()
    return bool(game and game.GetCurrentEpisode() and game.GetCurrentEpisode().GetCurrentMission())


def play(stage):
    from MainMenu import mainmenu
    stage.PointAt(App.globals.g_kRootWindow, 0.97, 0.04)
    for size in SIZES:
        stage.ChangeScreen(*size)
        yield 1
        yield from LookAtPages(stage, None, 'Options', 'Keys', 'Load Game')

    stage.ChangeScreen(*SIZES[0])
    mainmenu.NewGame()
    yield IsPlaying, 60.0
    yield 3
    for i in range(30):
        App.HXMissionLog_GetMissionLog().AddLine(App.RKString('Harbour master: ' + 'Keep the lane lights burning. ' * (1 + i % 5)))
    App.TopWindow_GetTopWindow().ToggleOptionsMenu()
    for name in ('First round', 'W' * mainmenu.SavedGames.LONGEST_NAME):
        mainmenu.SavedGames.Save(name)
        yield 1
    for size in SIZES:
        stage.ChangeScreen(*size)
        yield 1
        yield from LookAtPages(stage, None, 'Save Game', 'Load Game')
        yield from LookAtQuestions(stage)
        yield from LookAtLog(stage)
    stage.Log('pictures checked:', len(looks))
