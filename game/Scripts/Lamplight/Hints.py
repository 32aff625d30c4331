"""What a new captain is told about the controls.

Each hint is given once in a game, as a subtitle and in the mission log: when it is first needed, and until the captain has
done what it says. The one about enemies comes again under fire, and what the captain cannot do without after a while. In the
texts, [X] stands for the name of the key that sends the event ET_X, and [X 9] for the one that sends it with that number."""
import re

import App
import Camera
import Firing
import MissionLib
import Steering
import Targeting
import UIHelpers
from AI.PlainAI.BaseAI import GetBearing
from Bridge import CallMenu, Officers, Refusals, Remarks, Speech
from Missions.Advice import FiresPairs
from Missions.Marks import GetMarked

LONGEST_TIME, TIME_IN_BATTLE = 25.0, 10.0   # seconds for which a hint is shown
REMINDER_TIME = 60.0    # seconds after which some hints come again until they are followed
BEAM_RANGE = 30.0
WORK_DISTANCE = 20.0    # from which the crew mend the beacon
CATCHES = {"LightMoored": "Light 2", "BoatSaved": "Lamplighter", "FireShipHeld": "Fire Ship", "ThistledownSafe": "Thistledown"}
HURRIES = ("FireShipHeld", "BarleymowSafe", "ThistledownSafe")  # goals that leave no time to learn anything else
COLOR = (0.55, 0.9, 1.0)    # speech is white

g_lGiven = []           # text keys
g_lFollowed = []        # of the hints that are not needed any more
g_bTowing = False       # the captain has taken something in tow
g_sHint = None          # the text key of the last one, what it said, and its subtitle's ID
g_sLine = None
g_iSubtitle = App.NULL_ID
g_fLastTime = 0.0       # when it was given


def Forget():
    """For a new game. After a match this module stays loaded."""
    global g_sHint, g_sLine, g_iSubtitle, g_fLastTime, g_bTowing
    g_lGiven.clear()
    g_lFollowed.clear()
    g_sHint, g_sLine, g_iSubtitle, g_fLastTime, g_bTowing = None, None, App.NULL_ID, 0.0, False


def Start(kMission):
    MissionLib.CallEvery(kMission, 0.5, __name__ + ".Update")


def Update(kMission, kEvent):
    """Shows the most urgent hint, but none that talks over somebody."""
    kPlayer = App.Game_GetCurrentPlayer()
    bApply = kPlayer and not kPlayer.IsDying() and all(fnGetSystem(kPlayer) for fnGetSystem in NEEDED)
    if bApply:
        NoteTow(kPlayer)
    tHints = tuple(HINTS) if MissionLib.GetGoals() else WITHOUT_GOALS
    lNeeded = [sHint for sHint in tHints if bApply and CanBeFollowed(kPlayer, sHint) and HINTS[sHint][0](kPlayer)]
    lDone = [sHint for sHint in lNeeded if HINTS[sHint][1](kPlayer)]
    g_lFollowed.extend(sHint for sHint in lDone if sHint not in g_lFollowed)

    sShown = g_sHint if FindSubtitle() else None
    if sShown and (sShown not in lNeeded or sShown in lDone):
        FindSubtitle().Abort()
        sShown = None
    if sShown and Write(sShown) != g_sLine:     # a key was changed
        return Give(sShown)
    if App.TopWindow_GetTopWindow().IsCutsceneMode() or Speech.IsAnyoneSpeaking():
        return
    sNext = next((sHint for sHint in lNeeded if sHint == sShown or IsNews(sHint)), None)
    if sNext != sShown:
        Give(sNext)


def CanBeFollowed(kPlayer, sHint):
    """Not while the key that it asks for can do nothing."""
    return sHint not in SYSTEMS or not Refusals.Find(SYSTEMS[sHint](kPlayer))


