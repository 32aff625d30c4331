"""The program calls DoEndGameDialog when the host is lost in the middle of this mission."""
from Multiplayer.Lobby.MatchScreens import DoEndGameDialog
