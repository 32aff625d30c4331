"""The view of the ship from outside."""
import Camera
import Steering
import Targeting
from TopWindow import PassOn


def Initialize(kWindow):
    Steering.Initialize()
    Targeting.Initialize()


def GotFocus(kWindow, bUpdate):
    Camera.PlayerCameraAsSpace()


def LostFocus(kWindow, bUpdate):
    pass


HandleMouse = HandleKeyboard = PassOn


def StopShip():
    """A cutscene begins: the ship shall not run away meanwhile."""
    Steering.StopShip()
