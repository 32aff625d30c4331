"""The menus of the crew."""


def Initialize(kWindow):
    pass
