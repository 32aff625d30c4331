"""The keys that choose the player's target and set the alert level. A subtitle says what no panel shows."""
import math

import App
import Camera
import Firing
import Later
import PlayerOrders
import UIHelpers
from AI import Fighter
from Bridge import Refusals
from Distances import GetDistance
from Missions.Marks import GetMarked, IsMarked
from Missions.Running import GetMission

HANDLERS = (
    (App.ET_INPUT_TARGET_NEXT, "TargetNext"),
    (App.ET_INPUT_TARGET_PREV, "TargetPrevious"),
    (App.ET_INPUT_TARGET_NEAREST, "TargetNearest"),
    (App.ET_INPUT_TARGET_NEXT_ENEMY, "TargetNextEnemy"),
    (App.ET_INPUT_CLEAR_TARGET, "ClearTarget"),
    (App.ET_SET_ALERT_LEVEL, "SetAlertLevel"),
)
ALERT_TEXTS = ("Green Alert", "Yellow Alert", "Red Alert")
REPORT_TIME = 2.0           # seconds
LOOKOUT_TIME = 0.5          # between two looks for the next enemy

NonSerializedObjects = ("HANDLERS",)
g_iReport = App.NULL_ID     # the subtitle action that is showing
g_dVisited = {}             # the objects that a key has led to since it began anew: the rank that each had then, by its ID
g_tLastVisit = None         # the ID of the last one, and the name of that key's ranking
g_iLookout = App.NULL_ID    # the next look for an enemy, once the player has chosen one
g_iEnemy = App.NULL_ID      # the last one that he was given or has chosen


def Initialize():
    global g_iReport, g_tLastVisit, g_iLookout
    g_iReport = g_iLookout = App.NULL_ID    # each match counts its objects anew
    g_tLastVisit = None
    g_dVisited.clear()
    PlayerOrders.AddHandlers(__name__, HANDLERS)
    PlayerOrders.Watch(App.ET_TARGET_WAS_CHANGED, __name__ + ".TargetWasChanged")
    PlayerOrders.Watch(App.ET_OBJECT_EXPLODING, __name__ + ".ShipHasGone")
    PlayerOrders.Watch(App.ET_CLOAK_COMPLETED, __name__ + ".ShipHasGone")


# -- Targets ------------------------------------------------------------------------------------------------------------------

def TargetNext(kTop, kEvent):
    if kPlayer := PlayerOrders.Take(kEvent):
        TargetInTurn(kPlayer, ListCandidates(kPlayer), RankObject)


def TargetPrevious(kTop, kEvent):
    if kPlayer := PlayerOrders.Take(kEvent):
        TargetFirst(kPlayer, InTurn(kPlayer, ListCandidates(kPlayer)[::-1]))


def TargetNearest(kTop, kEvent):
    if kPlayer := PlayerOrders.Take(kEvent):
        TargetFirst(kPlayer, sorted(Candidates(kPlayer), key=GetDistanceTo))


def TargetNextEnemy(kTop, kEvent):
    if kPlayer := GetMission() and PlayerOrders.Take(kEvent):
        TargetInTurn(kPlayer, FindEnemies(kPlayer), RankEnemy)


def TargetInTurn(kPlayer, lObjects, fnRank):
    """Leads to each object once, however long the player looks at one, and then begins anew. It also does so when he has chosen a
    target in another way, such as by the other key. What matters most has the first turn, and a second one if it matters more
    by now."""
    global g_tLastVisit
    iTarget = kPlayer.GetTarget().GetObjID() if kPlayer.GetTarget() else App.NULL_ID
    if (iTarget, fnRank.__name__) != g_tLastVisit:
        g_dVisited.clear()
    lOthers = [kObject for kObject in InTurn(kPlayer, lObjects) if kObject.GetObjID() != iTarget]
    lNew = [kObject for kObject in lOthers if fnRank(kObject)[0] < g_dVisited.get(kObject.GetObjID(), math.inf)]
    if not lNew:
        g_dVisited.clear()
    lNext = sorted(lNew or lOthers or lObjects, key=fnRank)
    if lNext:
        g_tLastVisit = lNext[0].GetObjID(), fnRank.__name__
        g_dVisited[lNext[0].GetObjID()] = fnRank(lNext[0])[0]
    TargetFirst(kPlayer, lNext)


def AttackNextEnemy(kPlayer):
    """Returns false if there is none. While a mission marks enemies, those who only wait somewhere are left alone."""
    lEnemies = [kEnemy for kEnemy in FindEnemies(kPlayer) if IsAttacking(kEnemy) or IsMarked(kEnemy) or not GetMarked()]
    if lEnemies:
        TargetFirst(kPlayer, sorted(lEnemies, key=RankEnemy))
    return bool(lEnemies)


def TargetWasChanged(kTop, kEvent):
    """The player fires on at an enemy, whether he has chosen it by a key or in the target list, or the list has found it again. From then
    on he is given the next one whenever he fires and has none, until he chooses something else or nothing."""
    global g_iLookout, g_iEnemy
    kPlayer = App.Game_GetCurrentPlayer()
    if not Camera.IsPlayer(kEvent.GetDestination()) or not kPlayer.GetTarget():
        return
    Later.Cancel(g_iLookout)
    if HasEnemy(kPlayer):
        g_iEnemy = kPlayer.GetTarget().GetObjID()
        g_iLookout = Later.Call(LOOKOUT_TIME, KeepLookout)
        Firing.FireOn(kPlayer)


TargetIsBack = TargetWasChanged     # the handler's name in saved games of earlier versions


def ShipHasGone(kTop, kEvent):
    """If it was the player's target, he fires on at the next enemy at once."""
    if Later.Cancel(g_iLookout):
        KeepLookout(None)


