"""What always lies in Oriswell1: the sun, the planet Sedge and the station Helmsreach."""
import App
import Scenery
from Missions.Places import PlaceShip


def Initialize(kSet):
    Scenery.AddSun(kSet, (-2600.0, 9000.0, 700.0))
    AddSedge(kSet)
    AddHelmsreach(kSet)


def AddSedge(kSet):
    kSedge = App.Planet_Create(900.0, "data/Models/Planets/Sedge/Sedge.NIF")
    kSedge.SetAtmosphereRadius(36.0)    # as far as the blue edge reaches
    kSedge.SetEnvironmentalShieldDamage(60.0)
    kSedge.SetEnvironmentalHullDamage(40.0)
    kSedge.SetTranslateXYZ(900.0, 4200.0, -420.0)
    kSedge.SetAngleAxisRotation(0.35, 0.0, 1.0, 0.0)
    kSet.AddObjectToSet(kSedge, "Sedge")


def AddHelmsreach(kSet):
    PlaceShip(kSet, "Lighthall", "Helmsreach", (-3.6, 13.5, 0.8))
