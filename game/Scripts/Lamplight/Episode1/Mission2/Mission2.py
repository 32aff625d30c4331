"""Dark Lane: the great light of the lane is out."""
import App
import MissionLib
import Systems.Oriswell.Oriswell1


def PreLoadAssets(kMission):
    MissionLib.PreLoadShip("Beacon")


def Initialize(kMission):
    kSet = MissionLib.BuildRegion(Systems.Oriswell.Oriswell1)
    kBeacon = MissionLib.PlaceShip(kSet, "Beacon", "Dead Beacon", (14.0, 130.0, -4.0), (0.2, 1.0, 0.25))
    kBeacon.SetAngularVelocity(App.NiPoint3(0.06, 0.11, 0.03), App.PhysicsObjectClass.DIRECTION_WORLD_SPACE)    # nobody holds it
    MissionLib.ShowRegion(kSet, (0.0, 0.0, 0.0), (0.0, 1.0, 0.0))


def Terminate(kMission):
    pass
