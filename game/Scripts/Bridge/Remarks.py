"""What the crew say without being asked, when something happens to the player's ship, and the bell that calls them."""
import math

import App
import Camera
import Firing
import Later
import Targeting
from AI.PlainAI import BaseAI
from Bridge import Officers, Speech
from UIHelpers import CreateEvent

REST_TIME = 60.0        # seconds before the same remark is made again
VITAL_REST_TIME = 15.0  # the same for what the captain must know
WEAK_SHIELD, FRESH_SHIELD = 0.25, 0.6
HEAD_ON = math.cos(math.radians(15.0))  # the bow shield takes the fire of an enemy ahead, but not of one much farther off the bow
LOW_BATTERY = 0.5
WRECKED = 0.4           # below this share of the hull she is in danger
BREAKDOWN_TIME = 4.0    # seconds until the engineer speaks of one; at the moment of the blow somebody else may be talking
HARD_BLOW = 3.0         # the change of speed in a collision that is worth a word. She may also scrape along a rock for a while
BATTLE_TIME = 10.0      # seconds for which she counts as under fire after a hit
FIRE_TIME = 15.0        # seconds from the last explosion until the deckhand has put out the fire

# An event of the ship, who speaks, the line, and what must hold of the event. The more urgent remark on an event comes first.
OCCASIONS = (
    (App.ET_WEAPON_FIRED, "Tactical", "GunsFriend",
     lambda kEvent: IsShot(kEvent) and Targeting.HasFriend(App.Game_GetCurrentPlayer())),
    (App.ET_WEAPON_FIRED, "Tactical", "GunsFiring", lambda kEvent: IsShot(kEvent) and not HasFired()),
    (App.ET_WEAPON_HIT, "XO", "SecondWreck", lambda kHit: kHit.IsHullHit() and IsInDanger(App.Game_GetCurrentPlayer())),
    (App.ET_WEAPON_HIT, "Tactical", "GunsShowSide", lambda kHit: HasFreshSide(App.Game_GetCurrentPlayer())),
    (App.ET_WEAPON_HIT, "Tactical", "GunsUnderFire", lambda kHit: LacksTarget(App.Game_GetCurrentPlayer())),
    (App.ET_WEAPON_HIT, "Tactical", "GunsShields", lambda kHit: not kHit.IsHullHit() and kHit.GetCondition() < WEAK_SHIELD),
    (App.ET_PLAYER_TORPEDO_TYPE_CHANGED, "Tactical", "GunsFlints",
     lambda kEvent: App.TorpedoSystem_Cast(kEvent.GetSource()).GetAmmoTypeNumber() == Firing.FLINT),
    (App.ET_SUBSYSTEM_POWER_CHANGED, "Engineer", "WorksAye", lambda kEvent: kEvent.GetFloat() > 1.0),
    (App.ET_REPAIR_COMPLETED, "Engineer", "WorksMended", lambda kEvent: kEvent.GetObjPtr().GetObjID() in g_lPromised),
)
# Without these systems she is blind, or defenceless. Who says so at once, and the line.
VITAL = (
    (App.SensorSubsystem_Cast, "Science", "GlassBroken"),
    (App.ShieldClass_Cast, "Tactical", "GunsUnshielded"),
)

NonSerializedObjects = ("OCCASIONS", "VITAL")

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
    dHandlers[App.ET_OBJECT_COLLISION] = __name__ + ".HandleCollision"
    dHandlers[App.ET_MAIN_BATTERY_LEVEL_CHANGE] = dHandlers[App.ET_BACKUP_BATTERY_LEVEL_CHANGE] = __name__ + ".HandleLowBattery"
    for eType, sHandler in dHandlers.items():
        App.g_kEventManager.RemoveBroadcastHandler(eType, kSet, sHandler, kPlayer)  # the ship may have been the player's before
        App.g_kEventManager.AddBroadcastPythonFuncHandler(eType, kSet, sHandler, kPlayer)
    if kPlant := kPlayer.GetPowerSubsystem():
        for eType, kWatcher in ((App.ET_MAIN_BATTERY_LEVEL_CHANGE, kPlant.GetMainBatteryWatcher()),
                                (App.ET_BACKUP_BATTERY_LEVEL_CHANGE, kPlant.GetBackupBatteryWatcher())):
            kWatcher.AddRangeCheck(LOW_BATTERY, App.FloatRangeWatcher.FRW_BELOW, CreateEvent(eType, kPlayer, 0.0))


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
        if eType == kEvent.GetEventType() and fnApplies(kEvent):
            Remark(sOfficer, sLine)
    if kEvent.GetEventType() == App.ET_WEAPON_FIRED and IsShot(kEvent):
        g_fLastShot = App.g_kVeldanModule.GetGameTime()


