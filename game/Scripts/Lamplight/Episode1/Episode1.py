"""The first chapter: two missions from Helmsreach."""
import App


def PreLoadAssets(kEpisode):
    """Each mission asks for its own models."""


def Initialize(kEpisode):
    kEpisode.SetDatabase("data/RKL/Episode1.rkl")
    kEpisode.AddPythonFuncHandlerForInstance(App.ET_REPORT_GOAL_INFO, "Bridge.CommanderMenu.HandleGoal")
    kEpisode.LoadMission("Lamplight.Episode1.Mission1.Mission1")


def Terminate(kEpisode):
    """Its texts and sounds are released with the episode."""
