"""The game of a match. The program creates it on every machine once the connection stands."""
import App
from Lamplight import Lamplight
from Multiplayer import Match
from Multiplayer.Lobby import MatchScreens


def PreLoadAssets(kGame):
    """Each mission asks for its own models."""


def Initialize(kGame):
    Lamplight.LoadSounds(kGame)
    App.g_kMusicManager.StartMusic("Watch")
    Match.Initialize(kGame)
    MatchScreens.Initialize(kGame)
    kGame.LoadEpisode("Multiplayer.Episode.Episode")


def Terminate(kGame):
    MatchScreens.Terminate()
    App.g_kMusicManager.StartMusic("Harbour")
