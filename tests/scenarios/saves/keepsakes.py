"""What scripts keep comes back as it was, however odd it is."""
import App


def Play(stage):
    import Locker
    yield 1
    Locker.Fill()
    yield stage.SaveGame('keepsakes.sav')
    Locker.input = Locker.g_kStack = Locker.g_kBell = Locker.g_kPanel = None
    yield stage.LoadGame('keepsakes.sav')
    stage.Log('a list of its own class, with a dictionary:', type(Locker.g_kStack).__name__, Locker.g_kStack)
    stage.Log('an object with a function:', Locker.g_kBell.Ring())
    stage.Log('a variable with the name of a function of the language:', Locker.input)
    style = Locker.g_kPanel.GetStyleInstance()
    del style.lAsked[:]
    Locker.g_kPanel.SetMinimizable(0)
    stage.Log('a style that answers by __getattr__ is asked to', style.lAsked)
    yield 2.0
    stage.Log('a key that was on its way arrives:', Locker.g_lKeys == [App.WC_SPACE])

    App.g_kVeldanModule.SetMultiplayer(1)
    event = App.RKEvent_Create()
    event.SetEventType(App.ET_START)
    event.SetDestination(App.TopWindow_GetTopWindow().FindMainWindow(App.MWT_MULTIPLAYER))
    App.g_kEventManager.AddEvent(event)
    yield App.Game_GetCurrentGame, 10.0
    stage.Log('a script that asks the lobby for a match gets one:', bool(App.g_kVeldanModule.GetNetwork()))
