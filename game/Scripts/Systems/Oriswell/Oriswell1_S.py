"""What always lies in Oriswell1: the planet Sedge and the station Helmsreach."""
import App
import MissionLib


def Initialize(kSet):
    AddSedge(kSet)
    AddHelmsreach(kSet)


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
