"""The menus of a match. The program calls these two before it reads a saved game."""


def DeleteMenus():
    pass


def ResetFlags():
    pass
