"""What always lies in Oriswell1: the planet Sedge, the station Helmsreach, and the light of the sun."""
import App
import MissionLib


def Initialize(kSet):
    AddLights(kSet)
    AddSedge(kSet)
    AddHelmsreach(kSet)


def AddLights(kSet):
    kSet.CreateAmbientLight(0.42, 0.47, 0.58, 0.38, "Sky")
    kSet.CreateDirectionalLight(1.0, 0.94, 0.82, 1.25, 0.8, 0.25, -0.5, "Sun")
    for sLight in ("Sky", "Sun"):
        kSet.GetLight(sLight).IlluminateEntireSet()


def AddSedge(kSet):
    kModel = App.g_kModelManager.CloneModel("data/Models/Planets/Sedge/Sedge.NIF")
    if not kModel: # not built yet
        return
    kSedge = App.ObjectClass_Create(kModel)
    kSet.AddObjectToSet(kSedge, "Sedge")
    kSedge.SetTranslateXYZ(3000.0, 9000.0, -4400.0)
    kSedge.SetScale(36.0)
    kSedge.SetAngleAxisRotation(1.1, 1.0, 0.0, 0.0)
    kSedge.UpdateNodeOnly()


def AddHelmsreach(kSet):
    MissionLib.PlaceShip(kSet, "Lighthall", "Helmsreach", (-3.6, 13.5, 0.8))
