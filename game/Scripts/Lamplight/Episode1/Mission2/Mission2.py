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
    Creak(kMission, kSet, kBeacon)


def Creak(kMission, kSet, kBeacon):
    """The dead beacon is heard where it hangs."""
    kCreak = kMission.LoadSound("data/Sounds/Beacon Creak.wav", "Beacon Creak", App.RKSound.LS_3D)
    kCreak.AttachToNode(kBeacon.GetNode())
    kCreak.SetMinMaxDistance(40.0, 500.0)
    kCreak.SetLooping(1)
    App.RKSoundRegion_GetRegion(kSet.GetName()).AddSound(kCreak)
    kCreak.Play()


def Terminate(kMission):
    pass
