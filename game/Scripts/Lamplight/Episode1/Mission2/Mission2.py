"""Dark Lane: the great light of the lane is out."""
import App
import MissionLib
import Systems.Oriswell.Oriswell1


def PreLoadAssets(kMission):
    for sModel in ("Beacon", "Lampwright"):
        MissionLib.PreLoadShip(sModel)


def Initialize(kMission):
    kSet = MissionLib.BuildRegion(Systems.Oriswell.Oriswell1)
    MissionLib.PlaceShip(kSet, "Beacon", "Dead Beacon", (-26.0, -3135.0, -2.0), (0.2, 1.0, 0.25))
    MissionLib.PlaceShip(kSet, "Lampwright", "Candlewether", (120.0, -3480.0, 30.0), (-0.55, 0.84, -0.05))
    MissionLib.ShowRegion(kSet, (0.0, -3000.0, 0.0), (0.0, -1.0, 0.0))
    MissionLib.PlayScene(Arrival())


def Arrival():
    """Out of the dark in which the last mission ended."""
    kArrival = App.RKSequence_Create()
    kArrival.AppendAction(MissionLib.Action("FadeIn", 2.0))
    kArrival.AppendAction(MissionLib.Action("EndCutscene", 1.0), 1.0)
    return kArrival


def Terminate(kMission):
    MissionLib.StopScenes()
