"""What all matches share: rounds, the players' ships and the scores. It has no widgets; the lobby listens to its events.

The host counts and decides. Every second, and at each change, it sends the standings to all. They also name round and
mission, so a client finds out from any one of them that it has to begin anew.
"""
import importlib

import App
import Camera
import loadspacehelper
import MissionLib
import UIHelpers
import Visuals
from Multiplayer import MissionMenusShared, SpeciesToShip, SpeciesToTorp, Standings

# Sent to the game, on every machine.
ET_ROUND_STARTED, ET_NEEDS_SHIP, ET_SCORES_CHANGED, ET_ROUND_OVER, ET_SECOND = (
    App.VeldanModule_GetNextEventType() for i in range(5))

STANDINGS_MESSAGE, TEAM_MESSAGE = 44, 45

SHIPS = ("Lampwright", "Snuffer")   # to choose from
TEAMS = Standings.TEAMS
# Every machine builds them all, because a ship can only be sent into a set that exists.
REGIONS = ("Systems.Oriswell.Oriswell1", "Systems.Oriswell.Oriswell2", "Systems.Quenchwater.Quenchwater1")
INTERVAL = 15   # seconds between two rounds of a dedicated host
LATENESS = 10   # seconds for which a ship may be under way that was chosen before the round began
MOST_NEWS, NEWS_PER_SECOND = 100, 10    # how many standings a client reads, at once and in the long run

g_kRules = None     # while a mission runs
g_kStandings = Standings.Standings()
g_sAnnounced = None    # the standings, packed, at the last ET_SCORES_CHANGED
g_bShipOffered = False
g_iSecondsOver = 0
g_fRoundStart = 0.0     # in real time
g_lLateShips = []       # on the host: the IDs of ships that may be left over from the last round
g_iNewsLeft = MOST_NEWS     # on a client: how many standings he reads now


class Rules:
    """A mission derives from this, and hands an instance to BeginMission."""
    REGION = None       # the name of the set
    HAS_TEAMS = False   # without teams the kills decide, otherwise the teams' points

    def GetStart(self, iNumber, eTeam):
        """Position and heading of a new ship, for the player of that number."""
        raise NotImplementedError

    def Prepare(self, kSet):
        """On the host, when a round begins."""

    def CountSecond(self, kSet, kStandings):
        """On the host, in each second of a round."""


# -- For the lobby ------------------------------------------------------------------------------------------------------------

def HasTeams():
    return bool(g_kRules and g_kRules.HAS_TEAMS)


def GetScores():
    """The best player comes first."""
    return sorted(g_kStandings.dScores.values(), key=lambda kScore: (-kScore.iKills, kScore.iDeaths, kScore.iNetID))


def GetTeamScores():
    return dict(g_kStandings.dTeamPoints)


def GetTimeLeft():
    """In seconds; None without a limit."""
    return None if g_kStandings.iSecondsLeft == Standings.NO_TIME_LIMIT else g_kStandings.iSecondsLeft


def IsRoundOver():
    return g_kStandings.bOver


def NeedsShip():
    """Who is cut off from the match has no name in it any more, and reads why."""
    kNetwork = App.g_kVeldanModule.GetNetwork()
    return bool(g_kRules and App.g_kVeldanModule.IsClient() and not IsRoundOver() and not App.Game_GetCurrentPlayer() and
                kNetwork and kNetwork.GetName())


def ChooseShip(sClass, eTeam=App.TEAM_NONE):
    """Returns the player's new ship, or None if he may not have one now."""
    global g_bShipOffered
    kNetwork = App.g_kVeldanModule.GetNetwork()
    if not NeedsShip() or sClass not in SHIPS:
        return None
    if HasTeams():
        eTeam = eTeam if eTeam in TEAMS else TEAMS[0]
        Send(TEAM_MESSAGE, bytes([eTeam]), kNetwork.GetHostID())

    for kOld in FindShips(kNetwork.GetLocalID()):   # the host sends one back that was chosen too late in the last round
        kOld.GetContainingSet().DeleteObjectFromSet(kOld.GetName())
    sName = kNetwork.GetName().GetCString()
    while App.ObjectClass_GetObject(None, sName):   # a station, say; it would be renamed on the other machines
        sName += "'"
    tPlace, tForward = g_kRules.GetStart(App.g_kVeldanModule.GetPlayerNumber(), eTeam)
    kShip = loadspacehelper.CreateShip(sClass, GetArena(), sName)
    if kShip:   # all this before its creation is announced
        MissionLib.Place(kShip, tPlace, tForward)
        kShip.UpdateNodeOnly()
        kShip.SetNetPlayerID(kNetwork.GetLocalID())
        GetGame().SetPlayer(kShip)
        App.g_kSetManager.MakeRenderedSet(g_kRules.REGION)
        g_bShipOffered = False
    return kShip


