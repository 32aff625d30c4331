"""The science officer's menu: scans that identify what the sensors see, and probes that see farther."""
import itertools

import App
import Later
import loadspacehelper
import Targeting
from Bridge import Officers, Refusals, Speech, StationMenu
from Distances import GetDistance
from Missions.Places import PlaceShip
from Missions.PlayerShip import GetWarp
from Missions.Running import GetMission
from Tactical.Interface.TacticalControlWindow import Text
from UIHelpers import CreateEvent

SCAN_TARGET, SCAN_AREA = range(2)
PROBE_SPEED = 15.0      # with which it leaves the ship
SILENCE = 0.5           # seconds after which she looks again whether anybody speaks
PROBE_DISTANCE = 20.0   # from which it looks at what it finds

g_iSweep = App.NULL_ID  # the sequence of a scan of the area


def Create():
    kMenu = StationMenu.Create("Science")
    for eScan, sText in ((SCAN_TARGET, "Scan Target"), (SCAN_AREA, "Scan Area")):
        StationMenu.AddButton(kMenu, App.HXButton_CreateW(Text(sText), CreateEvent(App.ET_SCAN, kMenu, eScan)))
    StationMenu.AddButton(kMenu, App.HXButton_CreateW(Text("Launch Probe"), CreateEvent(App.ET_LAUNCH_PROBE, kMenu)))
    kMenu.AddPythonFuncHandlerForInstance(App.ET_SCAN, __name__ + ".HandleScan")
    kMenu.AddPythonFuncHandlerForInstance(App.ET_LAUNCH_PROBE, __name__ + ".HandleProbe")


def HandleScan(kMenu, kEvent):
    kPlayer = App.Game_GetCurrentPlayer()
    kSensors = kPlayer and kPlayer.GetSensorSubsystem()
    if not kSensors:
        return
    if kSensors.IsDisabled() or not kSensors.GetPowerPercentageWanted():    # with empty batteries she can still do it
        Officers.Say(*Refusals.Find(kSensors))
    elif kEvent.GetInt() == SCAN_AREA:
        Sweep(kSensors)
    elif kTarget := kPlayer.GetTarget():
        kSensors.IdentifyObject(kTarget)
        Officers.Say("Science", "GlassAye")
        if kShip := App.ShipClass_Cast(kTarget):
            Officers.Report("Science", "GlassDamage" if kShip.GetHull().GetDamage() > 0.0 else "GlassSound")
    else:
        Officers.Say("Science", "GlassNoTarget")


def Sweep(kSensors):
    """One at a time: a second would take the boosted power for the usual one, and leave it on."""
    global g_iSweep
    if App.RKAction_Cast(App.RKObject_GetRKObjectPtr(g_iSweep)):
        return
    if kSweep := kSensors.ScanAllObjects():
        g_iSweep = kSweep.GetObjID()
        lSeen = [kObject.GetObjID() for kObject in Targeting.Candidates(App.Game_GetCurrentPlayer())]
        kSweep.AppendAction(App.RKScriptAction_Create(__name__, "ReportSweep", *lSeen))
        kSweep.Play()
        Officers.Say("Science", "GlassSweep")


def ReportSweep(kAction, *tSeen):
    """Only enemies whom the captain had not seen are worth a word: tSeen has the IDs of all that he saw before. One that is cloaked
    cannot be found, but its wake shows that it is there. She waits for silence, or her words could fall between two lines of a
    story."""
    if Speech.IsAnyoneSpeaking():
        Later.Call(SILENCE, ReportSweep, *tSeen)
        return
    kPlayer, kMission = App.Game_GetCurrentPlayer(), GetMission()
    kSet = kPlayer and kMission and kPlayer.GetContainingSet()
    kSensors = kPlayer and kPlayer.GetSensorSubsystem()     # he may have changed ships since
    if kSet and kSensors and not kSensors.IsDisabled():
        tEnemies = kMission.GetEnemyGroup().GetActiveObjectTupleInSet(kSet)
        bFound = any(kEnemy.GetObjID() not in tSeen for kEnemy in tEnemies)
        Officers.Report("Science", "GlassContact" if bFound else "GlassNoOther" if tEnemies else "GlassClear")


# -- Probes. They lend their sensors to the ship ------------------------------------------------------------------------------

def HandleProbe(kMenu, kEvent):
    """A match has none: only the machine that launched it would see with it. During a warp, one that leaves the ship is lost."""
    kPlayer = App.Game_GetCurrentPlayer()
    if not kPlayer or loadspacehelper.IsInMatch() or GetWarp(kPlayer):
        App.g_kSoundManager.PlaySound("UIBeep")
        return
    kSensors = kPlayer.GetSensorSubsystem()
    if not kSensors or not kSensors.GetNumProbes():
        Officers.Say("Science", "GlassNoProbe")
        return
    kSensors.SetNumProbes(kSensors.GetNumProbes() - 1)
    kSensors.AddProbe(Launch(kPlayer).GetObjID())
    Officers.Say("Science", "GlassProbe")


def Launch(kShip):
    """It leaves by the bow, and looks for the nearest ship that nobody knows yet. Without one it flies straight on."""
    kSet = kShip.GetContainingSet()
    sName = next(sName for sName in map("Probe {}".format, itertools.count(1)) if not kSet.GetObject(sName))
    kBow, kAhead = kShip.GetWorldForwardRK(), kShip.GetWorldForwardRK()
    kBow.Scale(kShip.GetRadius() + 1.0)
    kBow.Add(kShip.GetWorldLocation())
    kProbe = PlaceShip(kSet, "Probe", sName, (kBow.x, kBow.y, kBow.z), (kAhead.x, kAhead.y, kAhead.z))
    kProbe.SetTargetable(0)
    kProbe.SetHurtable(0)       # or a rock before the bow would shatter them all
    kProbe.SetImpulse(1.0, App.RKPoint3_GetModelForward(), App.PhysicsObjectClass.DIRECTION_MODEL_SPACE)
    kAhead.Scale(PROBE_SPEED)
    kAhead.Add(kShip.GetVelocityRK())
    kProbe.SetVelocity(App.NiPoint3(kAhead.x, kAhead.y, kAhead.z))
    if sUnknown := FindUnknownShip(kShip):
        kAI = App.PlainAI_Create(kProbe, "Search")
        kAI.SetScriptModule("Intercept")
        kAI.GetScriptInstance().SetInterceptDistance(PROBE_DISTANCE)
        kAI.GetScriptInstance().SetTarget(sUnknown)
        kProbe.SetAI(kAI)
    return kProbe


def FindUnknownShip(kShip):
    """The name of the nearest."""
    kSensors = kShip.GetSensorSubsystem()
    lUnknown = [kOther for kOther in map(App.ShipClass_Cast, kShip.GetContainingSet().GetClassObjectList(App.CT_SHIP))
                if kOther.IsTargetable() and kOther.GetObjID() != kShip.GetObjID() and not kSensors.IsObjectKnown(kOther)]
    return min(lUnknown, key=lambda kOther: GetDistance(kShip, kOther)).GetName() if lUnknown else None