def NoteTow(kPlayer):
    """Once a tow has been lost, how to get it home is news again."""
    global g_bTowing
    bWasTowing, g_bTowing = g_bTowing, HasBeamOn(kPlayer)
    if bWasTowing and not g_bTowing:
        for lHints in (g_lGiven, g_lFollowed):
            lHints[:] = [sHint for sHint in lHints if sHint not in ABOUT_TOWS]


def IsNews(sHint):
    if sHint == "HintEnemy" and Remarks.IsUnderFire():
        return True
    bReminder = sHint in REMINDERS and MissionLib.GetTime() > g_fLastTime + REMINDER_TIME
    return sHint not in g_lFollowed and (sHint not in g_lGiven or bReminder)


def FindSubtitle():
    return App.RKAction_Cast(App.RKObject_GetRKObjectPtr(g_iSubtitle))


def Write(sHint):
    return re.sub(r"\[(\w+)(?: (\d))?\]", lambda kMatch: GetKeyName(*kMatch.groups()), MissionLib.GetLine(sHint))


def Give(sHint):
    global g_sHint, g_sLine, g_iSubtitle, g_fLastTime
    if kLast := FindSubtitle():
        kLast.Abort()
    sLastLine, g_sLine = g_sLine, Write(sHint)
    kSubtitle = App.SubtitleAction_CreateC(g_sLine, 1.0)
    kSubtitle.SetDuration(LONGEST_TIME if IsAtPeace(App.Game_GetCurrentPlayer()) else TIME_IN_BATTLE)
    if sHint not in g_lGiven:
        g_lGiven.append(sHint)
    g_sHint, g_iSubtitle, g_fLastTime = sHint, kSubtitle.GetObjID(), MissionLib.GetTime()
    kSubtitle.Play()
    ColorLastSubtitle()
    if g_sLine != sLastLine:
        MissionLib.AddToLog(None, g_sLine)


def ColorLastSubtitle():
    kWindow = App.TopWindow_GetTopWindow().FindMainWindow(App.MWT_SUBTITLE)
    kLines = App.RKPane_Cast(App.RKPane_Cast(kWindow).GetNthChild(0))
    if kLine := App.RKParagraph_Cast(kLines.GetNthChild(kLines.GetNumChildren() - 1)):
        kLine.SetColor(UIHelpers.CreateColor(*COLOR))


def GetKeyName(sEvent, sNumber=None):
    """The key that was bound last. Keys that are held down send 1."""
    eType, kKeys = getattr(App, "ET_" + sEvent), App.g_kKeyboardBinding
    tKinds = ((kKeys.GET_INT_EVENT, int(sNumber)),) if sNumber else ((kKeys.GET_EVENT, 0), (kKeys.GET_BOOL_EVENT, 1))
    for iKey in (kKeys.FindKey(eType, *tKind) for tKind in tKinds):
        if iKey >= 0:
            return App.g_kInputManager.GetDisplayStringFromUnicode(iKey).GetCString()
    return MissionLib.GetLine("NoKey")


# -- When a hint is needed, and what shows that the captain has understood ------------------------------------------------------

def IsOutside(kPlayer):
    return App.TopWindow_GetTopWindow().IsTacticalVisible()


def IsInside(kPlayer):
    return not IsOutside(kPlayer)


def While(sGoal, sObject):
    """The hint is needed while that goal is open and the captain can choose the object as his target, but not in the middle of a
    fight."""
    return lambda kPlayer: sGoal in MissionLib.GetGoals() and IsInList(kPlayer, sObject) and not IsInBattle(kPlayer)


def IsInList(kPlayer, sObject):
    return any(kObject.GetName() == sObject for kObject in Targeting.Candidates(kPlayer))


def HasAsTarget(kPlayer, sObject):
    return bool(kPlayer.GetTarget()) and kPlayer.GetTarget().GetName() == sObject


def BoundFor(sObject):
    """It is followed once she is under way to the object."""
    return lambda kPlayer: HasAsTarget(kPlayer, sObject) and IsUnderWay(kPlayer)


def Fetching(sObject):
    """The same for what the beam has to catch: once she is near, HintBeam tells the rest."""
    return lambda kPlayer: BoundFor(sObject)(kPlayer) or IsTowing(kPlayer)


