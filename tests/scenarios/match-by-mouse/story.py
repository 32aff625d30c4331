"""Two players go through a whole match by mouse and keys: host, join, chat, fight, see the result, leave. Both play on one
machine, whose address is the only one that they know."""
import App
from player import Click, Press, Type

LEFT_CAP = 6    # of a row in the target list


def Shows(stage, words):
    return lambda: stage.FindText(words), 20.0


def Enter(stage, label, text):
    yield from Click(stage, label)
    yield from Type(stage, text)


def OpenLobby(stage, name, password):
    yield from Click(stage, 'Multiplayer')
    yield from Enter(stage, 'Your name', name)
    yield from Enter(stage, 'Watchword', password)


def TakeShip(stage, ship):
    yield Shows(stage, 'Choose a ship')
    yield from Click(stage, ship)
    yield App.TopWindow_GetTopWindow().IsTacticalVisible, 5.0


def Say(stage, text):
    yield from Press(stage, App.KY_F10)
    yield from Type(stage, text)
    yield from Press(stage, App.KY_RETURN)


def IsListedAsEnemy(ship):
    """He is sorted into the enemy's group only after he has appeared in the list."""
    entry = App.HXTargetMenu_GetTargetMenu().GetObjectEntry(ship)
    color, enemy = App.NiColorA(0.0, 0.0, 0.0, 0.0), App.globals.g_kRadarEnemyColor
    if entry:
        App.RKIcon_Cast(entry.GetTrueNthChild(LEFT_CAP)).GetColor(color)
    return (color.r, color.g, color.b) == (enemy.r, enemy.g, enemy.b)


def Leave(stage):
    yield from Click(stage, 'Leave the Match')
    yield Shows(stage, 'New Game')
    stage.Log('is back in the menu; network:', App.g_kVeldanModule.GetNetwork())


def host(stage):
    from Multiplayer import MissionMenusShared
    yield from OpenLobby(stage, 'Adda', 'wick')
    yield from Click(stage, 'Host a Match')
    MissionMenusShared.g_iFragLimit = 1
    yield from Click(stage, 'Open the Harbour')
    yield from TakeShip(stage, 'Snuffer')
    yield from Press(stage, App.KY_F10)
    yield from Type(stage, 'my sh')
    ship = App.Game_GetCurrentPlayer()
    ship.DestroySystem(ship.GetHull())
    yield lambda: not App.Game_GetCurrentPlayer(), 20.0
    yield 2.0
    yield from Type(stage, 'ip')
    yield from Press(stage, App.KY_RETURN)
    stage.Log('is lost while typing; has said all:', bool(stage.FindText('Adda: my ship')), '- has a ship:', App.Game_GetCurrentPlayer())
    yield from TakeShip(stage, 'Lampwright')
    stage.Log('flies')
    yield Shows(stage, 'Pim: fxf 9')
    ship = App.Game_GetCurrentPlayer()
    yield from Click(stage, 'Spread: Single')
    yield from Press(stage, App.KY_L)
    stage.PointAt(stage.FindText('Expel'))
    yield 1
    stage.Log('points at the scores: view', App.TopWindow_GetTopWindow().IsTacticalVisible())
    yield from Press(stage, App.KY_L)
    yield from Say(stage, 'Stand to')

    # The guest's ship is brought before the guns, nearly wrecked: this is no test of flying.
    game = App.MultiplayerGame_Cast(App.Game_GetCurrentGame())
    other = game.GetShipFromPlayerID(2)
    yield lambda: IsListedAsEnemy(other), 5.0
    where = other.GetWorldLocation()
    back = ship.GetWorldForwardRK()
    ship.SetTranslateXYZ(where.x - 15 * back.x, where.y - 15 * back.y, where.z - 15 * back.z)
    other.GetHull().SetCondition(1.0)
    for facing in range(App.ShieldClass.NUM_SHIELDS):
        other.GetShields().SetCurShields(facing, 0.0)
    ship.SetTarget(other.GetName())
    stage.Key(App.KY_F, True)
    yield Shows(stage, 'The round goes to Adda.')
    stage.Key(App.KY_F, False)
    stage.Log('has won')
    stage.Keep(stage.TakePicture(), 'result')
    yield lambda: stage.HasLogged('guest: is back in the menu; network: None'), 20.0
    yield lambda: stage.IsPlaying('Dawn'), 10.0
    stage.Log('hears the fanfare')
    yield from Leave(stage)
    stage.Log('password on disk:', 'wick' in open('Options.cfg').read())


def guest(stage):
    yield from OpenLobby(stage, 'Pim', 'wickx')
    App.g_kConfigMapping.SetStringValue('Multiplayer Options', 'Direct Join Address', '127.0.0.1')
    for words in ('Join by Address', 'Join'):
        yield from Click(stage, words)
    yield Shows(stage, 'That is not the watchword.')
    for words in ('Back', 'Watchword'):
        yield from Click(stage, words)
    yield from Press(stage, App.KY_BACKSPACE)
    for words in ('Join by Address', 'Join'):
        yield from Click(stage, words)
    yield from TakeShip(stage, 'Lampwright')
    yield from Press(stage, App.KY_L, App.KY_F10, App.KY_ESCAPE, App.KY_F10)    # Escape closes the chat, and opens no menu
    yield from Type(stage, 'fxf')
    yield from Press(stage, App.KY_SPACE, App.KY_9)
    stage.Keep(stage.TakePicture(), 'scores and chat')
    yield from Press(stage, App.KY_RETURN)
    yield Shows(stage, 'Adda: Stand to')
    stage.Log('typed without flying; speed:', App.Game_GetCurrentPlayer().GetImpulse())
    App.g_kVeldanModule.LoadFromFile('Saves/Campaign.sav')
    yield Shows(stage, 'Are you sure? You will leave the match.')
    yield from Click(stage, 'Cancel')
    yield from Press(stage, App.KY_F10)
    yield Shows(stage, 'The round goes to Adda.')
    yield lambda: stage.HasLogged('host: has won'), 20.0
    stage.Log('the result covers no panels:', not App.TopWindow_GetTopWindow().FindMainWindow(App.MWT_TACTICAL).IsVisible())
    yield from Leave(stage)


def direct(director):
    director.Start('host', {'tick': 0.125})
    yield lambda: director.HasLogged('host: flies'), 60.0
    director.Start('guest', {'tick': 0.125})
