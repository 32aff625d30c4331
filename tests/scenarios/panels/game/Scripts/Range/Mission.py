import App
import MissionLib
import Systems.Oriswell.Oriswell1


def PreLoadAssets(kMission):
    pass


def Initialize(kMission):
    kSet = MissionLib.BuildRegion(Systems.Oriswell.Oriswell1)
    for kShip in kSet.GetClassObjectList(App.CT_SHIP):
        kSet.DeleteObjectFromSet(kShip.GetName())
    MissionLib.PlacePlayer(kSet, "Player Start")
    for sName in ("Snuffer 1", "Snuffer 2"):
        kMission.GetEnemyGroup().AddName(sName)
    kMission.GetFriendlyGroup().AddName("Oatsheaf")


Terminate = PreLoadAssets
