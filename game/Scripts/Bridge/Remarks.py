"""What the crew say without being asked, when something happens to the player's ship, and the bell that calls them."""
import App
import Camera
import Later
import Targeting
from Bridge import Officers
from UIHelpers import CreateEvent

REST_TIME = 60.0        # seconds before the same remark is made again
WEAK_SHIELD = 0.25
LOW_BATTERY = 0.5
BREAKDOWN_TIME = 4.0    # seconds until the engineer speaks of one; at the moment of the blow somebody else may be talking
BATTLE_TIME = 10.0      # seconds for which she counts as under fire after a hit
FIRE_TIME = 15.0        # seconds from the last explosion until the deckhand has put out the fire

# An event of the ship, who speaks, the line, and what must hold of the event. The more urgent remark on an event comes first.
OCCASIONS = (
    (App.ET_WEAPON_FIRED, "Tactical", "GunsFriend",
     lambda kEvent: IsShot(kEvent) and Targeting.HasFriend(App.Game_GetCurrentPlayer())),
    (App.ET_WEAPON_FIRED, "Tactical", "GunsFiring", lambda kEvent: IsShot(kEvent) and not HasFired()),
    (App.ET_WEAPON_HIT, "Tactical", "GunsUnderFire", lambda kHit: LacksTarget(App.Game_GetCurrentPlayer())),
    (App.ET_WEAPON_HIT, "Tactical", "GunsShields", lambda kHit: not kHit.IsHullHit() and kHit.GetCondition() < WEAK_SHIELD),
    (App.ET_SUBSYSTEM_POWER_CHANGED, "Engineer", "WorksAye", lambda kEvent: kEvent.GetFloat() > 1.0),
    (App.ET_MAIN_BATTERY_LEVEL_CHANGE, "Engineer", "WorksPower", None),
    (App.ET_REPAIR_COMPLETED, "Engineer", "WorksMended", lambda kEvent: kEvent.GetObjPtr().GetObjID() in g_lPromised),
)

NonSerializedObjects = ("OCCASIONS",)

g_dLastMade = {}            # game times, by line
g_lPromised = []            # IDs of the systems that the engineer has said he would mend
g_fLastHit = None           # game times
g_fLastShot = None
g_iFire = App.NULL_ID       # the call that ends it


def ConfigureForShip(kSet, kPlayer):
    global g_fLastHit, g_fLastShot
    g_dLastMade.clear()
    del g_lPromised[:]
    g_fLastHit = g_fLastShot = None
    dHandlers = {eType: __name__ + ".HandleOccasion" for eType, *_ in OCCASIONS}
    dHandlers[App.ET_SET_ALERT_LEVEL] = __name__ + ".RingBell"
    dHandlers[App.ET_SUBSYSTEM_DISABLED] = __name__ + ".HandleBreakdown"
    for eType, sHandler in dHandlers.items():
        App.g_kEventManager.RemoveBroadcastHandler(eType, kSet, sHandler, kPlayer)  # the ship may have been the player's before
        App.g_kEventManager.AddBroadcastPythonFuncHandler(eType, kSet, sHandler, kPlayer)
    if kPlant := kPlayer.GetPowerSubsystem():
        kLow = CreateEvent(App.ET_MAIN_BATTERY_LEVEL_CHANGE, kPlayer, 0.0)
        kPlant.GetMainBatteryWatcher().AddRangeCheck(LOW_BATTERY, App.FloatRangeWatcher.FRW_BELOW, kLow)


def RingBell(kSet, kEvent):
    if Camera.IsPlayer(kEvent.GetDestination()) and kEvent.GetInt() == App.ShipClass.RED_ALERT:
        App.RKSoundAction_Create("Alert Bell", App.RKSAF_RESTART).Play()