def LacksTarget(kPlayer):
    """Without sensors there is none to choose."""
    kSensors = kPlayer.GetSensorSubsystem()
    return kSensors and not kSensors.IsDisabled() and not Targeting.HasEnemy(kPlayer)


def HasFreshSide(kShip):
    """Whether she turns a bow without a shield to the enemy, and could show him a side that has one."""
    kShields = kShip.GetShields()
    if not kShields or kShields.IsDisabled() or not Targeting.HasThreat(kShip):
        return False
    bHeadOn = BaseAI.GetBearing(kShip, kShip.GetTarget())[0].Dot(kShip.GetWorldForwardRK()) > HEAD_ON
    fBow, fPort, fStarboard = map(kShields.GetSingleShieldPercentage,
                                  (kShields.FRONT_SHIELDS, kShields.LEFT_SHIELDS, kShields.RIGHT_SHIELDS))
    return bHeadOn and fBow < WEAK_SHIELD and max(fPort, fStarboard) > FRESH_SHIELD


def IsInDanger(kShip):
    return kShip.GetHull().GetConditionPercentage() < WRECKED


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
    kOfficer = Officers.Get(sOfficer)
    if not kOfficer or not kOfficer.IsInitiativeOn() or not IsNews(sLine):
        return False
    if Speech.IsAnyoneSpeaking() or App.TopWindow_GetTopWindow().IsCutsceneMode():
        return False
    g_dLastMade[sLine] = App.g_kVeldanModule.GetGameTime()
    Officers.Say(sOfficer, sLine, App.CSP_SPONTANEOUS)
    return True


def IsNews(sLine, fRestTime=REST_TIME):
    return sLine not in g_dLastMade or App.g_kVeldanModule.GetGameTime() >= g_dLastMade[sLine] + fRestTime


def RemarkInSilence(fnRemark, sOfficer, sLine):
    """For what happens only once: while others speak, the function that calls this is called again later."""
    if Officers.Get(sOfficer) and IsNews(sLine) and not Remark(sOfficer, sLine):
        Later.Call(BREAKDOWN_TIME, fnRemark)


def HandleLowBattery(kSet, kEvent):
    if Camera.IsPlayer(kEvent.GetDestination()):
        WarnOfPower()


def WarnOfPower(kAction=None):
    """After a fight there is nothing left to spare."""
    kPlayer = App.Game_GetCurrentPlayer()
    if kPlayer and kPlayer.GetAlertLevel() != App.ShipClass.GREEN_ALERT:
        RemarkInSilence(WarnOfPower, "Engineer", "WorksPower")


def HandleCollision(kSet, kEvent):
    kShip = App.ShipClass_Cast(kEvent.GetDestination())
    if Camera.IsPlayer(kShip) and kEvent.GetCollisionForce() > HARD_BLOW * kShip.GetMass():
        Later.Call(BREAKDOWN_TIME, ReportCollision)


def ReportCollision(kAction):
    """In a cutscene it has done her no harm."""
    kPlayer = App.Game_GetCurrentPlayer()
    if kPlayer and not kPlayer.IsDying() and kPlayer.GetHull().GetDamage() > 0.0:
        RemarkInSilence(ReportCollision, *(("XO", "SecondWreck") if IsInDanger(kPlayer) else ("Engineer", "WorksDamage")))


def HandleBreakdown(kSet, kEvent):
    if not Camera.IsPlayer(kEvent.GetDestination()):
        return
    for fnCast, sOfficer, sLine in VITAL:
        if fnCast(kEvent.GetSource()) and IsNews(sLine, VITAL_REST_TIME):
            g_dLastMade[sLine] = App.g_kVeldanModule.GetGameTime()
            Officers.Warn(sOfficer, sLine)
    Later.Call(BREAKDOWN_TIME, ReportBreakdown, kEvent.GetSource().GetObjID())


def ReportBreakdown(kAction, iSystem=App.NULL_ID):
    """The engineer promises nothing for what is lost for good."""
    kPlayer, kSystem = App.Game_GetCurrentPlayer(), App.ShipSubsystem_Cast(App.RKObject_GetRKObjectPtr(iSystem))
    if not kPlayer or kPlayer.IsDying() or not kSystem or kSystem.GetCondition() <= 0.0:
        return
    kRepairs = kPlayer.GetRepairSubsystem()
    if kRepairs and IsVital(kSystem) and kSystem.IsDisabled() and not kRepairs.IsBeingRepaired(kSystem):
        MendFirst(kRepairs, kSystem)
        g_lPromised.append(iSystem)
    elif Remark("Engineer", "WorksRepair"):
        g_lPromised.append(iSystem)


def IsVital(kSystem):
    return any(fnCast(kSystem) for fnCast, *_ in VITAL)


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
