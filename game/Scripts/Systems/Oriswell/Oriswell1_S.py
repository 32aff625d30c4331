"""What always lies in Oriswell1: the planet Sedge, the station Helmsreach, and the light of the sun."""
import App

# Model, name, place, scale, and how far it is tilted towards us.
LANDMARKS = (
    ("data/Models/Planets/Sedge/Sedge.NIF", "Sedge", (3000.0, 9000.0, -4400.0), 36.0, 1.1),
    ("data/Models/Ships/Lighthall/Lighthall.NIF", "Helmsreach", (-360.0, 1350.0, 80.0), 1.0, 0.0),
)


def Initialize(kSet):
    kSet.CreateAmbientLight(0.42, 0.47, 0.58, 0.38, "Sky")
    kSet.CreateDirectionalLight(1.0, 0.94, 0.82, 1.25, 0.8, 0.25, -0.5, "Sun")
    for sLight in ("Sky", "Sun"):
        kSet.GetLight(sLight).IlluminateEntireSet()
    for sModel, sName, tPlace, fScale, fTilt in LANDMARKS:
        kModel = App.g_kModelManager.CloneModel(sModel)
        if not kModel: # not built yet
            continue
        kLandmark = App.ObjectClass_Create(kModel)
        kSet.AddObjectToSet(kLandmark, sName)
        kLandmark.SetTranslateXYZ(*tPlace)
        kLandmark.SetScale(fScale)
        kLandmark.SetAngleAxisRotation(fTilt, 1.0, 0.0, 0.0)
        kLandmark.UpdateNodeOnly()
