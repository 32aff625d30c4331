"""The engineer's menu: the batteries, the sliders that share out their power, and the repair teams."""
import App
import UIHelpers
from Bridge import Officers, PowerDisplay, StationMenu

TEAMS = 2       # until the player has a ship


def Create():
    kMenu = StationMenu.Create("Engineering")
    fWidth = kMenu.GetContainingWindow().GetMaximumInteriorWidth()
    kControl, kRepairs = App.EngPowerCtrl_Create(fWidth), App.EngRepairPane_Create(fWidth, 0.0, TEAMS)
    for iDivider in (kRepairs.DIVIDER, kRepairs.DIVIDER_2):
        App.RKIcon_Cast(kRepairs.GetNthChild(iDivider)).SetColor(App.globals.g_kHXMenu1NormalBase)
    for kPart in (App.EngPowerDisplay_Create(fWidth), kControl, kRepairs):
        kMenu.AddChild(kPart)
    # After the control's own handler, which builds new sliders.
    App.g_kEventManager.AddBroadcastPythonFuncHandler(App.ET_SET_PLAYER, kControl, __name__ + ".PrepareSliders")
    App.g_kEventManager.AddBroadcastPythonFuncHandler(App.ET_REPAIR_INCREASE_PRIORITY, kRepairs, __name__ + ".HandleRepairOrder")


def ConfigureForShip(kPlayer):
    if kDisplay := App.EngPowerDisplay_GetPowerDisplay():
        PowerDisplay.Init(kDisplay)


def PrepareSliders(kControl, kEvent):
    """Their black texts would not be readable on our dark plates."""
    for iRow in range(kControl.GetNumChildren()):
        if kRow := App.RKPane_Cast(kControl.GetNthChild(iRow)):
            kBar = App.HXNumericBar_Cast(kRow.GetFirstChild())
            UIHelpers.AddArrowKeys(kBar)
            kBar.SetEmptyColor(App.globals.g_kSubsystemEmptyColor)
            for kText in (kBar.GetText(), kBar.GetPercentageText()):
                kText.SetColor(App.globals.g_kHXMenuTextColor)


ColorSliders = PrepareSliders   # the handler's name in saved games of earlier versions


def HandleRepairOrder(kRepairs, kEvent):
    """What waited is mended first now, and what was in hand has to wait. The host of a match hears everybody's orders."""
    bInHand = App.RepairSubsystem_Cast(kEvent.GetDestination()).IsBeingRepaired(App.ShipSubsystem_Cast(kEvent.GetObjPtr()))
    Officers.Say("Engineer", "WorksRepair" if bInHand else "WorksLater", App.CSP_SPONTANEOUS)