def StartNextRound(sMission=None):
    """For the host. sMission is a module name; without one the mission stays."""
    if not App.g_kVeldanModule.IsHost() or not g_kRules:
        return
    if sMission and sMission != g_kStandings.sMission:
        LoadMission(sMission)
    else:
        BeginRound()


# -- For the game and its missions ----------------------------------------------------------------------------------------------

def Initialize(kGame):
    """This module outlives a match."""
    global g_kRules, g_kStandings, g_sAnnounced
    g_kRules, g_kStandings, g_sAnnounced = None, Standings.Standings(), None
    lHandlers = [(App.ET_NETWORK_MESSAGE_EVENT, "ReceiveMessage")]
    if App.g_kVeldanModule.IsHost():
        lHandlers += [(App.ET_OBJECT_CREATED_NOTIFY, "ObjectCreated"), (App.ET_OBJECT_EXPLODING, "CountKill"),
                      (App.ET_NETWORK_DELETE_PLAYER, "RemovePlayer")]
    for eType, sHandler in lHandlers:
        App.g_kEventManager.AddBroadcastPythonFuncHandler(eType, kGame, __name__ + "." + sHandler)


def PreLoadAssets(kMission):
    for sClass in SHIPS:
        MissionLib.PreLoadShip(sClass)


def BeginMission(kMission, kRules):
    global g_kRules
    g_kRules = kRules
    if App.g_kVeldanModule.IsClient():
        Visuals.PreLoad()
    kMission.AddPythonFuncHandlerForInstance(ET_SECOND, __name__ + ".PassSecond")
    MissionLib.CreateTimer(kMission, ET_SECOND, App.g_kVeldanModule.GetGameTime() + 1.0, 1.0, -1.0)
    BeginRound()
    if App.g_kVeldanModule.IsHost():
        GetGame().SetReadyForNewPlayers(1)
        if App.g_kVeldanModule.IsClient():
            AddPlayer(App.g_kVeldanModule.GetNetwork().GetLocalID())


def EndMission(kMission):
    global g_kRules
    g_kRules = None
    GetGame().DeletePlayerShipsAndTorps()
    if App.g_kVeldanModule.IsHost():
        GetGame().SetReadyForNewPlayers(0)


def AddPlayer(iNetID):
    """On the host, whenever a player has loaded a mission. A new one does not receive the group's messages yet."""
    g_kStandings.dScores.setdefault(iNetID, Standings.Score(iNetID))
    if iNetID != App.g_kVeldanModule.GetNetwork().GetLocalID():
        Send(STANDINGS_MESSAGE, g_kStandings.Pack(), iNetID)
    Publish()


def GetShip(iNetID):
    """That player's ship, while it lives."""
    kShip = GetGame().GetShipFromPlayerID(iNetID)
    return kShip if kShip and not kShip.IsDying() else None


def FindShips(iNetID):
    """All living ships of that player, in every region."""
    lShips = [App.ShipClass_Cast(kShip) for kSet in App.g_kSetManager.GetAllSets() for kShip in kSet.GetClassObjectList(App.CT_SHIP)]
    return [kShip for kShip in lShips if kShip.GetNetPlayerID() == iNetID and not kShip.IsDying()]


# -- Rounds -------------------------------------------------------------------------------------------------------------------

def GetGame():
    return App.MultiplayerGame_Cast(App.Game_GetCurrentGame())


def GetMission():
    return GetGame().GetCurrentEpisode().GetCurrentMission()


def GetArena():
    return App.g_kSetManager.GetSet(g_kRules.REGION)


def Post(eType):
    App.g_kEventManager.AddEvent(UIHelpers.CreateEvent(eType, GetGame()))


def LoadMission(sMission):
    App.g_kVarManager.SetStringVariable("Multiplayer", "Mission", sMission)
    GetGame().GetCurrentEpisode().LoadMission(sMission)


