"""Dark Lane: the great light of the lane is out."""
import App
import MissionLib
import Oriswell1_P
import Systems.Oriswell.Oriswell1


def PreLoadAssets(kMission):
    for sModel in ("Beacon", "Lampwright"):
        MissionLib.PreLoadShip(sModel)


def Initialize(kMission):
    kSet = MissionLib.BuildRegion(Systems.Oriswell.Oriswell1)
    Oriswell1_P.LoadPlacements(kSet.GetName())
    kBeacon = MissionLib.PlaceShipAt(kSet, "Beacon", "Dead Beacon", "Beacon Site")
    kBeacon.SetAngularVelocity(App.NiPoint3(0.06, 0.11, 0.03), App.PhysicsObjectClass.DIRECTION_WORLD_SPACE)    # nobody holds it
    MissionLib.PlacePlayer(kSet, "Lane Start")
    Creak(kMission, kSet, kBeacon)
    MissionLib.PlayScene(Arrival())


def Arrival():
    """Out of the dark in which the last mission ended."""
    kArrival = App.RKSequence_Create()
    kArrival.AppendAction(MissionLib.Action("FadeIn", 2.0))
    kArrival.AppendAction(MissionLib.Action("EndCutscene", 1.0), 1.0)
    return kArrival


def Creak(kMission, kSet, kBeacon):
    """The dead beacon is heard where it hangs."""
    kCreak = kMission.LoadSound("data/Sounds/Beacon Creak.wav", "Beacon Creak", App.RKSound.LS_3D)
    kCreak.AttachToNode(kBeacon.GetNode())
    kCreak.SetMinMaxDistance(3.0, 35.0)
    kCreak.SetLooping(1)
    App.RKSoundRegion_GetRegion(kSet.GetName()).AddSound(kCreak)
    kCreak.Play()


def Terminate(kMission):
    MissionLib.StopScenes()