def HasLightAsTarget(kPlayer):
    kTarget = kPlayer.GetTarget()
    return kTarget and kTarget.GetName().startswith("Light ")


def IsToStopBarleymow(kPlayer):
    """Not before the other ship is safe, which strikes sooner."""
    return "ThistledownSafe" not in MissionLib.GetGoals() and While("BarleymowSafe", "Barleymow")(kPlayer)


def SeesFarther(kPlayer):
    return kPlayer.GetSensorSubsystem().GetPowerPercentageWanted() > 1.0


def IsTowing(kPlayer):
    return kPlayer.GetTractorBeamSystem().IsFiring()


def HasBeamOn(kPlayer):
    """Also while it waits for its target to come into reach: the key would switch it off."""
    return kPlayer.GetTractorBeamSystem().IsTryingToFire()


def IsToCatch(kPlayer):
    """Her target is near, and her orders tell her to catch it. The fire ship comes so fast that the beam has to wait for her."""
    tObjects = (sObject for sGoal, sObject in CATCHES.items() if sGoal in MissionLib.GetGoals() and HasAsTarget(kPlayer, sObject))
    bUnderWay = IsUnderWay(kPlayer) or Steering.IsIntercepting(kPlayer)     # the helm stops for a moment after a warp
    return any(MissionLib.IsPlayerNear(sObject, BEAM_RANGE) or sObject == "Fire Ship" and bUnderWay for sObject in tObjects)


def IsAstern(kPlayer):
    """What she has to catch lies astern, where the beam takes no hold."""
    bFree = IsToCatch(kPlayer) and not IsTowing(kPlayer)
    return bFree and GetBearing(kPlayer, kPlayer.GetTarget())[0].Dot(kPlayer.GetWorldForwardRK()) < 0.0


def IsWithinBeam(kPlayer):
    return IsToCatch(kPlayer) and not IsAstern(kPlayer)


def IsTowingLight(kPlayer):
    return "LightMoored" in MissionLib.GetGoals() and Steering.IsTowing(kPlayer, App.ShipClass_GetObject(None, "Light 2"))


def IsUnderWay(kPlayer):
    return kPlayer.GetImpulse() > 0.0


def IsToSteer(kPlayer):
    kTarget = kPlayer.GetTarget()
    return kTarget and MissionLib.IsMarked(kTarget) and not Steering.IsTowing(kPlayer, kTarget)


def IsAtPeace(kPlayer):
    """The captain may also begin a fight that no goal is about."""
    bOrderedToFight = any(sGoal in MissionLib.GetGoals() for sGoal in ("OatsheafFree", "ColdWickBeaten"))
    return not bOrderedToFight and not Remarks.IsUnderFire()


def IsInBattle(kPlayer):
    return not IsAtPeace(kPlayer) and Targeting.FindEnemies(kPlayer)


def IsAtLeisure(kPlayer):
    """Not while the captain hunts somebody, or is in a hurry."""
    bBusy = Targeting.HasEnemy(kPlayer) or any(sGoal in HURRIES for sGoal in MissionLib.GetGoals())
    return IsAtPeace(kPlayer) and not bBusy


def LacksEnemyAsTarget(kPlayer):
    return IsInBattle(kPlayer) and not Targeting.HasEnemy(kPlayer)


def IsFightingEnemy(kPlayer):
    return IsInBattle(kPlayer) and Targeting.HasEnemy(kPlayer)


def IsFiringLances(kPlayer):
    return kPlayer.GetPhaserSystem().IsTryingToFire()


def HasFiredTorpedoes(kPlayer):
    """At her present target. Whoever only taps the key is not seen firing."""
    return Firing.g_dTargets.get(Firing.SECONDARY) == Firing.GetTargetID(kPlayer)


def CanFireTorpedoes(kPlayer):
    return IsFightingEnemy(kPlayer) and HasTorpedoes(kPlayer, kPlayer.GetTorpedoSystem().GetAmmoTypeNumber())


