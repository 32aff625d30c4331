"""First Round: the Candlewether lies off Helmsreach and gets her orders."""
import App
import MissionLib
import Systems.Oriswell.Oriswell1

MODELS = ("Chandler", "Lampwright", "Lighthall")


def PreLoadAssets(kMission):
    for sModel in MODELS:
        MissionLib.PreLoadShip(sModel)


def Initialize(kMission):
    kSet = MissionLib.BuildRegion(Systems.Oriswell.Oriswell1)
    kStation = MissionLib.PlaceShip(kSet, "Lighthall", "Helmsreach", (-380.0, 1150.0, 60.0))
    kStation.SetStatic(1)
    MissionLib.PlaceShip(kSet, "Lampwright", "Candlewether", (60.0, 330.0, -25.0), (-0.8, 0.6, 0.0))
    MissionLib.ShowRegion(kSet, (0.0, 0.0, 0.0), (0.0, 1.0, 0.06))
    SendOatsheaf(kMission, kSet, kStation)
    Briefing().Play()


def SendOatsheaf(kMission, kSet, kStation):
    """The freighter passes Helmsreach. Somebody remarks on it when she comes near."""
    kFreighter = MissionLib.PlaceShip(kSet, "Chandler", "Oatsheaf", (260.0, 900.0, 108.0), (-1.0, 0.0, 0.0))
    kFreighter.SetVelocity(App.NiPoint3(-60.0, 0.0, 0.0))
    eNear = App.Mission_GetNextEventType()
    kMission.AddPythonFuncHandlerForInstance(eNear, __name__ + ".OatsheafNear")
    MissionLib.WatchAround(kStation, 200.0, kFreighter, eNear, kMission)


def OatsheafNear(kMission, kEvent):
    App.ProximityCheck_Cast(kEvent.GetProximityCheck()).RemoveAndDelete()
    MissionLib.Subtitle("OatsheafPasses", 4.0).Play()


def Briefing():
    """The harbour master speaks, the first officer answers, and the ship casts off."""
    kBriefing = App.RKSequence_Create()
    kBriefing.AppendAction(MissionLib.Action("StartCutscene", 1.0), 2.0)
    kBriefing.AppendAction(MissionLib.Subtitle("FirstRoundBriefing", 5.0), 1.0)
    kBriefing.AppendAction(MissionLib.Subtitle("FirstRoundAnswer", 2.0))
    kBriefing.AppendAction(MissionLib.Action("FadeOut", 2.0))
    kBriefing.AppendAction(App.LoadMissionAction_Create("Lamplight.Episode1.Mission2.Mission2"), 2.5)
    kBriefing.AppendAction(MissionLib.Action("FadeIn", 2.0))
    kBriefing.AppendAction(MissionLib.Action("EndCutscene", 1.0), 1.0)
    return kBriefing


def Terminate(kMission):
    pass
