"""The server browser: a table of the matches that were found, and the details of the selected one.

The program runs the search. It empties the table and switches the buttons itself, through the globals that Publish sets.
"""
import sys

import App
import ScreenLayout
import UIHelpers
from Multiplayer.Lobby import Pieces

HANDLERS = tuple((eType, __name__ + "." + sHandler) for eType, sHandler in (
    (App.ET_SERVER_ENTRY_EVENT, "AddServer"), (App.ET_SERVER_PLAYER_EVENT, "AddPlayer"), (App.ET_SERVER_LIST_STATE, "ShowState"),
    (App.ET_REFRESH_SERVER_LIST_DONE, "SearchEnded"), (App.ET_SELECT_SERVER_ENTRY, "MarkSelected")))

# The program's name for the column, the key by which it sorts, whether that is a text, and its share of the width.
COLUMNS = (("Name", "hostname", 1, 0.40), ("Type", "mapname", 1, 0.29), ("Players", "numplayers", 0, 0.17), ("Ping", "ping", 0, 0.14))
COLUMN_GAP = 0.005
MOST_SHOWN = 99     # players; a server may claim any number

LEFT, TOP = ScreenLayout.MAIN_MENU_MIDDLE_CONTENT_X, ScreenLayout.MAIN_MENU_COLUMN_Y
WIDTH, TABLE_HEIGHT, DETAILS_HEIGHT = ScreenLayout.MAIN_MENU_MIDDLE_CONTENT_WIDTH, 0.31, 0.24


def GetMenus():
    return sys.modules["Multiplayer.MultiplayerMenus"]


def Publish(sName, kWidget):
    setattr(GetMenus(), "g_pClient" + sName, kWidget)
    return kWidget


def Find(sName):
    """None while the browser is not shown."""
    return getattr(GetMenus(), "g_pClient" + sName, None)


def Forget():
    for sGlobal in [sName for sName in vars(GetMenus()) if sName.startswith("g_pClient")]:
        delattr(GetMenus(), sGlobal)


def CreateSearch(bStops):
    """The event that has the program begin a search, or end it."""
    return UIHelpers.CreateEvent(App.ET_REFRESH_SERVER_LIST, Pieces.GetLobby(), bStops)


# -- Building the page --------------------------------------------------------------------------------------------------------

def Fill(kPage):
    kLobby, fWidth = Pieces.GetLobby(), (WIDTH - 3 * Pieces.GAP) / 4
    for i, (sName, kEvent) in enumerate((("LanButton", Pieces.CreateCommand("Lobby.Browser.Search", "0")),
                                         ("InternetButton", Pieces.CreateCommand("Lobby.Browser.Search", "1")),
                                         ("StartQueryButton", CreateSearch(False)),
                                         ("StopQueryButton", CreateSearch(True)))):
        Publish(sName, Pieces.AddButton(kPage, sName, kEvent, LEFT + i * (fWidth + Pieces.GAP), TOP, fWidth))
    Find("StopQueryButton").SetDisabled()

    fTop = AddTable(kPage, TOP + Pieces.BUTTON_HEIGHT + Pieces.GAP).GetBottom() + Pieces.GAP
    kWindow = Publish("GameInfoWindow", Pieces.AddWindow(kPage, "About", LEFT, fTop, WIDTH - fWidth - 0.06, DETAILS_HEIGHT + 0.05))
    kWindow.AddChild(Publish("GameInfoPara", Pieces.CreateText(kWindow.GetMaximumInteriorWidth())))
    fLeft = kWindow.GetRight() + Pieces.GAP
    fWidth = LEFT + WIDTH - fLeft
    kWindow = Publish("PlayersWindow", Pieces.AddWindow(kPage, "Players", fLeft, fTop, fWidth, DETAILS_HEIGHT - Pieces.GAP))
    Publish("PlayersMenu", Pieces.AddList(kWindow))
    Publish("StartButton", Pieces.AddButton(kPage, "Join", Pieces.CreateCommand("MultiplayerMenus.Join"), fLeft,
                                            fTop + DETAILS_HEIGHT, fWidth))
    kLobby.ClearCurrentServer()


