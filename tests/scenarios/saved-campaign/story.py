"""A game is saved in its first mission, and another program plays it on and ends it. A third one saves in the second mission."""
import sys

import App
import player

SECOND_MISSION = 'Lamplight.Episode1.Mission2.Mission2'


def Mission():
    return App.Game_GetCurrentGame().GetCurrentEpisode().GetCurrentMission()


def Script():
    return sys.modules[Mission().GetScript()]


def play(stage):
    yield from player.StartGame(stage)
    yield 40
    App.g_kVeldanModule.SetMaxFriendlyFire(123.0)
    Mission().GetEnemyGroup().sFlag = 'black'
    Script().g_kFriends = Mission().GetFriendlyGroup()
    yield stage.SaveGame('first-round.sav')
    stage.Log('saved in', Mission().GetScript())


def again(stage):
    yield 2
    yield stage.LoadGame('first-round.sav')
    enemies = Mission().GetEnemyGroup()
    stage.Log('loaded in', Mission().GetScript(),
              'with the rule', App.g_kVeldanModule.GetFriendlyFireTolerance(),
              'and enemies under a', enemies.sFlag, 'flag:', *enemies.GetNameTuple())
    stage.Log('its variable still holds the group of friends:', Script().g_kFriends is Mission().GetFriendlyGroup())
    yield 20
    App.Game_GetCurrentGame().Terminate()
    yield 4
    stage.Log('then there is', App.Game_GetCurrentGame())


def carry(stage):
    """The helm's orders outlast the mission in which they were given."""
    yield from player.StartGame(stage)
    ship = App.Game_GetCurrentPlayer()
    pursuit = App.PlainAI_Create(ship, 'Pursuit')
    pursuit.SetScriptModule('PursueEnemies')
    pursuit.GetScriptInstance().SetTarget('Helmsreach')
    ship.SetAI(pursuit)
    App.Game_GetCurrentGame().GetCurrentEpisode().LoadMission(SECOND_MISSION)
    yield lambda: Mission() and Mission().GetScript() == SECOND_MISSION, 10.0
    yield stage.SaveGame('orders.sav')
    yield stage.LoadGame('orders.sav')
    stage.Log('goes on with', App.Game_GetCurrentPlayer().GetAI().GetName())


def direct(director):
    for part in ('play', 'again', 'carry'):
        program = director.Start(part)
        yield program.HasEnded, 60.0
