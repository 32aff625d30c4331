"""The image that hides a start."""


def RemoveSplashScreen():
    """The program has no such image: the menu stands at once, and the loading movie hides the start of a mission."""
