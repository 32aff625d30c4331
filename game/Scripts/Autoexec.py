"""Runs first of all content, and stays: what must outlive a mission is imported here."""
import App
import FontsAndIcons
import BridgeHandlers
import Camera
import CameraModes
import CinematicInterfaceHandlers
import Effects
import loadspacehelper
import MissionLib
import Systems.Oriswell.Oriswell1
import TacticalInterfaceHandlers

# Importing a hardpoint module creates its properties, so a mission that imported it first would leave them behind.
for sClass in ("Beacon", "Chandler", "Lampwright", "Lighthall", "Snuffer"):
    loadspacehelper.ClassModule(sClass)
    loadspacehelper.HardpointModule(sClass)


def ShowSky():
    """The sky of Oriswell behind the menu, until a mission shows its own."""
    kSet = MissionLib.BuildRegion(Systems.Oriswell.Oriswell1)
    kSet.CreateCamera(0, 0, 0, 0, 0, 0, 1, "Menu Camera")
    MissionLib.Place(kSet.GetCamera("Menu Camera"), (0.0, 0.0, 0.0), (-0.42, 1.0, 0.02))
    App.g_kSetManager.MakeRenderedSet(kSet.GetName())


ShowSky()
