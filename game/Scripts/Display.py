"""What depends on the screen besides icons and measures."""


def Initialize():
    """Nothing does: every widget takes its sizes from the current icon set."""
