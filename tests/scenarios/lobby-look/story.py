"""The lobby's pages and the screens of a match at every screen size. The log lists what is wrong with them; the pictures are
kept among the results."""
import socket

import App

SIZES = ((640, 480), (800, 600), (1024, 768), (1280, 1024), (1600, 1200))
REPLIES = (rb'\hostname\Night watch\missionscript\Multiplayer.Episode.Mission2.Mission2\mapname\Keep the Light\numplayers\2'
           rb'\maxplayers\16\timelimit\10\fraglimit\300\system\Quenchwater1\player_0\Adda\player_1\%s\final\\' % (b'W' * 40),
           rb'\hostname\*%s\mapname\%s\numplayers\2000000000\maxplayers\16\final\\' % (b'W' * 200, b'M' * 200))
looks = []


def Look(stage, name):
    from Multiplayer.Lobby import Pieces
    name = '%d %s' % (App.GraphicsModeInfo_GetCurrentMode().GetWidth(), name)
    yield 1
    stage.Keep(stage.TakePicture(), name)
    for fault in stage.FindInterfaceFaults(Pieces.GetLobby()):
        stage.Log(name + ':', fault)
    looks.append(name)


def FindServers(stage):
    """The three seconds of the search pass in one tick, which spares drawing them."""
    from Multiplayer.Lobby import Browser
    servers = [socket.socket(type=socket.SOCK_DGRAM | socket.SOCK_NONBLOCK) for reply in REPLIES]
    for i, server in enumerate(servers):
        server.bind(('', 22102 + i))
    Browser.Search('0')
    for tick in range(8):
        yield 1
        for server, reply in zip(servers, REPLIES):
            try:
                server.sendto(reply, server.recvfrom(1500)[1])
            except BlockingIOError:
                pass
        if tick == 2:
            stage.Sleep(3.0)
    for server in servers:
        server.close()
    App.HXButton_Cast(Browser.Find('GamesNameMenu').GetFirstChild()).SendActivationEvent()


def play(stage):
    from Multiplayer import MissionMenusShared, MultiplayerMenus
    from Multiplayer.Lobby import MatchScreens, Pieces
    stage.PointAt(App.globals.g_kRootWindow, 0.97, 0.04)
    for option, text in (('Player Name', 'Maren'), ('Password', 'lantern'), ('Direct Join Address', '')):
        App.g_kConfigMapping.SetStringValue(Pieces.SECTION, option, text)
    MultiplayerMenus.Open()
    for size in SIZES:
        stage.ChangeScreen(*size)
        yield 1
        for page in MultiplayerMenus.PAGES:
            MultiplayerMenus.ShowPage(page)
            if page == 'JoinMenu':
                yield from FindServers(stage)
            yield from Look(stage, page)
        MultiplayerMenus.JoinDirectly()
        yield from Look(stage, 'status')

    stage.ChangeScreen(*SIZES[0])
    App.g_kVarManager.SetStringVariable('Multiplayer', 'Mission', 'Multiplayer.Episode.Mission2.Mission2')
    MissionMenusShared.g_iTimeLimit = 10
    MultiplayerMenus.Host()
    yield lambda: stage.FindText('Choose a ship'), 20.0
    for size in SIZES:
        stage.ChangeScreen(*size)
        yield 1
        for show in (MatchScreens.ShowShipChoice, MatchScreens.ShowResult):
            show(None, None)
            yield from Look(stage, show.__name__)
    stage.Log('pictures checked:', len(looks))


def direct(director):
    director.Start('play', {'address': '127.0.0.3'})
    yield 1
