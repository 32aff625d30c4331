"""The only episode of a match. Each of its missions is a set of rules; the host has chosen the first."""
import App


def PreLoadAssets(kEpisode):
    """Each mission asks for its own models."""


def Initialize(kEpisode):
    kEpisode.LoadMission(App.g_kVarManager.GetStringVariable("Multiplayer", "Mission"))


def Terminate(kEpisode):
    """The episode owns nothing but its mission, which has ended already."""
