"""Scripts that delete a view, replace their mission or end the game in the middle of one of their own calls."""
import App
from player import ChooseGame

notes = []


def Note(action, text):
    mission = App.Game_GetCurrentGame().GetCurrentEpisode().GetCurrentMission()
    notes.append('%s, in %s' % (text, mission and mission.GetScript()))
    return 0


def DeleteNextView(view):
    top = App.TopWindow_GetTopWindow()
    top.DeleteChild(top.FindMainWindow(App.MWT_CINEMATIC))


def direct(director):
    program = director.Start('play', {'window': False})
    yield program.HasEnded, 100.0


def play(stage):
    import MapModeInterfaceHandlers
    yield 2
    MapModeInterfaceHandlers.Initialize = DeleteNextView  # the game sets up one view after the other
    App.g_kVeldanModule.InitializeNetwork(None, None)
    ChooseGame('ShortGame')
    yield lambda: notes, 10.0
    stage.Log(notes[0])
    stage.Log('the network after a new game:', App.g_kVeldanModule.GetNetwork())

    old = App.SetClass_Create()
    App.g_kSetManager.AddSet(old, 'Harbour')
    App.g_kSetManager.RemoveSet('Harbour')
    App.g_kSetManager.AddSet(App.SetClass_Create(), 'Harbour')
    old.Destroy()
    stage.Log('the new set keeps its sound region:', App.RKSoundRegion_GetRegion('Harbour') is not None)

    App.Game_GetCurrentGame().GetCurrentEpisode().GetCurrentMission().SetOnIdleFunc('OnIdle')
    yield 3
    stage.Log('the game after OnIdle has ended it:', App.Game_GetCurrentGame())
