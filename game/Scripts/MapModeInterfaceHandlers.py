"""The map. The program turns its camera with the mouse, and the keys of the other views work here too.

A legend says what the player is looking for, and how to read the rings and the colours."""
import App
import PlayerOrders
from Missions.Goals import GetGoals
from Missions.Running import GetLine
from ScreenLayout import COLUMN_TOP, COLUMN_WIDTH, PANEL_GAP
from Tactical.Interface.Artwork import Text
from TopWindow import PassOn

INTERFERENCE, LEGEND = range(2)     # the map's children
WORD_WRAP = App.RKParagraph.RKPF_READ_ONLY | App.RKParagraph.RKPF_WORD_WRAP

g_tShown = None     # the goals and the screen for which the legend was made


def Initialize(kWindow):
    PlayerOrders.AddHandlers(__name__, [(App.ET_INPUT_TOGGLE_MAP_MODE, "ToggleMap")])
    kWindow.AddPythonFuncHandlerForInstance(App.ET_MAP_WINDOW_PERIODIC_UPDATE, __name__ + ".UpdateLegend")


def ToggleMap(kTop, kEvent):
    kMap = kTop.FindMainWindow(App.MWT_TACTICAL_MAP)
    bAllowed = kTop.IsBridgeVisible() or kTop.IsTacticalVisible() or (kMap and kMap.IsWindowActive())
    if bAllowed and PlayerOrders.Take(kEvent):
        kTop.ToggleMapWindow()


HandleMouse = HandleKeyboard = PassOn


# -- The legend ---------------------------------------------------------------------------------------------------------------

def UpdateLegend(kWindow, kEvent):
    """Comes when the map opens, and then once a second. Near a nebula there is nothing but noise to read."""
    global g_tShown
    kWindow.CallNextHandler(kEvent)
    kMap = App.RKPane_Cast(kWindow)
    tNeeded = GetGoals(), App.GraphicsModeInfo_GetCurrentMode().GetVexilString()
    if not kMap.GetNthChild(LEGEND) or tNeeded != g_tShown:
        g_tShown = tNeeded
        if kOld := kMap.GetNthChild(LEGEND):
            kMap.DeleteChild(kOld)
        kMap.AddChild(CreateLegend(), PANEL_GAP, COLUMN_TOP)
    kMap.GetNthChild(LEGEND).SetVisibleFlag(not kMap.GetNthChild(INTERFERENCE).IsVisible())


def CreateLegend():
    kColors = App.globals
    kLines = App.RKPane_Create(COLUMN_WIDTH - 4 * PANEL_GAP, 0.0)
    for sGoal in GetGoals():
        AddLine(kLines, "%s: %s" % (Text("Objectives").GetCString(), GetLine(sGoal)), kColors.g_kTitleColor)
    AddLine(kLines, Text("Map Ship").GetCString(), kColors.g_kHXMenuTextColor)
    for sKey, kColor in (("Map Friends", kColors.g_kRadarFriendlyColor), ("Map Enemies", kColors.g_kRadarEnemyColor),
                         ("Map Neutrals", kColors.g_kRadarNeutralColor), ("Map Others", kColors.g_kRadarUnknownColor)):
        AddLine(kLines, Text(sKey).GetCString(), kColor)
    kLegend = App.HXStylizedWindow_CreateW("StylizedWindow", "Column", Text("Map"))
    kLegend.SetMaximumSize(COLUMN_WIDTH - PANEL_GAP, 1.0)
    kLegend.AddChild(kLines, 0.0, 0.0, 0)
    kLegend.InteriorChangedSize(1)
    kLegend.SetNoFocus()
    return kLegend


def AddLine(kLines, sLine, kColor):
    kLine = App.RKParagraph_Create(sLine, kLines.GetWidth(), kColor, "", 0.0, WORD_WRAP)
    kLines.AddChild(kLine, 0.0, kLines.GetHeight(), 0)
    kLines.Resize(kLines.GetWidth(), kLine.GetBottom(), 0)
