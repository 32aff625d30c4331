"""The page on which the host chooses the mission and its limits."""
import importlib

import App
import ScreenLayout
from Multiplayer import MissionMenusShared as Settings
from Multiplayer.Lobby import Pieces

HANDLERS = ((App.ET_SET_MISSION_NAME, __name__ + ".MissionChosen"),)
FIRST_MISSION = "Mission1"
PLAYER_LIMITS, TIME_LIMITS = (2, 4, 8, 16), (5, 10, 20)

LEFT, TOP, WIDTH = ScreenLayout.MAIN_MENU_MIDDLE_CONTENT_X, ScreenLayout.MAIN_MENU_COLUMN_Y, 0.328
RIGHT = LEFT + WIDTH + Pieces.GAP


def GetMissionInfo():
    """The module beside the chosen mission that describes it. None if the command line or a host has named an unknown one."""
    try:
        return importlib.import_module(App.g_kVarManager.GetStringVariable("Multiplayer", "Mission") + "Name")
    except ModuleNotFoundError:
        return None


def SetMission(sFolder):
    App.g_kVarManager.SetStringVariable("Multiplayer", "Mission", "Multiplayer.Episode.{0}.{0}".format(sFolder))


def CompleteSettings():
    """A host that started from the command line has not seen this page."""
    if not Pieces.GetString("Game Name"):
        App.g_kConfigMapping.SetStringValue(Pieces.SECTION, "Game Name", Pieces.Text("Default Game Name").GetCString())
    Settings.g_iSystem = GetMissionInfo().SYSTEM


def Fill(kPage):
    if not GetMissionInfo():
        SetMission(FIRST_MISSION)
    CompleteSettings()
    kInfo = GetMissionInfo()
    fTop = Pieces.AddField(kPage, "Game Name", LEFT, TOP, WIDTH, 24).GetBottom() + Pieces.GAP
    kWindow = Pieces.AddWindow(kPage, "Mission", LEFT, fTop, WIDTH, 0.15)
    kMissions = Pieces.AddList(kWindow)
    Pieces.GetLobby().BuildMissionMenu(kMissions)
    for i in range(kMissions.GetNumChildren()):
        App.HXButton_Cast(kMissions.GetNthChild(i)).SetChoosable(1)

    kWindow = Pieces.AddWindow(kPage, "About", LEFT, kWindow.GetBottom() + Pieces.GAP, WIDTH, 0.2)
    kWindow.AddChild(Pieces.CreateText(kWindow.GetMaximumInteriorWidth(), kInfo.GetMissionDescription()))

    kWindow = Pieces.AddWindow(kPage, "Rules", RIGHT, TOP, WIDTH, 0.3, bIsFixed=0)
    kRules = Pieces.AddList(kWindow)
    AddLimit(kRules, "Player Limit", "g_iPlayerLimit", PLAYER_LIMITS)
    AddLimit(kRules, "Time Limit", "g_iTimeLimit", (Settings.NO_LIMIT,) + TIME_LIMITS)
    AddLimit(kRules, "Point Limit", "g_iFragLimit", (Settings.NO_LIMIT,) + kInfo.LIMITS)
    AddSwitch(kRules, "Internet Host")
    AddSwitch(kRules, "Dedicated Server Option", "Dedicated Server")
    kRules.ResizeToContents()
    Pieces.AddButton(kPage, "Host", Pieces.CreateCommand("MultiplayerMenus.Host"), RIGHT, kWindow.GetBottom() + Pieces.GAP, WIDTH)


def AddLimit(kList, sText, sSetting, tValues):
    if getattr(Settings, sSetting) not in tValues:
        setattr(Settings, sSetting, tValues[0])
    lStates = []
    for iValue in tValues:
        lStates += [Pieces.Text("None") if iValue == Settings.NO_LIMIT else App.RKString(str(iValue)),
                    Pieces.CreateCommand("Lobby.HostPage.SetLimit", "%d %s" % (iValue, sSetting))]
    kList.AddChild(App.HXToggle_CreateW(Pieces.Text(sText), tValues.index(getattr(Settings, sSetting)), *lStates), 0.0, 0.0, 0)


def AddSwitch(kList, sText, sOption=None):
    sOption = sOption or sText
    SetSwitch("%d %s" % (bool(Pieces.GetNumber(sOption)), sOption))     # the program takes a missing one for yes
    lStates = []
    for iValue, sValue in enumerate(("No", "Yes")):
        lStates += [Pieces.Text(sValue), Pieces.CreateCommand("Lobby.HostPage.SetSwitch", "%d %s" % (iValue, sOption))]
    kList.AddChild(App.HXToggle_CreateW(Pieces.Text(sText), Pieces.GetNumber(sOption), *lStates), 0.0, 0.0, 0)


def SetLimit(sChoice):
    sValue, sSetting = sChoice.split(" ", 1)
    setattr(Settings, sSetting, int(sValue))


def SetSwitch(sChoice):
    sValue, sOption = sChoice.split(" ", 1)
    App.g_kConfigMapping.SetIntValue(Pieces.SECTION, sOption, int(sValue))


def MissionChosen(kLobby, kEvent):
    """The event names the mission's folder. Description and limits follow the mission, so the page is built again."""
    kLobby.CallNextHandler(kEvent)
    SetMission(kEvent.GetCString())
    App.g_kEventManager.AddEvent(Pieces.CreateCommand("MultiplayerMenus.ShowPage", "HostMenu"))