def HasTorpedoes(kPlayer, iKind):
    return kPlayer.GetTorpedoSystem().GetNumAvailableTorpsToType(iKind) > 0


def LacksEmbers(kPlayer):
    return IsFightingOutside(kPlayer) and not HasTorpedoes(kPlayer, Firing.EMBER) and HasTorpedoes(kPlayer, Firing.FLINT)


def IsWastingPairs(kPlayer):
    return IsFightingOutside(kPlayer) and FiresPairs(kPlayer)


def FiresSingly(kPlayer):
    return not FiresPairs(kPlayer)


def HasLoadedOthers(kPlayer):
    return kPlayer.GetTorpedoSystem().GetAmmoTypeNumber() != Firing.EMBER


def IsFightingOutside(kPlayer):
    return IsFightingEnemy(kPlayer) and IsOutside(kPlayer)


def IsFightingByHand(kPlayer):
    """The helm keeps the enemy in the picture by itself."""
    return IsFightingOutside(kPlayer) and not Steering.IsIntercepting(kPlayer)


def IsWatchingTarget(kPlayer):
    return Camera.GetMode() in Camera.TARGET_MODES


def IsBoundForQuenchwater(kPlayer):
    return "QuenchwaterCourse" in MissionLib.GetGoals() and not kPlayer.GetWarpEngineSubsystem().IsDisabled()


def IsBoundForBeacon(kPlayer):
    """Whoever has no probe finds the raiders from there. But not in a pause of the fight: the leader comes back by herself."""
    kLeader = App.ShipClass_GetObject(None, "Cold Wick")
    bAtPeace = not Remarks.IsUnderFire() and not (kLeader and kLeader.IsCloaked())
    bHasNoProbe = While("CloudSearched", "Dead Beacon")(kPlayer) and not HasProbeLeft(kPlayer) and not HasProbe(kPlayer)
    return bHasNoProbe or While("ColdWickBeaten", "Dead Beacon")(kPlayer) and bAtPeace


def IsToLaunchProbe(kPlayer):
    return While("CloudSearched", "Dead Beacon")(kPlayer) and HasProbeLeft(kPlayer)


def HasProbeLeft(kPlayer):
    return kPlayer.GetSensorSubsystem().GetNumProbes() > 0


def HasProbe(kPlayer):
    """Under way."""
    return kPlayer.GetContainingSet().GetObject("Probe 1")


def IsOnHerWayToBeacon(kPlayer):
    """Or there already, or busy with an enemy."""
    bThere = MissionLib.IsPlayerNear("Dead Beacon", WORK_DISTANCE)
    return bThere or BoundFor("Dead Beacon")(kPlayer) or Targeting.HasEnemy(kPlayer)


def IsDim(kPlayer):
    """What her orders are about is there, but she cannot see it, since the captain has spared power on the sensors."""
    bHelps = HasDimmed(kPlayer) and not kPlayer.GetSensorSubsystem().IsDisabled()
    return bHelps and any(IsOutOfSight(kPlayer, sObject) for sObject in GetMarked())


def IsOutOfSight(kPlayer, sObject):
    """More power would show it. It does not help against a cloak."""
    kShip = App.ShipClass_GetObject(kPlayer.GetContainingSet(), sObject)
    return kShip and kShip.IsTargetable() and not kShip.IsCloaked() and not IsInList(kPlayer, sObject)


def HasDimmed(kPlayer):
    return kPlayer.GetSensorSubsystem().GetPowerPercentageWanted() < 1.0


def SeesWell(kPlayer):
    return not HasDimmed(kPlayer)


def IsCalledOutside(kPlayer):
    """The caller's face is only to be seen on the bridge."""
    return CallMenu.IsRinging() and IsOutside(kPlayer)


def IsWarping(kPlayer):
    return MissionLib.GetWarp(kPlayer)


def IsTalking(kPlayer):
    return Officers.GetOpenMenu()


