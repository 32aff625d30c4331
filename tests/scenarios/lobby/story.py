"""A player looks for a match, nearby and through the listing service. There is a real host, and a made-up server that lies."""
import socket
import struct

import App
from player import Click, Press, Type

LISTED_PORT, HEARTBEAT_PORT, LIST_PORT = 22102, 27900, 28900
GREETING = rb'\basic\\secure\ABCDEF'
MADE_UP_REPLY = (rb'\hostname\*Locked / up\missionscript\os\mapname\Nothing\numplayers\2000000000\maxplayers\16\timelimit\5'
                 rb'\fraglimit\-2\system\Elsewhere\player_0\First\player_127\Last\player_128\Too many\hostid\7\final\\queryid\2.1')


def Listen(kind, port):
    listener = socket.socket(type=kind | socket.SOCK_NONBLOCK)
    listener.bind(('', port))
    return listener


def Poll(receive, *arguments):
    try:
        return receive(*arguments)
    except BlockingIOError:
        return None


def Accept(listener):
    while not (caller := Poll(listener.accept)):
        yield 1
    return caller[0]


def IsOver(stage):
    return stage.HasLogged('player: done')


def madeup(stage):
    """It answers twice, like a host whom the player reaches by two networks. Somebody else has copied its number, and also
    answers from a port that nobody has asked."""
    with (Listen(socket.SOCK_DGRAM, LISTED_PORT) as server, Listen(socket.SOCK_DGRAM, LISTED_PORT + 1) as again,
          Listen(socket.SOCK_DGRAM, LISTED_PORT + 2) as copier, Listen(socket.SOCK_DGRAM, 0) as unasked):
        copy, other = (MADE_UP_REPLY.replace(b'Locked / up', name) for name in (b'Copied', b'Unasked'))
        while not IsOver(stage):
            for place, reply in (server, MADE_UP_REPLY), (again, MADE_UP_REPLY), (copier, copy), (unasked, other):
                if query := Poll(place.recvfrom, 1500):
                    place.sendto(reply, query[1])
                    unasked.sendto(other, query[1])
            yield 1


def service(stage):
    """Lists what has sent a heartbeat, and the made-up server twice. The second caller gets no greeting, the third a list
    without an end."""
    with Listen(socket.SOCK_DGRAM, HEARTBEAT_PORT) as heartbeats, Listen(socket.SOCK_STREAM, LIST_PORT) as callers:
        callers.listen()
        while not (heartbeat := Poll(heartbeats.recvfrom, 1500)):
            yield 1
        stage.Log(heartbeat[0].decode())
        with (yield from Accept(callers)) as line:
            line.sendall(GREETING)
            yield 4
            stage.Log(line.recv(1500).decode())
            servers = (('127.0.0.1', LISTED_PORT), heartbeat[1], ('127.0.0.1', LISTED_PORT))
            for byte in b''.join(socket.inet_aton(host) + struct.pack('>H', port) for host, port in servers) + b'\\final\\':
                line.sendall(bytes([byte]))
                yield 2
        with (yield from Accept(callers)), (yield from Accept(callers)) as line:
            line.sendall(GREETING)
            yield 4
            line.sendall(b''.join(struct.pack('>IH', 0x7F010000 + i, LISTED_PORT) for i in range(5000)))
            yield lambda: stage.HasLogged('player: a list without an end is cut'), 60.0
        while not (heartbeat := Poll(heartbeats.recvfrom, 1500)):
            yield 1
        stage.Log(heartbeat[0].decode())


def host(stage):
    from Multiplayer import MultiplayerMenus
    App.g_kConfigMapping.SetStringValue('Multiplayer Options', 'Game Name', 'Back\\slash')
    App.g_kConfigMapping.SetStringValue('Multiplayer Options', 'Player Name', 'Adda')
    MultiplayerMenus.Open()
    MultiplayerMenus.Host()
    yield lambda: IsOver(stage), 60.0
    App.g_kEventManager.AddEvent(MultiplayerMenus.UIHelpers.CreateEvent(App.ET_KILL_GAME, App.Game_GetCurrentGame()))
    yield 4


