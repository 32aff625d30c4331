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

Visuals.DefineAnimations()
Scenery.DefineAnimations()

MainMenu.Backdrop.Show()