def KeepLookout(kAction):
    """The next enemy may come long after the last one was beaten, or has left. Any other target is one that the player has chosen in this
    frame, and TargetWasChanged has yet to hear of it."""
    global g_iLookout
    kPlayer = App.Game_GetCurrentPlayer()
    if kPlayer and not kPlayer.IsDying():
        g_iLookout = Later.Call(LOOKOUT_TIME, KeepLookout)
        kTarget = kPlayer.GetTarget()
        if Firing.g_lHeldKeys and (not kTarget or kTarget.GetObjID() == g_iEnemy) and not HasThreat(kPlayer):
            AttackNextEnemy(kPlayer)


def IsEnemy(kObject):
    kMission = GetMission()
    return bool(kMission and kMission.GetEnemyGroup().IsNameInGroup(kObject.GetName()))


def HasEnemy(kPlayer):
    """Whether her target is an enemy."""
    return bool(kPlayer.GetTarget()) and IsEnemy(kPlayer.GetTarget())


def HasFriend(kPlayer):
    """Whether it is a friend."""
    kTarget, kMission = kPlayer.GetTarget(), GetMission()
    return bool(kTarget and kMission and kMission.GetFriendlyGroup().IsNameInGroup(kTarget.GetName()))


def HasThreat(kPlayer):
    """Whether her target is an enemy that is not beaten yet."""
    return HasEnemy(kPlayer) and not Fighter.IsBeaten(kPlayer.GetTarget().GetName())


def FindEnemies(kPlayer):
    """Those that she can choose as her target, but for the dying."""
    return [kObject for kObject in Candidates(kPlayer)
            if IsEnemy(kObject) and not Fighter.IsBeaten(kObject.GetName())]


def ClearTarget(kTop, kEvent):
    if kPlayer := PlayerOrders.Take(kEvent):
        Later.Cancel(g_iLookout)
        if kList := App.HXTargetMenu_GetTargetMenu():
            kList.ClearPersistentTarget()
        kPlayer.SetTarget(None)


def Candidates(kPlayer):
    kSet = kPlayer.GetContainingSet()
    return list(kSet.GetTargetableObjects(kPlayer)) if kSet else []


def ListCandidates(kPlayer):
    """In the order of the target list that the player sees. Only ships have a row there."""
    kList = App.HXTargetMenu_GetTargetMenu()

    def GetRow(kObject):
        kRow = kList and kList.GetObjectEntry(kObject)
        return kRow.GetParent().FindPos(kRow) if kRow else math.inf
    return sorted(Candidates(kPlayer), key=GetRow)


def RankObject(kObject):
    """Whoever attacks the player comes first, then what the player has to do with, in the order in which it was marked."""
    if IsAttacking(kObject):
        return 0, GetDistanceTo(kObject)
    return (1, GetMarked().index(kObject.GetName())) if IsMarked(kObject) else (2, 0)


def RankEnemy(kEnemy):
    """Of those who attack the player the nearest comes first, then of those that he has to do with, and then of the others."""
    return not IsAttacking(kEnemy), not IsMarked(kEnemy), GetDistanceTo(kEnemy)


def IsAttacking(kObject):
    kShip = App.ShipClass_Cast(kObject)
    return bool(kShip and IsEnemy(kShip) and Camera.IsPlayer(kShip.GetTarget()))


def GetDistanceTo(kObject):
    return GetDistance(App.Game_GetCurrentPlayer(), kObject)


def InTurn(kPlayer, lObjects):
    """The objects after the current target, then the others; the target itself comes last."""
    kTarget = kPlayer.GetTarget()
    lIDs = [kObject.GetObjID() for kObject in lObjects]
    iNext = lIDs.index(kTarget.GetObjID()) + 1 if kTarget and kTarget.GetObjID() in lIDs else 0
    return lObjects[iNext:] + lObjects[:iNext]


def TargetFirst(kPlayer, lObjects):
    """If there is none, the captain hears why."""
    if lObjects:
        kPlayer.SetTargetByID(lObjects[0].GetObjID())
        ReportTarget(kPlayer)
    else:
        Refusals.Explain(Refusals.Find(kPlayer.GetSensorSubsystem()) or Refusals.NOTHING_SEEN)


def ReportTarget(kPlayer):
    """The bridge has no list of targets, and its view screen shows only what lies ahead."""
    if App.TopWindow_GetTopWindow().IsBridgeVisible() and (kTarget := kPlayer.GetTarget()):
        Report(kTarget.GetDisplayName().GetCString())


# -- Alert level --------------------------------------------------------------------------------------------------------------

def SetAlertLevel(kTop, kEvent):
    """The ship gets an event of its own, so that all who follow its alert level learn of the order."""
    if kPlayer := PlayerOrders.Take(kEvent):
        App.g_kEventManager.AddEvent(UIHelpers.CreateEvent(App.ET_SET_ALERT_LEVEL, kPlayer, kEvent.GetInt()))
        App.g_kSoundManager.PlaySound("UIButtonClicked")
        Report(UIHelpers.GetText("Ships", ALERT_TEXTS[kEvent.GetInt()]).GetCString())


# -- The subtitle -------------------------------------------------------------------------------------------------------------

def Report(sText):
    """Replaces the last report."""
    global g_iReport
    if kShowing := App.RKAction_Cast(App.RKObject_GetRKObjectPtr(g_iReport)):
        kShowing.Abort()
    kReport = App.SubtitleAction_CreateC(sText)
    kReport.SetDuration(REPORT_TIME)
    g_iReport = kReport.GetObjID()
    kReport.Play()
