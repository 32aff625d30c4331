"""The first officer's menu: alert levels, the goals of the mission, the log and a report."""
import App
import Firing
import loadspacehelper
import PlayerOrders
import Targeting
from Bridge import Officers, Remarks, Speech, StationMenu
from Missions.Running import ShowMissionLog
from Tactical.Interface.TacticalControlWindow import Text
from UIHelpers import CreateEvent

ALERTS = ("Green Alert", "Yellow Alert", "Red Alert")
ALERT_LINES = ("SecondStandDown", "SecondAye", "SecondRedAlert")
FIRE_KEYS = [(eType, "HandleFireKey") for eType in (App.ET_INPUT_FIRE_PRIMARY, App.ET_INPUT_FIRE_SECONDARY)]
WELL = 0.9      # above it a subsystem has no damage to report

NonSerializedObjects = ("FIRE_KEYS",)
g_eAlert = None     # the alert level at which a fire key was pressed with nothing to fire at


def Create():
    kMenu = StationMenu.Create("Commander")
    for eLevel, sText in enumerate(ALERTS):
        StationMenu.AddButton(kMenu, App.HXButton_CreateW(Text(sText), CreateEvent(App.ET_SET_ALERT_LEVEL, kMenu, eLevel)))
    kMenu.AddChild(App.HXMenu_CreateW(Text("Objectives")))  # the episode fills it
    StationMenu.AddButton(kMenu, App.HXButton_CreateW(Text("Mission Log"), CreateEvent(App.ET_SHOW_MISSION_LOG, kMenu)))
    StationMenu.AddButton(kMenu, App.HXButton_CreateW(Text("Report"), CreateEvent(App.ET_REPORT, kMenu)))
    for eType, sHandler in ((App.ET_SET_ALERT_LEVEL, "HandleAlert"), (App.ET_SHOW_MISSION_LOG, "HandleLog"),
                            (App.ET_REPORT, "HandleReport")):
        kMenu.AddPythonFuncHandlerForInstance(eType, __name__ + "." + sHandler)
    PlayerOrders.AddHandlers(__name__, FIRE_KEYS)


def OrderAlert(eLevel, ePriority=App.CSP_NORMAL):
    kPlayer = App.Game_GetCurrentPlayer()
    if kPlayer and kPlayer.GetAlertLevel() != eLevel:
        kPlayer.SetAlertLevel(eLevel)   # at once; the event tells the bridge
        App.g_kEventManager.AddEvent(CreateEvent(App.ET_SET_ALERT_LEVEL, kPlayer, eLevel))
        Officers.Say("XO", ALERT_LINES[eLevel], ePriority)


def CallToStations(kAction):
    """A step of the scene that begins a fight."""
    OrderAlert(App.ShipClass.RED_ALERT)


def StandDown(kAction):
    """A step of the scene that ends one."""
    OrderAlert(App.ShipClass.GREEN_ALERT, App.CSP_MISSION_CRITICAL)


def HandleAlert(kMenu, kEvent):
    OrderAlert(kEvent.GetInt())


def HandleFireKey(kTop, kEvent):
    """Weapons have power only at red alert, so the first officer takes an order to fire as one for that too. With nothing
    to fire at, as after a victory, nobody is called until there is."""
    global g_eAlert
    kPlayer = App.Game_GetCurrentPlayer()
    if kPlayer and kEvent.GetBool() and Officers.Get("XO") and not App.g_kVeldanModule.IsGamePaused():
        if HasAim():
            OrderAlert(App.ShipClass.RED_ALERT)
        else:
            g_eAlert = kPlayer.GetAlertLevel()
            PlayerOrders.Hold(__name__)
    kTop.CallNextHandler(kEvent)


def GiveOrders():
    """Returns whether the key is still down and nobody has been called. An alert level that was ordered since counts instead."""
    kPlayer = App.Game_GetCurrentPlayer()
    if not Firing.g_lHeldKeys or not kPlayer or kPlayer.GetAlertLevel() != g_eAlert:
        return False
    if HasAim():
        OrderAlert(App.ShipClass.RED_ALERT)
        return False
    return True


def HasAim():
    kPlayer = App.Game_GetCurrentPlayer()
    kTarget = kPlayer and kPlayer.GetTarget()
    kVictim = App.ShipClass_Cast(kTarget)
    return bool(kTarget and not (kVictim and kVictim.IsDying()) or kPlayer and Targeting.FindEnemies(kPlayer))


def HandleGoal(kEpisode, kEvent):
    """The captain asks about a goal. Without this the program would have her say its line at once, also over somebody else."""
    Officers.Say("XO", kEvent.GetCString(), Speech.REPORT, kEpisode.GetDatabase())


def HandleLog(kMenu, kEvent):
    Officers.CloseMenu()
    ShowMissionLog()


def HandleReport(kMenu, kEvent):
    if kPlayer := App.Game_GetCurrentPlayer():
        Officers.Report("XO", DescribeState(kPlayer))


def DescribeState(kShip):
    """The line for the worst that is to be said of her."""
    if Remarks.IsInDanger(kShip):
        return "SecondWreck"
    if any(kSubsystem.GetConditionPercentage() < WELL for kSubsystem in loadspacehelper.AllSubsystems(kShip.GetSubsystems())):
        return "SecondDamaged"
    return "SecondUnderFire" if Remarks.IsUnderFire() else "SecondAllWell"
