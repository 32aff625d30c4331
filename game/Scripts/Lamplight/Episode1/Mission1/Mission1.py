"""First Round: the Candlewether lies off Helmsreach and gets her orders."""
import App
import MissionLib
import Systems.Oriswell.Oriswell1


def PreLoadAssets(kMission):
    MissionLib.PreLoadShip("Lampwright")


def Initialize(kMission):
    kSet = MissionLib.BuildRegion(Systems.Oriswell.Oriswell1)
    MissionLib.PlaceShip(kSet, "Lampwright", "Candlewether", (6.0, 400.0, -8.0), (0.75, -0.66, -0.12))
    MissionLib.ShowRegion(kSet, (0.0, 0.0, 0.0), (0.0, 1.0, 0.0))
    MissionLib.PlayScene(Briefing())


def Briefing():
    """The harbour master speaks, the first officer answers, and the ship casts off into the dark."""
    kBriefing = App.RKSequence_Create()
    kBriefing.AppendAction(MissionLib.Action("StartCutscene", 1.0), 2.0)
    kBriefing.AppendAction(MissionLib.Subtitle("FirstRoundBriefing", 5.0), 1.0)
    kBriefing.AppendAction(MissionLib.Subtitle("FirstRoundAnswer", 2.0))
    kBriefing.AppendAction(MissionLib.Action("FadeOut", 2.0))
    kBriefing.AppendAction(MissionLib.Action("LoadMission", "Lamplight.Episode1.Mission2.Mission2"), 2.5)
    return kBriefing


def Terminate(kMission):
    MissionLib.StopScenes()
