"""The view from the captain's chair."""
from TopWindow import PassOn


def Initialize(kWindow):
    pass


def GotFocus(kWindow, bUpdate):
    pass


def LostFocus(kWindow, bUpdate):
    pass


HandleMouse = HandleKeyboard = PassOn


def DropMenusTurnBack():
    """Closes the menus of the crew, who turn back to their work."""


def DropCharacterToolTips():
    pass


def DropOutOfManualFireMode():
    pass