def ReadColumn(name):
    from Multiplayer.Lobby import Browser
    column = Browser.Find(name)
    cells = [column.GetNthChild(i) for i in range(column.GetNumChildren())]
    return [(App.RKParagraph_Cast(cell) or App.HXButton_Cast(cell).GetText()).GetCString() for cell in cells]


def Search(stage, button):
    from Multiplayer.Lobby import Browser
    yield from Click(stage, button)
    yield 1
    yield Browser.Find('StartQueryButton').IsEnabled, 5.0
    rows = zip(*(ReadColumn('Games%sMenu' % name) for name in ('Name', 'Type', 'Players')))
    stage.Log(button + ':', Browser.Find('GamesWindow').GetName().GetCString(), sorted(rows))


def LogSelection(stage):
    from Multiplayer.Lobby import Browser, Pieces
    stage.Log('selected:', Pieces.GetLobby().IsServerSelected(), 'can join:', Browser.Find('StartButton').IsEnabled(),
              ReadColumn('PlayersMenu'), Browser.Find('GameInfoPara').GetCString().split('\n'))


def player(stage):
    from MainMenu import mainmenu
    from Multiplayer import Match
    from Multiplayer.Lobby import Browser
    yield from Click(stage, 'Multiplayer')
    for name in ('Maren', 'Pim'):
        yield from Click(stage, 'Your name')
        yield from Type(stage, name)
        yield from Press(stage, App.KY_RETURN)
        stage.Log('a new name replaces the old one:', App.g_kConfigMapping.GetStringValue('Multiplayer Options', 'Player Name'))
        yield from Type(stage, 'x')
    stage.Log('Enter went on to the next field:', App.g_kConfigMapping.GetStringValue('Multiplayer Options', 'Password'))
    App.g_kConfigMapping.SetStringValue('Multiplayer Options', 'Password', '')
    yield from Click(stage, 'Find a Match')
    yield from Search(stage, 'Nearby')
    yield from Search(stage, 'Internet')
    for i in range(2):
        yield from Click(stage, 'Players')
        stage.Log('by players:', ReadColumn('GamesNameMenu'))
    yield from Click(stage, '*Locked / up')
    LogSelection(stage)
    yield from Search(stage, 'Refresh')
    LogSelection(stage)
    yield from Click(stage, 'Internet')
    yield lambda: Browser.Find('GamesWindow').GetName().GetCString() == 'Hailing each harbour ...', 5.0
    stage.Log('a list without an end is cut')
    yield from Click(stage, 'Stop')

    yield from Click(stage, 'Nearby')
    yield from Click(stage, 'Stop')
    yield from Search(stage, 'Nearby')
    yield from Click(stage, 'Back/slash')
    LogSelection(stage)
    yield from Click(stage, 'Join')
    yield lambda: stage.FindText('Choose a ship') and len(Match.GetScores()) == 2, 10.0
    stage.Log('in the match:', sorted(score.sName for score in Match.GetScores()))
    stage.Log('done')
    yield lambda: stage.FindText('The line is cut.'), 10.0

    # A campaign that begins in the middle of the next attempt ends it.
    yield from Click(stage, 'OK')
    App.g_kConfigMapping.SetStringValue('Multiplayer Options', 'Direct Join Address', ' 127.0.0.1 ')
    yield lambda: stage.FindText('Multiplayer'), 5.0
    for words in ('Multiplayer', 'Join by Address', 'Join'):
        yield from Click(stage, words)
    yield App.g_kVeldanModule.GetNetwork, 1.0
    mainmenu.NewGame()
    yield App.Game_GetCurrentPlayer, 10.0
    module = App.g_kVeldanModule
    stage.Log('campaign:', module.GetNetwork(), module.IsHost(), module.IsClient(), module.IsMultiplayer(),
              'player number', module.GetPlayerNumber())


def direct(director):
    for part in ('service', 'madeup', 'host'):      # a host with an address of its own would hear no broadcast
        director.Start(part, {'window': False})
        yield 4
    director.Start('player', {'address': '127.0.0.3', 'window': False})
