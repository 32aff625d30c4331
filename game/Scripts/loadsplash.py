"""The picture that hides a start."""


def RemoveSplashScreen():
    """The program has no such picture: the menu stands at once, and the loading movie hides the start of a mission."""
