"""Input of the lobby window."""
import App
from MainMenu import Widgets
from Multiplayer import MultiplayerMenus
from Multiplayer.Lobby import Pieces


def Initialize(kLobby):
    kLobby.AddPythonFuncHandlerForInstance(Widgets.COMMAND, "Multiplayer.Lobby.Pieces.RunCommand")


def HandleMouse(kLobby, kEvent):
    """Each window that a click reaches takes the focus, as does one with a button under the mouse, and the one that loses it
    hides. That must happen neither to the entry line of the chat, nor to a page of the lobby, nor to the view of a player
    who flies with the scores open."""
    if kEvent.IsButtonEvent() and kLobby.IsChatWindowActive():
        kEvent.SetHandled()
    elif ShowsPage():
        kLobby.CallNextHandler(kEvent)
        if kEvent.IsButtonEvent():
            kEvent.SetHandled()
    else:
        kLobby.SetNoFocus()
        kLobby.CallNextHandler(kEvent)
        kLobby.SetNotNoFocus()


def ShowsPage():
    return any(Pieces.GetPane(sPane).IsVisible() for sPane in MultiplayerMenus.PANES if sPane != "PlayerListWindow")


def HandleKeyboard(kLobby, kEvent):
    """Before a match, Escape goes one step back. During one it opens the main menu, as always."""
    if Widgets.IsTyped(kEvent, App.WC_ESCAPE) and not App.Game_GetCurrentGame():
        kEvent.SetHandled()
        MultiplayerMenus.GoBack()
    else:
        kLobby.CallNextHandler(kEvent)
