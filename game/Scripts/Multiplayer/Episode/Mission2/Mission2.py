"""Keep the Light: two teams at the beacon of Quenchwater. Each second gives a point to the one with more ships near it."""
import App
from Distances import GetDistance
from Multiplayer import Match

NEAR = 100.0
START_DISTANCE, START_SPACING = 160.0, 8.0


class KeepTheLight(Match.Rules):
    REGION = "Quenchwater1"
    HAS_TEAMS = True

    def GetStart(self, iNumber, eTeam):
        fSide = -1.0 if eTeam == Match.TEAMS[0] else 1.0
        return (-START_SPACING * iNumber, fSide * START_DISTANCE, 0.0), (0.0, -fSide, 0.0)

    def Prepare(self, kSet):
        App.ShipClass_GetObject(kSet, "Beacon").SetHurtable(0)

    def CountSecond(self, kSet, kStandings):
        kBeacon = App.ShipClass_GetObject(kSet, "Beacon")
        dShips = dict.fromkeys(Match.TEAMS, 0)
        for kScore in kStandings.dScores.values():
            if kScore.eTeam in dShips and IsNear(Match.GetShip(kScore.iNetID), kBeacon):
                dShips[kScore.eTeam] += 1
        eBehind, eAhead = sorted(dShips, key=dShips.get)
        if dShips[eAhead] > dShips[eBehind]:
            kStandings.dTeamPoints[eAhead] += 1


def IsNear(kShip, kBeacon):
    bBothHere = kShip and kBeacon and App.ShipClass_GetObjectByID(kBeacon.GetContainingSet(), kShip.GetObjID())
    return bool(bBothHere) and GetDistance(kShip, kBeacon) <= NEAR


PreLoadAssets, InitNetwork, Terminate = Match.PreLoadAssets, Match.AddPlayer, Match.EndMission


def Initialize(kMission):
    Match.BeginMission(kMission, KeepTheLight())
