"""The input of the window that holds the tactical panels and the station menus."""
import App
import PlayerOrders
from TopWindow import PassOn


def Initialize(kWindow):
    PlayerOrders.AddHandlers(__name__, [(App.ET_INPUT_TOGGLE_PICK_FIRE, "TogglePickFire")])


def TogglePickFire(kTop, kEvent):
    """While it is on, the weapons aim at the point of the target that the cursor is over."""
    kControl = App.TacticalControlWindow_GetTacticalControlWindow()
    if kPlayer := kControl and PlayerOrders.Take(kEvent):
        kControl.SetMousePickFire(not kControl.GetMousePickFire())
        kPlayer.UseTargetOffsetRK(0)


def RestoreCursor():
    """After the menu, which has a pointer of its own."""
    if kControl := App.TacticalControlWindow_GetTacticalControlWindow():
        kControl.SetMousePickFire(kControl.GetMousePickFire())


HandleMouse = HandleKeyboard = PassOn
