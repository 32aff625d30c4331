"""The map. The program turns its camera with the mouse, and the keys of the other views work here too."""
import App
import PlayerOrders
from TopWindow import PassOn


def Initialize(kWindow):
    PlayerOrders.AddHandlers(__name__, [(App.ET_INPUT_TOGGLE_MAP_MODE, "ToggleMap")])


def ToggleMap(kTop, kEvent):
    kMap = kTop.FindMainWindow(App.MWT_TACTICAL_MAP)
    bAllowed = kTop.IsBridgeVisible() or kTop.IsTacticalVisible() or (kMap and kMap.IsWindowActive())
    if bAllowed and PlayerOrders.Take(kEvent):
        kTop.ToggleMapWindow()


HandleMouse = HandleKeyboard = PassOn
