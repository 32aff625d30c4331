"""The menu of the officer at the guns."""
import App
import Targeting
from Bridge import Officers, StationMenu
from Tactical.Interface import TacticalControlWindow

ORDERS = (
    ("Nearest Target", App.ET_INPUT_TARGET_NEAREST, None),
    ("Next Enemy", App.ET_INPUT_TARGET_NEXT_ENEMY, None),
    ("Clear Target", App.ET_INPUT_CLEAR_TARGET, None),
)


def Create():
    kMenu = StationMenu.Create("Tactical")
    StationMenu.AddKeyButtons(kMenu, ORDERS, __name__ + ".HandleOrder")
    TacticalControlWindow.Get().SetTacticalMenu(kMenu)


def HandleOrder(kMenu, kEvent):
    """When there is no next enemy the ship keeps her target, which may be a friend. The key's handler has said so."""
    StationMenu.PassToKeys(kEvent)
    kPlayer, eOrder = App.Game_GetCurrentPlayer(), kEvent.GetEventType()
    if eOrder == App.ET_INPUT_CLEAR_TARGET:
        Officers.Say("Tactical", "GunsHolding")
    elif kPlayer and (Targeting.HasThreat(kPlayer) if eOrder == App.ET_INPUT_TARGET_NEXT_ENEMY else kPlayer.GetTarget()):
        Officers.Say("Tactical", "GunsAye")
