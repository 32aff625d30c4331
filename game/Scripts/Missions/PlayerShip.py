"""The player's ship: where she is, and who flies her."""
import math
import sys

import App
import Camera
import Later
import LoadBridge
import loadspacehelper
import Visuals
from AI.Player import PlayerWarp
from Bridge import EngineerMenuHandlers, Officers, Remarks, Speech
from Distances import GetDistance
from Missions.Running import GetTime

SOUND = 0.95                # above this share of its condition, nothing on a subsystem wants mending
WRECKAGE = 0.01             # what is left of the last part of a system
WEAK_PLANT = 0.5            # below that share, shields and weapons leave hardly any power for engines and sensors
LONGEST_WAIT, CHECK_TIME = 240.0, 0.5   # seconds for which orders wait for her engines, and between two looks at them
EARLIER_BATTERY = 14000.0   # the limit of her main battery in the games that earlier versions saved
FIELD_OF_VIEW = math.cos(math.radians(40.0))    # what lies farther from the bow is out of the picture

g_tPlayerAI = None          # the station that gave her an AI, and that AI's ID
g_iWaiting = App.NULL_ID    # the step of a scene that waits for her


def PlacePlayer(kSet, sPlacement):
    """Puts the player's ship on a placement, at rest, and shows her. She is built for the first mission only, and comes along
    to the others; the region that she leaves for it is deleted. If she is on a warp there, she arrives by herself."""
    global g_tPlayerAI, g_iWaiting
    Visuals.PreLoad()
    kPlayer = App.Game_GetCurrentPlayer()
    if not kPlayer:
        g_tPlayerAI, g_iWaiting = None, App.NULL_ID
        kPlayer = loadspacehelper.CreateShip("Lampwright", kSet, "Candlewether")
        kPlayer.SetDestroyBrokenSystems(0)  # a piece that breaks off would take its systems for good
        kPlayer.GetTractorBeamSystem().SetInvincible(1)     # there is work for it right after a fight
        kPlayer.AddPythonFuncHandlerForInstance(App.ET_SUBSYSTEM_DESTROYED, __name__ + ".SaveSubsystem")
        App.Game_GetCurrentGame().SetPlayer(kPlayer)
    kWarp = GetWarp(kPlayer)
    if not kWarp or kWarp.GetDestination() != kSet.GetRegionModule():
        Berth(kPlayer, kSet, sPlacement)
    bOnBridge = LoadBridge.GetSet() and not App.TopWindow_GetTopWindow().IsTacticalVisible()
    App.g_kSetManager.MakeRenderedSet(LoadBridge.SET if bOnBridge else kPlayer.GetContainingSet().GetName())
    Camera.Cut()
    return kPlayer


def SaveSubsystem(kPlayer, kEvent):
    """The last part of a system can always be mended: without sensors, engines or weapons she could neither win nor lose."""
    kSubsystem = App.ShipSubsystem_Cast(kEvent.GetSource())
    kSystem = kSubsystem.GetParentSubsystem()
    tParts = kSystem.GetChildSubsystems() if kSystem else ()
    if not kSubsystem.IsCritical() and not any(kPart.GetCondition() > 0.0 for kPart in tParts):
        kSubsystem.SetConditionPercentage(WRECKAGE)
    kPlayer.CallNextHandler(kEvent)


def UpdatePowerPlant():
    """After a load. A saved game has the hardpoints of its time, and earlier ones let a fight empty the battery on which the
    tractor beam draws."""
    kPlayer = App.Game_GetCurrentPlayer()
    kPlant = kPlayer and kPlayer.GetPowerSubsystem()
    if not kPlant or kPlayer.GetScript() != "ships.Lampwright" or kPlant.GetMainBatteryLimit() != EARLIER_BATTERY:
        return
    fPower = kPlant.GetMainBatteryPower() + kPlant.GetBackupBatteryPower()
    for sValue in ("MainBatteryLimit", "BackupBatteryLimit", "MainConduitCapacity", "BackupConduitCapacity"):
        fValue = getattr(loadspacehelper.HardpointModule("Lampwright").PowerPlant, "Get" + sValue)()
        getattr(kPlant.GetProperty(), "Set" + sValue)(fValue)
    kPlant.SetMainBatteryPower(0.0)
    kPlant.SetBackupBatteryPower(0.0)
    kPlant.AddPower(fPower)     # fills the main battery first
    if kBridge := LoadBridge.GetSet():
        Remarks.ConfigureForShip(kBridge, kPlayer)
    EngineerMenuHandlers.ConfigureForShip(kPlayer)


def Berth(kPlayer, kSet, sPlacement):
    if not App.ShipClass_GetObjectByID(kSet, kPlayer.GetObjID()):
        kLeft = kPlayer.GetContainingSet()
        kSet.AddObjectToSet(kPlayer, kPlayer.GetName())
        Camera.FollowPlayer()
        if kLeft and kLeft.GetRegionModule():
            App.g_kSetManager.DeleteSet(kLeft.GetName())
    kPlayer.StopInSystemWarp()
    kPlayer.CompleteStop()
    kPlayer.SetVelocity(App.NiPoint3(0.0, 0.0, 0.0))
    kPlayer.SetAngularVelocity(App.NiPoint3(0.0, 0.0, 0.0), App.PhysicsObjectClass.DIRECTION_MODEL_SPACE)
    kPlayer.PlaceObjectByName(sPlacement)
    kPlayer.UpdateNodeOnly()