def BeginRound():
    """The host's standings go out before the objects of the new round, so clients have their sets ready for those."""
    global g_bShipOffered
    GetGame().DeletePlayerShipsAndTorps()
    bIsHost = App.g_kVeldanModule.IsHost()
    if bIsHost:
        ResetStandings()
    if not App.g_kVeldanModule.IsClient():  # a float cannot count frames after days
        App.g_kVeldanModule.SetGameTime(0.0)
    for sRegion in REGIONS:
        MissionLib.BuildRegion(importlib.import_module(sRegion))
    if bIsHost:
        g_kRules.Prepare(GetArena())
    if App.g_kVeldanModule.IsClient():
        ShowArena()
    Post(ET_ROUND_STARTED)
    g_bShipOffered = False
    OfferShip()


def ResetStandings():
    global g_kStandings, g_iSecondsOver, g_fRoundStart
    kOld, g_iSecondsOver, g_fRoundStart = g_kStandings, 0, App.g_kVeldanModule.GetRealTime()
    g_lLateShips.clear()
    g_kStandings = Standings.Standings(GetMission().GetScript(), kOld.iRound + 1)
    g_kStandings.dScores = {iNetID: Standings.Score(iNetID) for iNetID in kOld.dScores}
    if MissionMenusShared.g_iTimeLimit > 0:
        g_kStandings.iSecondsLeft = 60 * MissionMenusShared.g_iTimeLimit
    Publish()


def ShowArena():
    """Until the player has a ship, he looks from where it may start."""
    kCamera = Camera.GetCamera()
    GetArena().AddCameraToSet(kCamera, Camera.NAME)
    GetArena().SetActiveCamera(Camera.NAME)
    MissionLib.Place(kCamera, *g_kRules.GetStart(App.g_kVeldanModule.GetPlayerNumber(), TEAMS[0]))
    App.g_kSetManager.MakeRenderedSet(g_kRules.REGION)
    App.TopWindow_GetTopWindow().ForceTacticalVisible()


def OfferShip():
    global g_bShipOffered
    if NeedsShip() and not g_bShipOffered:
        g_bShipOffered = True
        Post(ET_NEEDS_SHIP)


def PassSecond(kMission, kEvent):
    global g_iNewsLeft
    g_iNewsLeft = min(g_iNewsLeft + NEWS_PER_SECOND, MOST_NEWS)
    if not g_kRules:
        return
    OfferShip()
    SortShips(kMission)
    if App.g_kVeldanModule.IsHost():
        CountSecond()


def SortShips(kMission):
    """Into the mission's groups, which give them their colours on the radar."""
    kNetwork = App.g_kVeldanModule.GetNetwork()
    kOwn = kNetwork and g_kStandings.dScores.get(kNetwork.GetLocalID())
    for kScore in g_kStandings.dScores.values() if kOwn else ():
        kShip = GetShip(kScore.iNetID)
        kGroup, kOther = kMission.GetEnemyGroup(), kMission.GetFriendlyGroup()
        if AreAllies(kScore, kOwn):
            kGroup, kOther = kOther, kGroup
        if kShip and not kGroup.IsNameInGroup(kShip.GetName()):
            kOther.RemoveName(kShip.GetName())
            kGroup.AddName(kShip.GetName())


def AreAllies(kOne, kOther):
    return kOne is kOther or (HasTeams() and kOne.eTeam == kOther.eTeam)


# -- What the host counts -----------------------------------------------------------------------------------------------------

def CountSecond():
    global g_iSecondsOver
    if not IsRoundOver():
        g_kRules.CountSecond(GetArena(), g_kStandings)
        if g_kStandings.iSecondsLeft > 0:
            g_kStandings.iSecondsLeft -= 1
    elif not App.g_kVeldanModule.IsClient():
        g_iSecondsOver += 1
        if g_iSecondsOver >= INTERVAL:
            return StartNextRound()
    Publish()


def CountKill(kGame, kEvent):
    kShip = App.ShipClass_Cast(kEvent.GetDestination())
    if not kShip or IsRoundOver():
        return
    kVictim, kKiller = (g_kStandings.dScores.get(iNetID) for iNetID in (kShip.GetNetPlayerID(), kEvent.GetFiringPlayerID()))
    if kVictim:
        kVictim.iDeaths += 1
    if kKiller and not (kVictim and AreAllies(kKiller, kVictim)):
        kKiller.iKills += 1
    Publish()


def RemovePlayer(kGame, kEvent):
    if g_kRules and g_kStandings.dScores.pop(kEvent.GetPlayerID(), None):
        Publish()


