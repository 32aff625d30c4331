"""The menu of the officer at the guns."""
import App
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
    StationMenu.PassToKeys(kEvent)
    kPlayer = App.Game_GetCurrentPlayer()
    if kEvent.GetEventType() == App.ET_INPUT_CLEAR_TARGET:
        Officers.Say("Tactical", "GunsHolding")
    else:
        Officers.Say("Tactical", "GunsAye" if kPlayer and kPlayer.GetTarget() else "GunsNoTarget")
