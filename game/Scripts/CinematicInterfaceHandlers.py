"""The view of a movie that the game itself plays."""
import CameraKeys
from TopWindow import PassOn


def Initialize(kWindow):
    pass


HandleMouse = CameraKeys.HandleMouse
HandleKeyboard = PassOn
