"""What depends on the screen besides icons and measures."""


def Initialize():
    pass
