"""The only episode of a match. Each of its missions is a set of rules; the host has chosen the first."""
import App


def PreLoadAssets(kEpisode):
    pass


def Initialize(kEpisode):
    kEpisode.LoadMission(App.g_kVarManager.GetStringVariable("Multiplayer", "Mission"))


def Terminate(kEpisode):
    pass
