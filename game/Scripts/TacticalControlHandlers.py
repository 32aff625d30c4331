"""The input of the window that holds the tactical panels and the station menus."""
from TopWindow import PassOn


def Initialize(kWindow):
    pass


HandleMouse = HandleKeyboard = PassOn
