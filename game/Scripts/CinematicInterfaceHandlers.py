"""The view of a film that the game itself plays."""
from TopWindow import PassOn


def Initialize(kWindow):
    pass


HandleMouse = HandleKeyboard = PassOn
