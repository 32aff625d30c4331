"""What lies behind the menu while no game runs: the Candlewether above Sedge, seen from a drifting camera."""
import math

import App
from CameraModes import Point
import Systems.Oriswell.Oriswell1
from Missions.Places import Place, PlaceShip

SET, CAMERA = "Menu", "Menu Camera"
PLANET_MODEL = "data/Models/Planets/Sedge/Sedge.NIF"

# The ship's lantern tower and lamp lie to the right of the menu's pages.
SHIP_POSITION, SHIP_HEADING, SHIP_UP = (0.9, 5.7, -0.36), (0.52, -0.80, -0.30), (0.156, -0.24, 0.91)
PLANET_POSITION, PLANET_SCALE, PLANET_TILT = (1700.0, 9000.0, -4900.0), 36.0, 1.7
DRIFT_RADIUS, DRIFT_PERIOD = 0.08, 48.0     # world units, seconds


def Show():
    Remove()
    kSet = App.SetClass_Create()
    App.g_kSetManager.AddSet(kSet, SET)
    Systems.Oriswell.Oriswell1.LoadBackdrops(kSet)
    kModel = App.g_kModelManager.CloneModel(PLANET_MODEL)
    if kModel:
        kPlanet = App.ObjectClass_Create(kModel)
        kSet.AddObjectToSet(kPlanet, "Sedge")
        kPlanet.SetTranslateXYZ(*PLANET_POSITION)
        kPlanet.SetScale(PLANET_SCALE)
        kPlanet.SetAngleAxisRotation(PLANET_TILT, 1.0, 0.0, 0.0)
        kPlanet.UpdateNodeOnly()
    kShip = PlaceShip(kSet, "Lampwright", "Candlewether", SHIP_POSITION)
    kShip.AlignToVectors(CreateDirection(SHIP_HEADING), CreateDirection(SHIP_UP))
    kShip.UpdateNodeOnly()

    # The sun stands behind Sedge. A second light shows the side of the ship that faces the camera.
    kSet.CreateAmbientLight(0.42, 0.47, 0.58, 0.14, "Sky")
    kSet.CreateDirectionalLight(1.0, 0.94, 0.82, 1.7, 0.3, -0.9, -0.3, "Sun")
    kSet.CreateDirectionalLight(0.95, 0.92, 0.9, 0.85, 0.45, 0.35, -0.82, "Fill")
    for sLight in ("Sky", "Sun"):
        kSet.GetLight(sLight).IlluminateEntireSet()
    kSet.GetLight("Fill").AddIlluminatedObject(kShip)
    kSet.CreateCamera(0, 0, 0, 0, 0, 0, 1, CAMERA)
    App.g_kSetManager.MakeRenderedSet(SET)
    Drift()


def CreateDirection(tDirection):
    kDirection = Point(tDirection)
    kDirection.Unitize()
    return kDirection


def Remove():
    App.g_kSetManager.DeleteSet(SET)


def Drift():
    """Moves the camera to where it is now, in real time. Returns false when the scene is not shown."""
    kSet = App.g_kSetManager.GetRenderedSet()
    kCamera = kSet and kSet.GetCamera(CAMERA)
    if kCamera:
        fAngle = 2 * math.pi * App.g_kVeldanModule.GetRealTime() / DRIFT_PERIOD
        Place(kCamera, (DRIFT_RADIUS * math.sin(fAngle), 0.0, DRIFT_RADIUS * math.sin(2 * fAngle) / 2), (0.0, 1.0, 0.0))
        kCamera.UpdateNodeOnly()
    return bool(kCamera)
