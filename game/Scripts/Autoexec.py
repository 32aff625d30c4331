"""Runs first of all content, and stays: what must outlive a mission is imported here."""
import App
import FontsAndIcons
import BridgeHandlers
import Camera
import CinematicInterfaceHandlers
import Effects
import MissionLib
import Systems.Oriswell.Oriswell1
import TacticalInterfaceHandlers
from ships import Beacon, Chandler, Lampwright, Lighthall, Snuffer


def ShowSky():
    """The sky of Oriswell behind the menu, until a mission shows its own."""
    kSet = MissionLib.BuildRegion(Systems.Oriswell.Oriswell1)
    kSet.CreateCamera(0, 0, 0, 0, 0, 0, 1, "Menu Camera")
    MissionLib.Place(kSet.GetCamera("Menu Camera"), (0.0, 0.0, 0.0), (-0.42, 1.0, 0.02))
    App.g_kSetManager.MakeRenderedSet(kSet.GetName())


ShowSky()