# By text key, the most urgent first.
HINTS = {
    "HintCall": (IsCalledOutside, IsInside),
    "HintDim": (IsDim, SeesWell),
    "HintEnemy": (LacksEnemyAsTarget, Targeting.HasEnemy),
    "HintFire": (IsFightingEnemy, IsFiringLances),
    "HintCamera": (IsFightingByHand, IsWatchingTarget),
    "HintTorpedoes": (CanFireTorpedoes, HasFiredTorpedoes),
    "HintPairs": (IsWastingPairs, FiresSingly),
    "HintFlints": (LacksEmbers, HasLoadedOthers),
    "HintCourse": (IsBoundForQuenchwater, IsWarping),
    "HintBeacon": (IsBoundForBeacon, IsOnHerWayToBeacon),
    "HintRelight": (While("LampBrought", "Dead Beacon"), IsOnHerWayToBeacon),
    "HintBeam": (IsWithinBeam, HasBeamOn),
    "HintAstern": (IsAstern, Steering.IsIntercepting),
    "HintThistledown": (While("ThistledownSafe", "Thistledown"), Fetching("Thistledown")),
    "HintBarleymow": (IsToStopBarleymow, BoundFor("Barleymow")),
    "HintFireShip": (While("FireShipHeld", "Fire Ship"), Fetching("Fire Ship")),
    "HintFalseLight": (While("FalseLightOut", "Third Light"), IsFiringLances),
    "HintHome": (IsTowingLight, BoundFor("Anchor Stone")),
    "HintTow": (While("LightMoored", "Light 2"), Fetching("Light 2")),
    "HintSearch": (While("LightFound", "Light 1"), SeesFarther),
    "HintBoat": (While("BoatSaved", "Lamplighter"), Fetching("Lamplighter")),
    "HintProbe": (IsToLaunchProbe, HasProbe),
    "HintTarget": (While("LampRound", "Light 1"), HasLightAsTarget),
    "HintTurn": (IsToSteer, Steering.IsIntercepting),
    "HintOutside": (IsAtPeace, IsOutside),
    "HintSpeed": (IsOutside, IsUnderWay),
    "HintOrders": (IsAtLeisure, IsTalking),
}
REMINDERS = ("HintDim", "HintBeam", "HintHome", "HintTow", "HintSearch", "HintBoat", "HintProbe", "HintTarget", "HintTorpedoes",
             "HintFalseLight", "HintFireShip", "HintBarleymow", "HintThistledown", "HintCourse", "HintBeacon", "HintRelight")
SYSTEMS = {     # that the keys of some hints need
    "HintFire": App.ShipClass.GetPhaserSystem,
    "HintTorpedoes": App.ShipClass.GetTorpedoSystem,
    "HintPairs": App.ShipClass.GetTorpedoSystem,
    "HintFlints": App.ShipClass.GetTorpedoSystem,
    "HintBeam": App.ShipClass.GetTractorBeamSystem,
    "HintAstern": App.ShipClass.GetImpulseEngineSubsystem,
    "HintTurn": App.ShipClass.GetImpulseEngineSubsystem,
    "HintSpeed": App.ShipClass.GetImpulseEngineSubsystem,
}
# All hints are for a ship that has these.
NEEDED = (App.ShipClass.GetPhaserSystem, App.ShipClass.GetTorpedoSystem, App.ShipClass.GetTractorBeamSystem,
          App.ShipClass.GetSensorSubsystem, App.ShipClass.GetImpulseEngineSubsystem, App.ShipClass.GetWarpEngineSubsystem)
WITHOUT_GOALS = ("HintCall",)   # also given while the captain has no orders
ABOUT_TOWS = ("HintThistledown", "HintFireShip", "HintHome", "HintTow", "HintBoat", "HintBeam", "HintAstern")

NonSerializedObjects = ("CATCHES", "HURRIES", "HINTS", "REMINDERS", "SYSTEMS", "NEEDED", "WITHOUT_GOALS", "ABOUT_TOWS")
