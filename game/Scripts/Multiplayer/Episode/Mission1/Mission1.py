"""Lights Out: each for himself among the rocks of The Gravel, and a point for each kill."""
import math

import App
from Multiplayer import Match

RING = 230.0    # the players start on a circle around the field


class LightsOut(Match.Rules):
    REGION = "Oriswell2"

    def GetStart(self, iNumber, eTeam):
        fAngle = 2.0 * math.pi * iNumber / App.MultiplayerGame.MAX_PLAYERS
        fX, fY = math.sin(fAngle), -math.cos(fAngle)
        return (RING * fX, RING * fY, 0.0), (-fX, -fY, 0.0)


PreLoadAssets, InitNetwork, Terminate = Match.PreLoadAssets, Match.AddPlayer, Match.EndMission


def Initialize(kMission):
    Match.BeginMission(kMission, LightsOut())
