"""The game of a match. The program creates it on every machine once the connection stands."""
from Lamplight import Lamplight
from Multiplayer import Match, MatchMusic
from Multiplayer.Lobby import MatchScreens


def PreLoadAssets(kGame):
    """Each mission asks for its own models."""


def Initialize(kGame):
    Lamplight.LoadSounds(kGame)
    Match.Initialize(kGame)
    MatchMusic.Initialize(kGame)
    MatchScreens.Initialize(kGame)
    kGame.LoadEpisode("Multiplayer.Episode.Episode")


def Terminate(kGame):
    MatchScreens.Terminate()
    MatchMusic.Terminate()
