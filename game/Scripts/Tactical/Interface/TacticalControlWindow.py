"""Builds and arranges the tactical panels and the windows of the station menus. ScreenLayout has the measures."""
import App
import StylizedWindow
import UIHelpers
from ScreenLayout import COLUMN_TOP, COLUMN_WIDTH, PANEL_GAP, RADAR_TOP, STRIP_PANEL_WIDTH, STRIP_TOP
from Tactical.Interface import DamageDisplay, RadarDisplay, ShieldsDisplay  # the program calls these
from Tactical.Interface import Artwork, ShipDisplay, WeaponsDisplay
from Tactical.Interface.Artwork import Show, Text

TARGET_LIST = 0         # the program relies on this position among the control window's children
TOGGLE_WIDTH = 0.09

g_bTargetShown = False  # in the radar's place; remembered while the panels are hidden
g_lColumnWindows = []   # IDs


def Get():
    return App.TacticalControlWindow_GetTacticalControlWindow()


def Create():
    global g_bTargetShown
    g_bTargetShown = False
    g_lColumnWindows.clear()
    kControl = App.TacticalControlWindow_Create()
    kTargets = App.HXTargetMenu_CreateW(Text("Targets"))
    AddColumnWindow(kControl, Text("Targets")).AddChild(kTargets, 0.0, 0.0, 0)
    kControl.SetTargetMenu(kTargets)

    kToggle = App.HXButton_CreateW(Text("Target"), UIHelpers.CreateEvent(App.ET_RADAR_TOGGLE_CLICKED, kControl), 0)
    Artwork.Add(kToggle, UIHelpers.CreateFrame(StylizedWindow.TAB))     # fills the gaps between its pieces
    kControl.SetRadarToggle(Artwork.Add(kControl, kToggle))
    kControl.SetRadarDisplay(AddPanel(kControl, App.RadarDisplay_Create(0.0, 0.0)))
    kControl.SetEnemyShipDisplay(AddPanel(kControl, App.ShipDisplay_Create()))
    kControl.SetShipDisplay(AddPanel(kControl, App.ShipDisplay_Create()))
    kControl.SetWeaponsDisplay(AddPanel(kControl, App.WeaponsDisplay_Create(0.0, 0.0)))
    kControl.SetWeaponsControl(AddPanel(kControl, App.TacWeaponsCtrl_Create(0.0, 0.0)))
    kControl.GetWeaponsControl().SetNotNoFocus()
    kControl.GetWeaponsControl().SetUseScrolling(1)
    # After the panel's own handler, which builds new toggles.
    App.g_kEventManager.AddBroadcastPythonFuncHandler(App.ET_SET_PLAYER, kControl.GetWeaponsControl(), __name__ + ".DimDisabledToggles")
    kControl.GetEnemyShipDisplay().SetNotVisible(0)
    Arrange(kControl)
    for kDisplay in (kControl.GetShipDisplay(), kControl.GetEnemyShipDisplay()):
        kDisplay.SetShipID(App.NULL_ID)


# -- The panels ---------------------------------------------------------------------------------------------------------------

def AddPanel(kControl, kPanel):
    kPanel.SetMinimizable(0)
    kPanel.SetUseScrolling(0)
    return Artwork.Add(kControl, kPanel)


def DimDisabledToggles(kPanel, kEvent=None):
    for kToggle in (kPanel.GetTorpTypeToggle(), kPanel.GetTorpSpreadToggle(), kPanel.GetPhaserIntensityToggle(),
                    kPanel.GetBeamToggle(), kPanel.GetCloakToggle()):
        if kToggle:
            UIHelpers.DimWhenDisabled(kToggle)


def Arrange(kControl):
    """Edges are rounded to pixels first, so that all gaps come out equal."""
    fGapX, fGapY = Artwork.ToScreen(1024 * PANEL_GAP, 1024 * PANEL_GAP)
    fGapX, fBottom = StylizedWindow.AlignX(fGapX), 1.0 - StylizedWindow.AlignY(fGapY)
    fTab = UIHelpers.GetIconSize(UIHelpers.END_CAP)[1]

    def Place(kPanel, fLeft, fRight, fTop):
        kPanel.SetPosition(fLeft, fTop, 0)
        kPanel.SetFixedSize(fRight - fLeft, fBottom - kPanel.GetTop(), 1)
        return kPanel.GetRight() + fGapX

    for kPanel in (kControl.GetRadarDisplay(), kControl.GetEnemyShipDisplay()):
        fLeft = Place(kPanel, fGapX, COLUMN_WIDTH, RADAR_TOP)
    for kPanel in (kControl.GetShipDisplay(), kControl.GetWeaponsDisplay()):
        fLeft = Place(kPanel, fLeft, fLeft + STRIP_PANEL_WIDTH, STRIP_TOP)
    # It has no title, so it begins at the rail of the others.
    Place(kControl.GetWeaponsControl(), fLeft, 1.0 - fGapX, kPanel.GetTop() + StylizedWindow.AlignY(fTab / 2))

    kToggle, kRadar = kControl.GetRadarToggle(), kControl.GetRadarDisplay()
    for kPiece in (kToggle, kToggle.GetLastChild()):
        kPiece.Resize(TOGGLE_WIDTH, fTab, 0)
    kToggle.SetPosition(kRadar.GetRight() - TOGGLE_WIDTH - UIHelpers.GetIconSize(StylizedWindow.RAIL)[0] / 2, kRadar.GetTop(), 0)
    for kPanel in (kRadar, kControl.GetEnemyShipDisplay(), kControl.GetShipDisplay()):
        kPanel.ResizeUI()
        kPanel.RepositionUI()
    WeaponsDisplay.Arrange(kControl.GetWeaponsDisplay())
    kControl.Layout()