def Refit(kShip):
    """Repairs everything, and fills up torpedoes and probes, as a harbour does."""
    kShip.RemoveVisibleDamage()
    for kSubsystem in loadspacehelper.AllSubsystems(kShip.GetSubsystems()):
        kSubsystem.SetConditionPercentage(1.0)
    if kTorpedoes := kShip.GetTorpedoSystem():
        for iType in range(kTorpedoes.GetNumAmmoTypes()):
            kTorpedoes.FillAmmoType(iType)
    if kSensors := kShip.GetSensorSubsystem():
        kSensors.SetNumProbes(kSensors.GetProperty().GetMaxProbes())


def RefitPlayer(kAction):
    """A step of a scene."""
    if kPlayer := App.Game_GetCurrentPlayer():
        Refit(kPlayer)


def IsPlayerHurt():
    tSubsystems = App.Game_GetCurrentPlayer().GetSubsystems()
    return any(kSubsystem.GetConditionPercentage() < SOUND for kSubsystem in loadspacehelper.AllSubsystems(tSubsystems))


def CanPlayerMove():
    """Whether her engines work, and her power plant can feed them. A ship without any never moves, and nothing waits for her."""
    kPlayer = App.Game_GetCurrentPlayer()
    kEngines, kPlant = kPlayer.GetImpulseEngineSubsystem(), kPlayer.GetPowerSubsystem()
    return not (kEngines and kEngines.IsDisabled() or kPlant and kPlant.GetConditionPercentage() < WEAK_PLANT)


def WaitForEngines(kAction, sRegion=None):
    """A step of a scene before orders for which she must be able to move, and be in that region, the name of a module. They come
    late rather than never, should the crew need too long to mend her."""
    global g_iWaiting
    if IsReady(sRegion):
        return 0
    g_iWaiting = kAction.GetObjID()
    Speech.GiveWay(kAction)
    if not CanPlayerMove():
        Officers.Warn("Engineer", "WorksOrders")
    Later.Call(CHECK_TIME, LookAtEngines, g_iWaiting, GetTime() + LONGEST_WAIT, sRegion)
    return 1


def LookAtEngines(kAction, iStep, fEnd, sRegion=None):
    """Unless the scene is over, its step ends when she is ready."""
    if kStep := Speech.FindAction(iStep):
        if IsReady(sRegion, GetTime() > fEnd):
            kStep.Completed()
        else:
            Later.Call(CHECK_TIME, LookAtEngines, iStep, fEnd, sRegion)


def IsReady(sRegion, bAnyhow=False):
    return (bAnyhow or CanPlayerMove()) and (not sRegion or IsPlayerIn(sys.modules[sRegion]) and not IsPlayerLeaving())


def IsAwaited():
    """Whether orders wait for her."""
    return bool(Speech.FindAction(g_iWaiting))


# -- Where she is -------------------------------------------------------------------------------------------------------------

def GetWarp(kShip):
    kEngines = kShip.GetWarpEngineSubsystem()
    return kEngines and kEngines.GetWarpSequence()


def IsPlayerIn(kRegion):
    """False while she warps."""
    kPlayer = App.Game_GetCurrentPlayer()
    kSet = kPlayer and kPlayer.GetContainingSet()
    return bool(kSet and kSet.GetName() == kRegion.GetSetName() and not GetWarp(kPlayer))


def IsPlayerLeaving():
    """Whether the helm turns her for a warp, which has not begun yet."""
    kAI = App.Game_GetCurrentPlayer().GetAI()
    return bool(kAI and kAI.GetName() == PlayerWarp.NAME)


def IsPlayerAway(kRegion):
    """Whether she cannot see anything there. That is true while she warps, but not before the region is behind her."""
    kPlayer = App.Game_GetCurrentPlayer()
    kSet = kPlayer and kPlayer.GetContainingSet()
    return bool(kSet) and kSet.GetName() != kRegion.GetSetName()


def IsPlayerNear(sObject, fDistance):
    """False while the object is not in the player's set."""
    kPlayer = App.Game_GetCurrentPlayer()
    kSet = kPlayer and kPlayer.GetContainingSet()
    kObject = kSet and App.ObjectClass_GetObject(kSet, sObject)
    return bool(kObject) and GetDistance(kPlayer, kObject) <= fDistance


def IsPlayerFacing(kObject):
    """Whether the captain sees it from the bridge and from behind her ship."""
    kPlayer = App.Game_GetCurrentPlayer()
    kBearing = kObject.GetWorldLocation()
    kBearing.Subtract(kPlayer.GetWorldLocation())
    kBearing.Unitize()
    return kPlayer.GetWorldForwardRK().Dot(kBearing) > FIELD_OF_VIEW


# -- Who flies her ------------------------------------------------------------------------------------------------------------

def SetPlayerAI(sStation, kAI):
    """A station of the bridge takes over the player's ship."""
    global g_tPlayerAI
    if kPlayer := App.Game_GetCurrentPlayer():
        g_tPlayerAI = (sStation, kAI.GetID())
        kPlayer.SetAI(kAI, 0)


def ClearPlayerAI(sStation):
    """The player takes the ship back from that station. She goes straight on: by herself she would stop when an AI leaves her, but
    only after the order that has ended it. An AI that a mission has given her stays."""
    kPlayer = App.Game_GetCurrentPlayer()
    kAI = kPlayer and kPlayer.GetAI()
    if kAI and g_tPlayerAI == (sStation, kAI.GetID()):
        kPlayer.IncrementAIDoneIgnore()
        kPlayer.ClearAI()
        kPlayer.SetTargetAngularVelocityDirect(App.NiPoint3(0.0, 0.0, 0.0))