def ObjectCreated(kGame, kEvent):
    """A player has one ship, of a class that is offered. He cannot exchange it for a new one while it lives."""
    if kTorpedo := App.Torpedo_Cast(kEvent.GetDestination()):
        return kTorpedo.SetNetType(SpeciesToTorp.GetNetType(kTorpedo.GetModuleName()))
    kShip = App.ShipClass_Cast(kEvent.GetDestination())
    if not kShip or not kShip.IsPlayerShip():
        return
    lOthers = [kOther for kOther in FindShips(kShip.GetNetPlayerID()) if kOther.GetObjID() != kShip.GetObjID()]
    if kShip.GetNetType() not in map(SpeciesToShip.GetNetType, SHIPS) or any(k.GetObjID() not in g_lLateShips for k in lOthers):
        return GetGame().DeleteObjectFromGame(kShip)
    if not lOthers and App.g_kVeldanModule.GetRealTime() - g_fRoundStart < LATENESS:
        g_lLateShips.append(kShip.GetObjID())
    for kOther in lOthers:
        GetGame().DeleteObjectFromGame(kOther)


def HasReachedLimit():
    lPoints = g_kStandings.dTeamPoints.values() if HasTeams() else [k.iKills for k in g_kStandings.dScores.values()]
    return g_kStandings.iSecondsLeft == 0 or 0 < MissionMenusShared.g_iFragLimit <= max(lPoints, default=0)


def Publish():
    bEnds = not IsRoundOver() and HasReachedLimit()
    g_kStandings.bOver |= bEnds
    Send(STANDINGS_MESSAGE, g_kStandings.Pack())
    Announce(bEnds)


# -- Messages -----------------------------------------------------------------------------------------------------------------

def Send(iOpcode, sData, iNetID=None):
    """Without a net ID, from the host to all other players."""
    kNetwork = App.g_kVeldanModule.GetNetwork()
    if not kNetwork:
        return
    kMessage = App.RKMessage_Create()
    kMessage.SetData(bytes([iOpcode]) + sData, 1 + len(sData))
    kMessage.SetGuaranteed(1)
    if iNetID is None:
        kNetwork.SendRKMessageToGroup("NoMe", kMessage)
    else:
        kNetwork.SendRKMessage(iNetID, kMessage)


def ReceiveMessage(kGame, kEvent):
    """Runs for every message, also of other networks, so it gives up as early as it can."""
    kMessage = kEvent.GetMessage()
    kStream = kMessage.GetBufferStream()
    sData = bytearray(kMessage.GetDataLength())
    kStream.Read(sData, len(sData))
    if len(sData) < 2 or sData[0] not in (STANDINGS_MESSAGE, TEAM_MESSAGE):
        return
    kNetwork = App.g_kVeldanModule.GetNetwork()
    if not g_kRules or not kNetwork or kEvent.GetSource().GetObjID() != kNetwork.GetObjID():
        return
    if kNetwork.IsHost() and sData[0] == TEAM_MESSAGE:
        SetTeam(kMessage.GetFromID(), sData[1])
    elif not kNetwork.IsHost() and sData[0] == STANDINGS_MESSAGE and kMessage.GetFromID() == kNetwork.GetHostID():
        TakeStandings(Standings.Unpack(bytes(sData[1:])))


def SetTeam(iNetID, eTeam):
    """The others hear of it with the next second's standings."""
    if iNetID in g_kStandings.dScores and eTeam in TEAMS:
        g_kStandings.dScores[iNetID].eTeam = eTeam


def TakeStandings(kNew):
    """Each may begin a round, so a host who sends more than any match needs is not heard. The next second's say the same."""
    global g_kStandings, g_iNewsLeft
    if not kNew or g_iNewsLeft == 0:
        return
    g_iNewsLeft -= 1
    kOld, g_kStandings = g_kStandings, kNew
    if kNew.sMission != GetMission().GetScript():
        g_kStandings = Standings.Standings()    # as for a new player, they come again once the mission is loaded
        return LoadMission(kNew.sMission)
    if kOld.iRound and kNew.iRound != kOld.iRound:
        BeginRound()
    Announce(kNew.bOver and not (kOld.bOver and kOld.iRound == kNew.iRound))


def Announce(bRoundEnds):
    global g_sAnnounced
    if g_kStandings.Pack() != g_sAnnounced:
        g_sAnnounced = g_kStandings.Pack()
        Post(ET_SCORES_CHANGED)
    if bRoundEnds:
        Post(ET_ROUND_OVER)
