"""What the lobby shows of this mission."""
from Multiplayer.Lobby import Pieces

SYSTEM = 0     # see SpeciesToSystem
LIMITS = (5, 10, 20)


def GetMissionName():
    return Pieces.Text("Mission1 Name")


def GetMissionShortName():
    return GetMissionName().GetCString()


def GetMissionDescription():
    return Pieces.Text("Mission1 Description")
