"""What a player sees who starts two games from the menu and then leaves the program. The hand is in MenuByMouse.cpp."""
import App
import MainMenu.mainmenu


def IsMenuOpen():
    return bool(App.TopWindow_GetTopWindow().FindMainWindow(App.MWT_OPTIONS).IsVisible())


def IsPlaying():
    game = App.Game_GetCurrentGame()
    episode = game and game.GetCurrentEpisode()
    return bool(episode and episode.GetCurrentMission())


def Sees(menu, game):
    return lambda: (IsMenuOpen(), IsPlaying()) == (menu, game), 60.0


def play(stage):
    yield Sees(menu=True, game=False)
    stage.Log('the menu')
    yield Sees(menu=False, game=True)
    stage.Log('a game')
    yield Sees(menu=True, game=True)
    yield 2
    time = App.g_kVeldanModule.GetGameTime()
    yield 3.0
    stage.Log('game time goes on by', App.g_kVeldanModule.GetGameTime() - time)
    stage.Log('the menu over the game')
    yield Sees(menu=False, game=True)
    yield lambda: App.g_kVeldanModule.GetGameTime() > time, 60.0
    stage.Log('the game goes on')
    yield Sees(menu=True, game=True)
    stage.Log('the menu again')
    yield Sees(menu=True, game=False)
    stage.Log('the game is left')
    yield Sees(menu=False, game=True)
    stage.Log('a second game')
    yield Sees(menu=True, game=True)
    stage.Log('the menu over the second game')
    yield lambda: MainMenu.mainmenu.Find(MainMenu.mainmenu.g_iQuestion) is not None, 60.0
    stage.AllowEnd()
    stage.Log('a question')
    yield 60.0
    stage.Log('nobody has ended the program')
