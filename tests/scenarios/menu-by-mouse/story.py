"""What a player sees who starts two games from the menu and then leaves the program. MenuByMouse.cpp moves the mouse, and
takes a screenshot at each line of the log."""
import App


def IsShown(window):
    return bool(App.TopWindow_GetTopWindow().FindMainWindow(window).IsVisible())


def IsPlaying():
    game = App.Game_GetCurrentGame()
    episode = game and game.GetCurrentEpisode()
    return bool(episode and episode.GetCurrentMission())


def Sees(stage, what, menu, game, question=False):
    """Logs it once the loading movie is over and the screen shows it."""
    yield lambda: (IsShown(App.MWT_OPTIONS), IsPlaying(), IsShown(App.MWT_MODAL_DIALOG)) == (menu, game, question), 60.0
    yield 2
    yield lambda: not stage.IsLoadingMovieShown(), 60.0
    yield 3
    stage.Log(what)


def play(stage):
    yield from Sees(stage, 'the menu', menu=True, game=False)
    yield from Sees(stage, 'a game', menu=False, game=True)
    yield lambda: IsShown(App.MWT_OPTIONS), 60.0
    yield 2
    time = App.g_kVeldanModule.GetGameTime()
    yield 3.0
    stage.Log('game time goes on by', App.g_kVeldanModule.GetGameTime() - time)
    yield from Sees(stage, 'the menu over the game', menu=True, game=True)
    yield lambda: App.g_kVeldanModule.GetGameTime() > time, 60.0
    yield from Sees(stage, 'the game goes on', menu=False, game=True)
    yield from Sees(stage, 'the menu again', menu=True, game=True)
    yield from Sees(stage, 'a question before the game ends', menu=True, game=True, question=True)
    yield from Sees(stage, 'the game is left', menu=True, game=False)
    yield from Sees(stage, 'a second game', menu=False, game=True)
    yield from Sees(stage, 'the menu over the second game', menu=True, game=True)
    stage.AllowEnd()
    yield from Sees(stage, 'a question', menu=True, game=True, question=True)
    yield 60.0
    stage.Log('nobody has ended the program')
