"""A host and his clients on a bad line. What they tell each other is numbered, and whoever misses a number says so."""
import App

COUNT = 5000 # messages from each to each
SIZE = 24 # bytes
A_TICK = 2 # more pile up when a third of all datagrams is lost

name = None
log = None
players = None # as this program knew them last
heard = {} # messages by sender


def Data(number, size=SIZE):
    return bytes((number + i * (number % 251)) & 255 for i in range(size))


def Network():
    return App.g_kVeldanModule.GetNetwork()


def Open(stage, myName, host, password):
    global name, log
    name, log = myName, stage.Log
    App.g_kVeldanModule.SetIsHost(host is None)
    status = App.g_kVeldanModule.InitializeNetwork(host, App.RKString(password))
    if status:
        log('status', status)
        return
    for kind in (App.ET_NETWORK_CONNECT_EVENT, App.ET_NETWORK_DISCONNECT_EVENT, App.ET_NETWORK_NEW_PLAYER,
                 App.ET_NETWORK_DELETE_PLAYER, App.ET_NETWORK_NAME_CHANGE_EVENT, App.ET_NETWORK_MESSAGE_EVENT):
        App.g_kEventManager.AddBroadcastPythonFuncHandler(kind, None, 'story.Hear', Network())


def Hear(receiver, event):
    network = App.RKNetwork_Cast(event.GetDestination())
    kind = event.GetEventType()
    if kind == App.ET_NETWORK_MESSAGE_EVENT:
        Read(event.GetMessage())
    elif kind == App.ET_NETWORK_CONNECT_EVENT:
        log('connected as', network.GetLocalID())
        network.CreateLocalPlayer(App.RKString(name))
    elif kind == App.ET_NETWORK_DISCONNECT_EVENT:
        log('disconnected, reason', network.GetBootReason())
    elif kind == App.ET_NETWORK_NEW_PLAYER:
        log('new player', event.GetPlayerID())
    elif kind == App.ET_NETWORK_DELETE_PLAYER:
        log('player', event.GetPlayerID(), 'has gone')
    else:
        Compare(network)


def Compare(network):
    global players
    now = ' '.join('%d %s' % (player.GetNetID(), player.GetName().GetCString())
                   for player in network.GetPlayerList().GetPlayerList()
                   if player.GetNetID() > 0 and not player.IsDisconnected())
    if now != players:
        players = now
        log('players:', now)


def Read(message):
    sender, size = message.GetFromID(), message.GetDataLength()
    data = bytearray(size)
    message.GetBufferStream().Read(data, size)
    number = heard.get(sender, 0)
    if size != SIZE:
        log(size, 'bytes', 'whole' if data == Data(size, size) else 'damaged', 'after', number)
        return
    if data != Data(number):
        log('message', number, 'from', sender, 'is missing')
    heard[sender] = number + 1


def Send(to, data, isGuaranteed=True):
    message = App.RKMessage()
    message.SetData(data, len(data))
    message.SetGuaranteed(isGuaranteed)
    Network().SendRKMessage(to, message)


def Talk(others, extra=False):
    """Until all have heard all."""
    begin = App.g_kVeldanModule.GetRealTime()
    sent = 0
    while sent < COUNT or any(heard.get(other, 0) < COUNT for other in others):
        for i in range(A_TICK):
            if sent < COUNT:
                for other in others:
                    Send(other, Data(sent))
                sent += 1
        if extra and sent == 2000:
            Send(1, Data(90000, 90000))
            Send(1, Data(500, 500), False)
        yield 1
    seconds = App.g_kVeldanModule.GetRealTime() - begin
    log('has heard all', 'in time' if seconds < 150 else 'after %d s' % seconds)


def host(stage):
    Open(stage, 'Vera', None, 'Lantern')
    yield lambda: stage.HasLogged('direction: talk'), 100.0
    yield from Talk((2, 3))
    yield lambda: stage.HasLogged('direction: end'), 1000.0
    Compare(Network())
    log('records:', Network().GetNumPlayers(), 'heard from Ben since:', heard[3] - COUNT)
    player = Network().GetPlayerList().GetPlayer(3)
    group = App.RKNetGroup()
    group.SetName('NoMe')
    Network().AddGroup(group)
    message = App.RKMessage()
    Network().SendRKMessage(3, message)
    App.g_kVeldanModule.TerminateNetwork()
    for thing in (player, group, message):
        try:
            thing.Copy()
            log('still alive:', thing)
        except TypeError:
            pass
    yield 2


def ann(stage):
    Open(stage, 'Ann', '127.0.1.1', 'lantern')
    if not stage.HasLogged('direction: talk'):
        yield lambda: stage.HasLogged('direction: talk'), 100.0
        yield from Talk((1,), True)
    yield 10000.0


def ben(stage):
    Open(stage, 'Ben', '127.0.1.1', 'lantern')
    yield lambda: stage.HasLogged('direction: talk'), 100.0
    yield from Talk((1,))
    yield lambda: stage.HasLogged('direction: load'), 1000.0
    for second in range(60): # one long tick
        stage.Sleep(1.0)
        Network().Update()
    log('has loaded')
    yield lambda: stage.HasLogged('direction: stranger'), 1000.0
    for second in range(60):
        Send(1, Data(COUNT + second))
        yield 1.0
    yield lambda: Network() is None or Network().GetConnectStatus() == App.RKNETWORK_ERROR_NOT_CONNECTED, 100.0
    yield 2


def Refused(stage, myName, password):
    Open(stage, myName, '127.0.1.1', password)
    yield lambda: Network().GetConnectStatus() == App.RKNETWORK_ERROR_NOT_CONNECTED, 30.0
    yield 2


def kim(stage):
    yield from Refused(stage, 'Kim', 'candle')


def lou(stage):
    yield from Refused(stage, 'Lou', 'lantern')
