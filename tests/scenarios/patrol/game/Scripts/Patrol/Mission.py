"""A Snuffer prowls around the Oatsheaf in open space. The Candlewether is far away."""
import App
import loadspacehelper
from Patrol import SnufferAI


def PreLoadAssets(kMission):
    pass


def Initialize(kMission):
    kSet = App.SetClass_Create()
    App.g_kSetManager.AddSet(kSet, "Lane")
    kSet.SetProximityManagerActive(1)
    kSet.CreateAmbientLight(1.0, 1.0, 1.0, 1.0, "Light")
    AddShip(kSet, "Chandler", "Oatsheaf", 0.0, 0.0)
    AddShip(kSet, "Lampwright", "Candlewether", 2000.0, 0.0)
    kSnuffer = AddShip(kSet, "Snuffer", "Snuffer 1", 70.0, 0.0)
    kSnuffer.SetAI(SnufferAI.CreateAI(kSnuffer, "Oatsheaf", "Candlewether"))


def AddShip(kSet, sClass, sName, fX, fY):
    kShip = loadspacehelper.CreateShip(sClass, kSet, sName)
    kShip.SetTranslateXYZ(fX, fY, 0.0)
    kShip.UpdateNodeOnly()
    return kShip


def Terminate(kMission):
    pass
