"""How a round stands. The host keeps this record and sends it to everybody."""
import struct

import App

TEAMS = (App.TEAM_TRIMMERS, App.TEAM_SNUFFERS)
NO_TIME_LIMIT = -1

HEADER = struct.Struct("<i?iiiB")   # round, is it over, seconds left, the two teams' points, the number of players
SCORE = struct.Struct("<bBii")      # net ID, team, kills, deaths


class Score:
    def __init__(self, iNetID, eTeam=App.TEAM_NONE, iKills=0, iDeaths=0):
        self.iNetID, self.eTeam, self.iKills, self.iDeaths = iNetID, eTeam, iKills, iDeaths

    @property
    def sName(self):
        return App.MultiplayerGame_Cast(App.Game_GetCurrentGame()).GetPlayerName(self.iNetID) or ""


class Standings:
    def __init__(self, sMission="", iRound=0):
        self.sMission, self.iRound = sMission, iRound   # rounds count from 1
        self.bOver = False
        self.iSecondsLeft = NO_TIME_LIMIT
        self.dTeamPoints = dict.fromkeys(TEAMS, 0)
        self.dScores = {}   # by net ID

    def Pack(self):
        lParts = [HEADER.pack(self.iRound, self.bOver, self.iSecondsLeft, *self.dTeamPoints.values(), len(self.dScores))]
        lParts += [SCORE.pack(k.iNetID, k.eTeam, k.iKills, k.iDeaths) for k in self.dScores.values()]
        return b"".join(lParts) + self.sMission.encode("latin-1")


def Unpack(sData):
    """None if the data is malformed."""
    kNew = Standings()
    try:
        kNew.iRound, kNew.bOver, kNew.iSecondsLeft, *lPoints, iPlayers = HEADER.unpack_from(sData)
        lScores = [Score(*SCORE.unpack_from(sData, HEADER.size + i * SCORE.size)) for i in range(iPlayers)]
    except struct.error:
        return None
    kNew.dTeamPoints = dict(zip(TEAMS, lPoints))
    kNew.dScores = {kScore.iNetID: kScore for kScore in lScores}
    kNew.sMission = sData[HEADER.size + iPlayers * SCORE.size:].decode("latin-1")
    return kNew if IsMissionName(kNew.sMission) else None


def IsMissionName(sModule):
    """The name is imported, so it must be that of a match."""
    lParts = sModule.split(".")
    return len(lParts) == 4 and lParts[:2] == ["Multiplayer", "Episode"] and all(s.isidentifier() for s in lParts)
