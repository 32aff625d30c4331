"""The menu of the officer at the guns."""
import App
import PlayerOrders
import Targeting
from Bridge import Officers, Refusals, StationMenu
from Tactical.Interface import TacticalControlWindow

ORDERS = (
    ("Nearest Target", App.ET_INPUT_TARGET_NEAREST, None),
    ("Next Enemy", App.ET_INPUT_TARGET_NEXT_ENEMY, None),
    ("Clear Target", App.ET_INPUT_CLEAR_TARGET, None),
)
CHOICES = (App.ET_INPUT_TARGET_NEXT, App.ET_INPUT_TARGET_PREV, App.ET_INPUT_TARGET_NEAREST, App.ET_INPUT_TARGET_NEXT_ENEMY)


def Create():
    kMenu = StationMenu.Create("Tactical")
    StationMenu.AddKeyButtons(kMenu, ORDERS, __name__ + ".HandleOrder")
    TacticalControlWindow.Get().SetTacticalMenu(kMenu)
    PlayerOrders.AddHandlers(__name__, [(eType, "HandleChoice") for eType in CHOICES])


def HandleChoice(kTop, kEvent):
    """The keys that choose a target, and the menu's orders, which come this way too."""
    kPlayer = App.Game_GetCurrentPlayer()
    if kPlayer and not kPlayer.IsDying() and not App.g_kVeldanModule.IsGamePaused():
        bEnemy = kEvent.GetEventType() == App.ET_INPUT_TARGET_NEXT_ENEMY
        if not (Targeting.FindEnemies(kPlayer) if bEnemy else Targeting.Candidates(kPlayer)):
            Refusals.Explain(Refusals.Find(kPlayer.GetSensorSubsystem()) or Refusals.NOTHING_SEEN)
    kTop.CallNextHandler(kEvent)


def HandleOrder(kMenu, kEvent):
    """When there is no next enemy the ship keeps her target, which may be a friend. The key's handler has said so."""
    StationMenu.PassToKeys(kEvent)
    kPlayer, eOrder = App.Game_GetCurrentPlayer(), kEvent.GetEventType()
    if eOrder == App.ET_INPUT_CLEAR_TARGET:
        Officers.Say("Tactical", "GunsHolding")
    elif kPlayer and (Targeting.HasThreat(kPlayer) if eOrder == App.ET_INPUT_TARGET_NEXT_ENEMY else kPlayer.GetTarget()):
        Officers.Say("Tactical", "GunsAye")
