"""The science officer's menu: scans that identify what the sensors see."""
import App
from Bridge import Officers, StationMenu
from Missions.Running import GetMission
from Tactical.Interface.TacticalControlWindow import Text
from UIHelpers import CreateEvent

SCAN_TARGET, SCAN_AREA = range(2)

g_iSweep = App.NULL_ID  # the sequence of a scan of the area


def Create():
    kMenu = StationMenu.Create("Science")
    for eScan, sText in ((SCAN_TARGET, "Scan Target"), (SCAN_AREA, "Scan Area")):
        StationMenu.AddButton(kMenu, App.HXButton_CreateW(Text(sText), CreateEvent(App.ET_SCAN, kMenu, eScan)))
    kMenu.AddPythonFuncHandlerForInstance(App.ET_SCAN, __name__ + ".HandleScan")


def HandleScan(kMenu, kEvent):
    kPlayer = App.Game_GetCurrentPlayer()
    kSensors = kPlayer and kPlayer.GetSensorSubsystem()
    if not kSensors:
        return
    if kEvent.GetInt() == SCAN_AREA:
        Sweep(kSensors)
    elif kTarget := kPlayer.GetTarget():
        kSensors.IdentifyObject(kTarget)
        Officers.Say("Science", "GlassAye")
        if kShip := App.ShipClass_Cast(kTarget):
            Officers.Say("Science", "GlassDamage" if kShip.GetHull().GetDamage() > 0.0 else "GlassSound")
    else:
        Officers.Say("Science", "GlassNoTarget")


def Sweep(kSensors):
    """One at a time: a second would take the boosted power for the usual one, and leave it on."""
    global g_iSweep
    if App.RKAction_Cast(App.RKObject_GetRKObjectPtr(g_iSweep)):
        return
    if kSweep := kSensors.ScanAllObjects():
        g_iSweep = kSweep.GetObjID()
        kSweep.AppendAction(App.RKScriptAction_Create(__name__, "ReportSweep"))
        kSweep.Play()
        Officers.Say("Science", "GlassSweep")


def ReportSweep(kAction):
    """Only enemies are worth a word. One that is cloaked cannot be found, but its wake shows that it is there."""
    kPlayer, kMission = App.Game_GetCurrentPlayer(), GetMission()
    if kSet := kPlayer and kMission and kPlayer.GetContainingSet():
        tEnemies = kMission.GetEnemyGroup().GetActiveObjectTupleInSet(kSet)
        Officers.Say("Science", "GlassContact" if tEnemies else "GlassClear")
