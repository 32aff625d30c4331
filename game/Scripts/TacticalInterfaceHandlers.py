"""The view of the ship from outside."""
import Camera


def Initialize(kWindow):
    pass


def GotFocus(kWindow, bUpdate):
    Camera.PlayerCameraAsSpace()


def LostFocus(kWindow, bUpdate):
    pass


def HandleMouse(kWindow, kEvent):
    kWindow.CallNextHandler(kEvent)


def HandleKeyboard(kWindow, kEvent):
    kWindow.CallNextHandler(kEvent)


def StopShip():
    """A cutscene begins: the ship shall not run away meanwhile."""
