"""Dark Lane: the great light of the lane is out."""
import App
import MissionLib
import Systems.Oriswell.Oriswell1


def PreLoadAssets(kMission):
    MissionLib.PreLoadShip("Beacon")


def Initialize(kMission):
    kSet = MissionLib.BuildRegion(Systems.Oriswell.Oriswell1)
    MissionLib.PlaceShip(kSet, "Beacon", "Dead Beacon", (14.0, 130.0, -4.0), (0.2, 1.0, 0.25))
    MissionLib.ShowRegion(kSet, (0.0, 0.0, 0.0), (0.0, 1.0, 0.0))


def Terminate(kMission):
    pass
