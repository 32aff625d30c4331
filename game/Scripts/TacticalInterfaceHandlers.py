"""The view of the ship from outside."""
import Camera
from TopWindow import PassOn


def Initialize(kWindow):
    pass


def GotFocus(kWindow, bUpdate):
    Camera.PlayerCameraAsSpace()


def LostFocus(kWindow, bUpdate):
    pass


HandleMouse = HandleKeyboard = PassOn


def StopShip():
    """A cutscene begins: the ship shall not run away meanwhile."""
