"""The view from the captain's chair."""
import App
import Camera
from TopWindow import PassOn


def Initialize(kWindow):
    pass


def GotFocus(kWindow, bUpdate):
    if not App.g_kSetManager.GetSet("bridge"): # then this view shows the ship from outside
        Camera.PlayerCameraAsSpace()


def LostFocus(kWindow, bUpdate):
    pass


HandleMouse = HandleKeyboard = PassOn


def DropMenusTurnBack():
    """Closes the menus of the crew, who turn back to their work."""


def DropCharacterToolTips():
    pass


def DropOutOfManualFireMode():
    pass
