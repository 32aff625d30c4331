"""What the modules share that turn keys into orders for the player's ship."""
import App


def AddHandlers(sModule, lHandlers):
    """Takes pairs of event type and function name. The top window gets the keys in every view. A second call of one game replaces
    the first."""
    kTop = App.TopWindow_GetTopWindow()
    for eType, sHandler in lHandlers:
        kTop.RemoveHandlerForInstance(eType, sModule + "." + sHandler)
        kTop.AddPythonFuncHandlerForInstance(eType, sModule + "." + sHandler)


def Watch(eType, sHandler):
    """Calls the handler "module.function" for every event of that type, until the game ends."""
    kTop = App.TopWindow_GetTopWindow()
    App.g_kEventManager.RemoveBroadcastHandler(eType, kTop, sHandler)
    App.g_kEventManager.AddBroadcastPythonFuncHandler(eType, kTop, sHandler)


def Take(kEvent):
    """Consumes the event and returns the player's ship, or None when it cannot take orders."""
    kPlayer = App.Game_GetCurrentPlayer()
    if not kPlayer or kPlayer.IsDying() or App.g_kVeldanModule.IsGamePaused():
        return None
    kEvent.SetDestination(None)
    return kPlayer
