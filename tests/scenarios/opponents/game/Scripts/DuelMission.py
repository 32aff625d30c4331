"""The Candlewether rests with one Snuffer ahead and one to starboard. Nothing takes harm or is pushed aside."""
import App
import MissionLib


def PreLoadAssets(kMission):
    pass


def Initialize(kMission):
    kSet = App.SetClass_Create()
    App.g_kSetManager.AddSet(kSet, "Lane")
    App.g_kSetManager.MakeRenderedSet("Lane")
    kSet.SetProximityManagerActive(1)
    for sClass, sName, fX, fY in (("Lampwright", "Candlewether", 0.0, 0.0), ("Snuffer", "Snuffer 1", 0.0, 60.0),
                                  ("Snuffer", "Snuffer 2", 30.0, 0.0), ("Chandler", "Oatsheaf", 0.0, -900.0)):
        kShip = MissionLib.PlaceShip(kSet, sClass, sName, (fX, fY, 0.0))
        kShip.SetInvincible(1)
        kShip.SetStatic(1)
        if sName == "Candlewether":
            kShip.GetShields().TurnOff()
            kShip.GetHull().GetProperty().SetMaxCondition(1000.0)
            kShip.GetHull().SetConditionPercentage(1.0)
        else:
            kShip.SetHurtable(0)
    MissionLib.AddNames(kMission.GetFriendlyGroup(), "Candlewether", "Oatsheaf")
    MissionLib.AddNames(kMission.GetEnemyGroup(), "Snuffer 1", "Snuffer 2")


def Terminate(kMission):
    pass