def ShowPanels(kControl, bVisible):
    global g_bTargetShown
    kRadar, kTarget = kControl.GetRadarDisplay(), kControl.GetEnemyShipDisplay()
    if kRadar and kTarget and kRadar.IsVisible() != kTarget.IsVisible():
        g_bTargetShown = bool(kTarget.IsVisible())
    Show(kRadar, bVisible and not g_bTargetShown)
    Show(kTarget, bVisible and g_bTargetShown)
    for kPanel in (kControl.GetRadarToggle(), kControl.GetShipDisplay(), kControl.GetWeaponsDisplay(), kControl.GetWeaponsControl()):
        Show(kPanel, bVisible)


# -- The column: the target list, or a station's menu in its place ------------------------------------------------------------

def AddColumnWindow(kControl, kTitle):
    App.g_kSoundManager.StopSound("UIMenuOpened")   # with which the menu for it has begun, though nobody opens one
    kWindow = App.HXStylizedWindow_CreateW("StylizedWindow", "Column", kTitle)
    kControl.AddChild(kWindow, 0.0, 0.0, 0)
    g_lColumnWindows.append(kWindow.GetObjID())
    PlaceInColumn(kWindow)
    return kWindow


def PlaceInColumn(kWindow):
    """On whole pixels of the present screen."""
    kWindow.SetPosition(PANEL_GAP, COLUMN_TOP, 0)
    kWindow.SetMaximumSize(COLUMN_WIDTH - kWindow.GetLeft(), RADAR_TOP - COLUMN_TOP - PANEL_GAP)
    kWindow.InteriorChangedSize(1)


def AddStationMenu(kMenu, kTitle):
    """Puts a top-level menu into a window of its own, which it returns. SetVisible and SetNotVisible of the menu then show
    and hide both."""
    kWindow = AddColumnWindow(Get(), kTitle)
    kWindow.AddChild(kMenu, 0.0, 0.0, 0)
    Get().AddMenuToList(kMenu)
    kMenu.SetNotVisible(0)
    return kWindow


# -- What the program calls ---------------------------------------------------------------------------------------------------

def Refresh():
    """Outside, everything shows. On the bridge only the open menu does, and the panels with that of the tactical station."""
    if kControl := Get():
        bOutside = bool(App.TacticalWindow_Cast(kControl.GetParent()))
        kTactical = kControl.GetTacticalMenu()
        Show(kControl.GetNthChild(TARGET_LIST), bOutside and not kControl.GetOpenMenu())
        ShowPanels(kControl, bOutside or kTactical and kTactical.IsVisible())
        if App.BridgeWindow_Cast(kControl.GetParent()) and not kControl.GetOpenMenu():
            kControl.SetNotVisible()    # the cursor goes with it, and the mouse turns the captain's head
        if App.TopWindow_GetTopWindow().IsBridgeVisible():
            kSubtitles = App.SubtitleWindow_Cast(App.TopWindow_GetTopWindow().FindMainWindow(App.MWT_SUBTITLE))
            kSubtitles.SetPositionForMode(kSubtitles.SM_KAVEN if kTactical and kTactical.IsVisible() else kSubtitles.SM_NONKAVEN)


def HandleSwitchIconGroups(kControl, kEvent):
    """Nothing to do until the windows have their new borders."""


def HandleResizeUI(kControl, kEvent):
    """The event has the index of the former resolution. It also comes after each load."""
    if kEvent.GetInt() != App.GraphicsModeInfo_GetCurrentMode().GetCurrentResolution():
        kControl.GetWeaponsControl().Init()
        DimDisabledToggles(kControl.GetWeaponsControl())
        for kChild in Artwork.Children(kControl):
            if kChild.GetObjID() in g_lColumnWindows:
                PlaceInColumn(App.HXStylizedWindow_Cast(kChild))


def HandleRepositionUI(kControl, kEvent):
    Arrange(kControl)


def HandleMinimized(kControl, kEvent):
    """None of these windows can be minimized."""
