"""What the lobby shows of this mission."""
from Multiplayer.Lobby import Pieces

SYSTEM = 1     # see SpeciesToSystem
LIMITS = (120, 300, 600)


def GetMissionName():
    return Pieces.Text("Mission2 Name")


def GetMissionShortName():
    return GetMissionName().GetCString()


def GetMissionDescription():
    return Pieces.Text("Mission2 Description")
