"""Runs first of all content, and stays: what must outlive a mission is imported here."""
import App
import FontsAndIcons
import Bridge.bridgeeffects
import BridgeHandlers
import Camera
import CameraModes
import CinematicInterfaceHandlers
import Effects
import loadspacehelper
import MainMenu.Backdrop
import MissionLib
import StylizedWindow
import Tactical.Tactical
import TacticalControlHandlers
import TacticalInterfaceHandlers
import Scenery
import Visuals

# Importing a hardpoint module creates its properties, so a mission that imported it first would leave them behind.
for sClass in ("Asteroid", "Beacon", "Chandler", "ColdWick", "Lampwright", "LaneLight", "Lighthall", "Probe", "Snuffer", "Taper"):
    loadspacehelper.ClassModule(sClass)
    loadspacehelper.HardpointModule(sClass)

Visuals.DefineAnimations()
Scenery.DefineAnimations()

MainMenu.Backdrop.Show()