def AddTable(kPage, fTop):
    """Each column is a pane of its own, below a button that sorts by it. The window's title tells how the search goes."""
    kWindow = Publish("GamesWindow", Pieces.AddWindow(kPage, "Matches", LEFT, fTop, WIDTH, TABLE_HEIGHT))
    fLeft = 0.0
    for sName, sKey, bIsText, fShare in COLUMNS:
        fWidth = fShare * kWindow.GetMaximumInteriorWidth() - COLUMN_GAP
        kSort = App.SortServerListEvent_Create()
        kSort.SetEventType(App.ET_SORT_SERVER_LIST)
        kSort.SetDestination(Pieces.GetLobby())
        kSort.SetSortBy(sKey)
        kSort.SetStringField(bIsText)
        kHeading = App.HXButton_CreateW(Pieces.Text("Column " + sName), kSort, App.HXBSF_SIZE_TO_PARENT)
        kCell = App.RKPane_Create(fWidth, kHeading.GetHeight())
        kCell.AddChild(kHeading)
        kWindow.AddChild(kCell, fLeft, 0.0, 0)
        kWindow.AddChild(Publish("Games%sMenu" % sName, App.RKPane_Create(fWidth, 0.0)), fLeft, 1.3 * kHeading.GetHeight(), 0)
        fLeft += fWidth + COLUMN_GAP
    kWindow.InteriorChangedSize()
    App.g_kFocusManager.AddObjectToTabOrder(Find("GamesNameMenu"))
    return kWindow


# -- What the search finds ----------------------------------------------------------------------------------------------------

def Search(sOnInternet):
    App.g_kConfigMapping.SetIntValue(Pieces.SECTION, "Internet Host", int(sOnInternet))
    App.g_kEventManager.AddEvent(CreateSearch(False))


def AddServer(kLobby, kEvent):
    kNames = Find("GamesNameMenu")
    if not kNames:
        return
    kSelect = App.ServerListEvent_Create()
    kSelect.SetEventType(App.ET_SELECT_SERVER_ENTRY)
    kSelect.SetDestination(kLobby)
    kSelect.SetServer(kEvent.GetServer())
    kButton = App.HXButton_Create(" ", kSelect, App.HXBSF_SIZE_TO_PARENT | App.HXB_CHOOSABLE)
    kSelect.SetSource(kButton)
    fTop = kNames.GetNumChildren() * App.RKUIModule_PixelAlignValue(1.1 * kButton.GetHeight(), 0)
    kNames.AddChild(kButton, 0.0, fTop)
    fIndent = kButton.GetText().GetParent().GetLeft() + kButton.GetText().GetLeft()     # as in the headings
    kButton.SetName(App.RKString(Pieces.Shorten(kEvent.GetServerName(), kNames.GetWidth() - 1.4 * fIndent)))

    sPlayers = "%d/%d" % tuple(min(max(iCount, 0), MOST_SHOWN) for iCount in (kEvent.GetNumPlayers(), kEvent.GetMaxPlayers()))
    for tColumn, sText in zip(COLUMNS[1:], (kEvent.GetMissionName(), sPlayers, str(kEvent.GetPing()))):
        kColumn = Find("Games%sMenu" % tColumn[0])
        kColumn.AddChild(Pieces.CreateCell(sText, kColumn.GetWidth() - fIndent), fIndent, fTop + kButton.GetText().GetTop(), 0)
    for tColumn in COLUMNS:
        kColumn = Find("Games%sMenu" % tColumn[0])
        kColumn.Resize(kColumn.GetWidth(), kButton.GetBottom(), 0)
    Refit(Find("GamesWindow"))


def MarkSelected(kLobby, kEvent):
    kLobby.CallNextHandler(kEvent)
    kNames, kSource = Find("GamesNameMenu"), kEvent.GetSource()
    for i in range(kNames.GetNumChildren() if kNames and kSource else 0):
        App.HXButton_Cast(kNames.GetNthChild(i)).SetChosen(kNames.GetNthChild(i).GetObjID() == kSource.GetObjID())


def AddPlayer(kLobby, kEvent):
    if kList := Find("PlayersMenu"):
        kList.AddChild(Pieces.CreateCell(kEvent.GetCString(), Find("PlayersWindow").GetMaximumInteriorWidth()))


def ShowState(kLobby, kEvent):
    if kWindow := Find("GamesWindow"):
        kWindow.SetName(kEvent.GetCString())
        Refit(kWindow)


def SearchEnded(kLobby, kEvent):
    if Find("StopQueryButton"):
        Find("StopQueryButton").SetDisabled()
        for sButton in ("LanButton", "InternetButton", "StartQueryButton"):
            Find(sButton).SetEnabled()


def Refit(kWindow):
    kWindow.InteriorChangedSize(1)
    kWindow.Layout()
