"""The gauges of the batteries and the power plant: side by side in one row, each with its name on it."""
import App
import UIHelpers
from Tactical.Interface.TacticalControlWindow import Text

NAMES = "Main Battery", "Backup Battery", "Power Plant"
PLATE = 200             # the icon of a row
LEFT_TO_RIGHT = 0


def Init(kDisplay):
    """Runs again for each new ship of the player. Without a power plant the display stays empty."""
    kDisplay.SetNoFocus()
    kDisplay.KillChildren()
    for eKind, sName in zip(ChooseGauges(App.Game_GetCurrentPlayer()), NAMES):
        if kGauge := kDisplay.CreateBatteryGauge(eKind):
            kGauge.SetFillDirection(LEFT_TO_RIGHT)
            kGauge.SetEmptyColor(App.globals.g_kSubsystemEmptyColor)
            kDisplay.AddChild(App.RKParagraph_CreateW(Text(sName), 1.0, App.globals.g_kHXMenuTextColor), 0.0, 0.0, 0)
            kDisplay.AddChild(kGauge, 0.0, 0.0, 0)
    sHandler = __name__ + ".Arrange"
    App.g_kEventManager.RemoveBroadcastHandler(App.ET_UI_RESIZE, kDisplay, sHandler)
    App.g_kEventManager.AddBroadcastPythonFuncHandler(App.ET_UI_RESIZE, kDisplay, sHandler)
    Arrange(kDisplay)


def ChooseGauges(kPlayer):
    """The captain reads "Main" on the larger battery, which feeds most of the ship, whatever her hardpoints call it."""
    kPlant = kPlayer and kPlayer.GetPowerSubsystem()
    bSwapped = kPlant and kPlant.GetMainBatteryLimit() < kPlant.GetBackupBatteryLimit()
    tBatteries = App.EngPowerDisplay.MAIN, App.EngPowerDisplay.BACKUP
    return *(reversed(tBatteries) if bSwapped else tBatteries), App.EngPowerDisplay.WARP_CORE


def Arrange(kDisplay, kEvent=None):
    fGap, fHeight = App.globals.DEFAULT_HX_INDENT_VERT, UIHelpers.GetIconSize(PLATE)[1]
    fPitch = (kDisplay.GetWidth() + fGap) / len(NAMES)
    for iGauge in range(kDisplay.GetNumChildren() // 2):
        kName, kGauge = kDisplay.GetNthChild(2 * iGauge), kDisplay.GetNthChild(2 * iGauge + 1)
        kGauge.SetPosition(iGauge * fPitch, 0.0, 0)
        kGauge.Resize(fPitch - fGap, fHeight, 0)
        kName.SetPosition(kGauge.GetLeft() + App.globals.DEFAULT_HX_INDENT_HORIZ, fGap, 0)
    kDisplay.Resize(kDisplay.GetWidth(), fHeight + 2 * fGap)
    if kList := App.HXSubPane_Cast(kDisplay.GetParent()):
        kList.ResizeToContents()
