"""The view of a film that the game itself plays."""


def Initialize(kWindow):
    pass


def HandleMouse(kWindow, kEvent):
    kWindow.CallNextHandler(kEvent)


def HandleKeyboard(kWindow, kEvent):
    kWindow.CallNextHandler(kEvent)
