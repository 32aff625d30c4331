"""Input of the lobby window."""
import App
from MainMenu import Widgets
from Multiplayer import MultiplayerMenus
from TopWindow import PassOn


def Initialize(kLobby):
    kLobby.AddPythonFuncHandlerForInstance(Widgets.COMMAND, "Multiplayer.Lobby.Pieces.RunCommand")


HandleMouse = PassOn


def HandleKeyboard(kLobby, kEvent):
    """Before a match, Escape goes one step back. During one it opens the main menu, as always."""
    if Widgets.IsTyped(kEvent, App.WC_ESCAPE) and not App.Game_GetCurrentGame():
        kEvent.SetHandled()
        MultiplayerMenus.GoBack()
    else:
        kLobby.CallNextHandler(kEvent)