def HandleOccasion(kSet, kEvent):
    global g_fLastHit, g_fLastShot
    if not Camera.IsPlayer(kEvent.GetDestination()):    # the player has changed ships
        return
    if kEvent.GetEventType() == App.ET_WEAPON_HIT:
        g_fLastHit = App.g_kVeldanModule.GetGameTime()
    for eType, sOfficer, sLine, fnApplies in OCCASIONS:
        if eType == kEvent.GetEventType() and (not fnApplies or fnApplies(kEvent)):
            Remark(sOfficer, sLine)
    if kEvent.GetEventType() == App.ET_WEAPON_FIRED and IsShot(kEvent):
        g_fLastShot = App.g_kVeldanModule.GetGameTime()


def LacksTarget(kPlayer):
    """Without sensors there is none to choose."""
    kSensors = kPlayer.GetSensorSubsystem()
    return kSensors and not kSensors.IsDisabled() and not Targeting.HasEnemy(kPlayer)


def IsShot(kEvent):
    """The tractor beam is a weapon too."""
    return not App.TractorBeamProjector_Cast(kEvent.GetSource())


def HasFired():
    """Whether she did in the last minute, so that it is no news when she fires."""
    return g_fLastShot is not None and App.g_kVeldanModule.GetGameTime() < g_fLastShot + REST_TIME


def IsUnderFire():
    return g_fLastHit is not None and App.g_kVeldanModule.GetGameTime() < g_fLastHit + BATTLE_TIME


def Remark(sOfficer, sLine):
    """Returns whether it is made: not while anybody speaks, nor in a cutscene. A mission silences an officer by taking the initiative
    away."""
    kOfficer, fNow = Officers.Get(sOfficer), App.g_kVeldanModule.GetGameTime()
    if not kOfficer or not kOfficer.IsInitiativeOn() or fNow < g_dLastMade.get(sLine, -REST_TIME) + REST_TIME:
        return False
    if App.CharacterClass_IsSomeoneSpeaking() or App.TopWindow_GetTopWindow().IsCutsceneMode():
        return False
    g_dLastMade[sLine] = fNow
    kOfficer.SpeakLine(None, sLine, App.CSP_SPONTANEOUS)
    return True


def HandleBreakdown(kSet, kEvent):
    if not Camera.IsPlayer(kEvent.GetDestination()):
        return
    fNow = App.g_kVeldanModule.GetGameTime()
    if App.SensorSubsystem_Cast(kEvent.GetSource()) and fNow >= g_dLastMade.get("GlassBroken", -REST_TIME) + REST_TIME:
        g_dLastMade["GlassBroken"] = fNow
        Officers.Report("Science", "GlassBroken")   # no mere remark: the captain's list of targets is empty now
    Later.Call(BREAKDOWN_TIME, ReportBreakdown, kEvent.GetSource().GetObjID())


def ReportBreakdown(kAction, iSystem=App.NULL_ID):
    kPlayer, kSystem = App.Game_GetCurrentPlayer(), App.ShipSubsystem_Cast(App.RKObject_GetRKObjectPtr(iSystem))
    if not kPlayer or kPlayer.IsDying():
        return
    kRepairs = kPlayer.GetRepairSubsystem()
    if kRepairs and IsVital(kSystem) and kSystem.IsDisabled() and not kRepairs.IsBeingRepaired(kSystem):
        MendFirst(kRepairs, kSystem)
        g_lPromised.append(iSystem)
    elif Remark("Engineer", "WorksRepair"):
        g_lPromised.append(iSystem)


def IsVital(kSystem):
    """Without shields she dies, and without the Spyglass she is blind."""
    return App.ShieldClass_Cast(kSystem) or App.SensorSubsystem_Cast(kSystem)


def MendFirst(kRepairs, kSystem):
    """The engineer answers as he does when the captain chooses what is mended first."""
    kOrder = App.RKObjPtrEvent_Create()
    kOrder.SetEventType(App.ET_REPAIR_INCREASE_PRIORITY)
    kOrder.SetDestination(kRepairs)
    kOrder.SetObjPtr(kSystem)
    App.g_kEventManager.AddEvent(kOrder)


def StartFire():
    """A new explosion makes the fire last longer."""
    global g_iFire
    Later.Cancel(g_iFire)
    g_iFire = Later.Call(FIRE_TIME, EndFire)


def EndFire(kAction):
    Remark("Deckhand", "DeckFire")
