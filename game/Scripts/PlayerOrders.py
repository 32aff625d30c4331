"""What the modules share that turn keys into orders for the player's ship."""
import importlib

import App
import Later

RENEWAL_TIME = 0.25         # seconds

g_lHolders = []             # the modules that give the orders of held keys again
g_iRenewal = App.NULL_ID    # the call that has them do so


def Initialize():
    """For a new game, which gives the IDs of the last one to other actions."""
    global g_iRenewal
    g_lHolders.clear()
    g_iRenewal = App.NULL_ID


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


def Hold(sModule):
    """A key that is held is an order for as long as it is held. But the ship may not be able to obey at first, and somebody else may have
    the helm for a while. So the module's function GiveOrders is called again and again, until it returns false."""
    global g_iRenewal
    if sModule not in g_lHolders:
        g_lHolders.append(sModule)
    Later.Cancel(g_iRenewal)
    g_iRenewal = Later.Call(RENEWAL_TIME, RenewOrders)


def RenewOrders(kAction):
    global g_iRenewal
    g_lHolders[:] = [sModule for sModule in g_lHolders if importlib.import_module(sModule).GiveOrders()]
    g_iRenewal = Later.Call(RENEWAL_TIME, RenewOrders) if g_lHolders else App.NULL_ID
