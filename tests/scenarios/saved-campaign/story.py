"""A game is saved in its first mission, and another program plays it on and ends it."""
import App
import player


def Mission():
    return App.Game_GetCurrentGame().GetCurrentEpisode().GetCurrentMission()


def play(stage):
    yield from player.StartGame(stage)
    yield 40
    App.g_kVeldanModule.SetMaxFriendlyFire(123.0)
    yield stage.SaveGame('first-round.sav')
    stage.Log('saved in', Mission().GetScript())


def again(stage):
    yield 2
    yield stage.LoadGame('first-round.sav')
    stage.Log('loaded in', Mission().GetScript(),
              'with the rule', App.g_kVeldanModule.GetFriendlyFireTolerance())
    yield 20
    App.Game_GetCurrentGame().Terminate()
    yield 4
    stage.Log('then there is', App.Game_GetCurrentGame())


def direct(director):
    for part in ('play', 'again'):
        program = director.Start(part)
        yield program.HasEnded, 60.0
