"""The view from the captain's chair."""


def Initialize(kWindow):
    pass


def GotFocus(kWindow, bUpdate):
    pass


def LostFocus(kWindow, bUpdate):
    pass


def HandleMouse(kWindow, kEvent):
    kWindow.CallNextHandler(kEvent)


def HandleKeyboard(kWindow, kEvent):
    kWindow.CallNextHandler(kEvent)


def DropMenusTurnBack():
    """Closes the menus of the crew, who turn back to their work."""


def DropCharacterToolTips():
    pass


def DropOutOfManualFireMode():
    pass
