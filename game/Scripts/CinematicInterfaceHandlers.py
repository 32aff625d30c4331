"""The view of a movie that the game itself plays."""
import CameraKeys
from TopWindow import PassOn


def Initialize(kWindow):
    """The view has no widgets, and CameraKeys has its keys."""


HandleMouse = CameraKeys.HandleMouse
HandleKeyboard = PassOn
