"""Builds and arranges the tactical panels and the windows of the station menus. ScreenLayout has the measures."""
import App
from ScreenLayout import COLUMN_TOP, COLUMN_WIDTH, PANEL_GAP, RADAR_TOP

TARGET_LIST = 0     # the program relies on this position among the control window's children


def Get():
    return App.TacticalControlWindow_GetTacticalControlWindow()


def Create():
    kControl = App.TacticalControlWindow_Create()
    AddColumnWindow(kControl, Text("Targets"))


def Text(sKey):
    kTexts = App.g_kLocalizationManager.Load("data/RKL/Bridge Menus.rkl")
    kText = kTexts.GetString(sKey)
    App.g_kLocalizationManager.Unload(kTexts)
    return kText


# -- The column: the target list, or a station's menu in its place ------------------------------------------------------------

def AddColumnWindow(kControl, kTitle):
    kWindow = App.HXStylizedWindow_CreateW("StylizedWindow", "NoMinimize", kTitle)
    kWindow.SetMaximumSize(COLUMN_WIDTH - PANEL_GAP, RADAR_TOP - COLUMN_TOP - PANEL_GAP)
    kControl.AddChild(kWindow, PANEL_GAP, COLUMN_TOP, 0)
    kWindow.InteriorChangedSize(1)
    return kWindow


def GetTargetListWindow():
    return App.HXStylizedWindow_Cast(Get().GetNthChild(TARGET_LIST))


def AddStationMenu(kMenu, kTitle):
    """Puts a top-level menu into a window of its own, which it returns. SetVisible and SetNotVisible of the menu then show
    and hide both."""
    kWindow = AddColumnWindow(Get(), kTitle)
    kWindow.AddChild(kMenu, 0.0, 0.0, 0)
    Get().AddMenuToList(kMenu)
    kMenu.SetNotVisible(0)
    return kWindow


def Show(kObject, bVisible):
    """Touches only what has to change, since showing a menu calls Refresh again."""
    if kObject and bool(kObject.IsVisible()) != bool(bVisible):
        kObject.SetVisibleFlag(bVisible, 1)


def Refresh():
    if kControl := Get():
        bOutside = bool(App.TacticalWindow_Cast(kControl.GetParent()))
        Show(kControl.GetNthChild(TARGET_LIST), bOutside and not kControl.GetOpenMenu())
        if App.BridgeWindow_Cast(kControl.GetParent()) and not kControl.GetOpenMenu():
            kControl.SetNotVisible()    # the cursor goes with it, and the mouse turns the captain's head


# -- Handlers -----------------------------------------------------------------------------------------------------------------

def HandleRepositionUI(kControl, kEvent):
    Refresh()


def HandleSwitchIconGroups(kControl, kEvent):
    """Nothing to do until the windows have their new borders."""


HandleResizeUI = HandleSwitchIconGroups
HandleMinimized = HandleRepositionUI
