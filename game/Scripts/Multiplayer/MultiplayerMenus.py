"""The lobby before a match: a column of buttons with one page beside it, and the status of a connection.

The lobby window's ten panes always exist, but each is filled only while it is shown. The modules in Lobby/ build them.
"""
import App
import ScreenLayout
import UIHelpers
from MainMenu import Options, Widgets
from Multiplayer.Lobby import Browser, HostPage, Pieces

PANES = ("ChatWindow", "StatusWindow", "EndWindow", "MissionPane", "DedicatedServerMenu", "PlayerListWindow",
         "MultiplayerMenu", "HostMenu", "JoinMenu", "DirectJoinMenu")

# While the server browser is shown, Browser keeps its widgets here as g_pClient..., where the program looks for them.


def BuildMultiplayerMenus():
    kLobby = Pieces.GetLobby()
    for sPane in PANES:
        kPane = App.RKPane_Create(1.0, 1.0)
        kPane.SetNotVisible(0)
        kLobby.AddChild(kPane, 0.0, 0.0, 0)
        getattr(kLobby, "Set" + sPane)(kPane)
    for eType, sHandler in Browser.HANDLERS + HostPage.HANDLERS + ((App.ET_START, __name__ + ".ShowStatus"),
                                                                   (App.ET_CANCEL_CONNECT, __name__ + ".CancelConnect")):
        kLobby.AddPythonFuncHandlerForInstance(eType, sHandler)


def DeleteMenus():
    """A saved game is about to bring its own lobby window."""
    Browser.Forget()


def ResetFlags():
    """Without a match this machine is host and client again."""
    kModule = App.g_kVeldanModule
    if not kModule.GetNetwork():
        kModule.SetMultiplayer(0)
        kModule.SetIsHost(1)
        kModule.SetIsClient(1)


def ClearPanes():
    Browser.Forget()
    for sPane in PANES:
        Pieces.ClearPane(sPane)


# -- The pages ----------------------------------------------------------------------------------------------------------------

def FillDirectJoinPage(kPage):
    fLeft, fTop = ScreenLayout.MAIN_MENU_MIDDLE_CONTENT_X, ScreenLayout.MAIN_MENU_COLUMN_Y
    kField = Pieces.AddField(kPage, "Direct Join Address", fLeft, fTop, ScreenLayout.MAIN_MENU_LIST_WIDTH, 40)
    Pieces.AddButton(kPage, "Join", Pieces.CreateCommand("MultiplayerMenus.JoinDirectly"), fLeft,
                     kField.GetBottom() + Pieces.GAP)


# By the lobby window's name for the pane, which is also the text key of the page's button.
PAGES = {"JoinMenu": Browser.Fill, "HostMenu": HostPage.Fill, "DirectJoinMenu": FillDirectJoinPage}


def Open():
    """Leaves the main menu for the lobby."""
    ShowPage()
    App.g_kEventManager.AddEvent(UIHelpers.CreateEvent(App.ET_NEW_MULTIPLAYER_GAME, Widgets.GetOptionsWindow()))


def ShowPage(sPage=None):
    App.g_kVeldanModule.TerminateGameSpy()
    ClearPanes()
    FillColumn(Pieces.ShowPane("MultiplayerMenu"), sPage)
    if sPage:
        PAGES[sPage](Pieces.ShowPane(sPage))
    Pieces.GetLobby().Layout()


def FillColumn(kPane, sPage):
    fLeft, fTop = ScreenLayout.MAIN_MENU_COLUMN_X, ScreenLayout.MAIN_MENU_COLUMN_Y
    Pieces.AddTitle(kPane)
    for sName in PAGES:
        kButton = Pieces.AddButton(kPane, sName, Pieces.CreateCommand("MultiplayerMenus.ShowPage", sName), fLeft, fTop)
        if sName == sPage:
            UIHelpers.MarkAsCurrent(kButton)
        fTop = kButton.GetBottom() + Pieces.GAP
    fTop = Pieces.AddButton(kPane, "Main Menu", Pieces.CreateCommand("MultiplayerMenus.Close"), fLeft, fTop).GetBottom()
    fTop = Pieces.AddField(kPane, "Player Name", fLeft, fTop + 3 * Pieces.GAP, Pieces.BUTTON_WIDTH, 14).GetBottom()
    Pieces.AddField(kPane, Pieces.PASSWORD, fLeft, fTop + Pieces.GAP, Pieces.BUTTON_WIDTH, 14)


def Close():
    App.g_kVeldanModule.TerminateGameSpy()
    ClearPanes()
    App.TopWindow_GetTopWindow().ToggleOptionsMenu()


def GoBack():
    if Pieces.GetPane("StatusWindow").IsVisible():
        App.g_kEventManager.AddEvent(UIHelpers.CreateEvent(App.ET_CANCEL_CONNECT, Pieces.GetLobby()))
    else:
        App.g_kEventManager.AddEvent(Pieces.CreateCommand("MultiplayerMenus.Close"))


# -- Connecting ---------------------------------------------------------------------------------------------------------------

def Host():
    Start(bIsHost=1, bPlays=not Pieces.GetNumber("Dedicated Server"))


def Join():
    Start(bIsHost=0, bPlays=1)


def JoinDirectly():
    Start(bIsHost=0, bPlays=1, bIsDirect=1)


def Start(bIsHost, bPlays, bIsDirect=0):
    Options.SaveOptions()
    App.g_kVeldanModule.SetMultiplayer(1)
    App.g_kVeldanModule.SetIsHost(bIsHost)
    App.g_kVeldanModule.SetIsClient(bPlays)
    Pieces.GetLobby().SetDirectJoin(bIsDirect)
    App.g_kEventManager.AddEvent(UIHelpers.CreateEvent(App.ET_START, Pieces.GetLobby()))


def ShowStatus(kLobby, kEvent):
    """Runs before the program connects, also at a start from the command line. The program writes the text."""
    ClearPanes()
    kPane = Pieces.ShowPane("StatusWindow")
    kWindow = Pieces.AddWindow(kPane, "Status", 0.27, 0.38, 0.46, 0.16)
    kWindow.AddChild(Pieces.CreateText(kWindow.GetMaximumInteriorWidth()))
    Pieces.AddButton(kPane, "Back", UIHelpers.CreateEvent(App.ET_CANCEL_CONNECT, kLobby), (1 - Pieces.BUTTON_WIDTH) / 2,
                     0.54 + Pieces.GAP)
    Pieces.AddTitle(kPane)
    if not App.g_kVeldanModule.IsHost():
        kLobby.CallNextHandler(kEvent)
    elif HostPage.GetMissionInfo():
        HostPage.CompleteSettings()
        kLobby.CallNextHandler(kEvent)
    else:
        RefuseMission(kLobby)
    kLobby.Layout()


def RefuseMission(kLobby):
    """Also on the console, because a dedicated host may have no display."""
    sFolder = App.g_kVarManager.GetStringVariable("Multiplayer", "Mission").rpartition(".")[2]
    sReason = Pieces.Text("Unknown Mission").GetCString().replace("%s", sFolder)
    print(sReason)
    kLobby.SetStatusMessage(App.RKString(sReason))
    App.g_kEventManager.AddEvent(UIHelpers.CreateEvent(App.ET_NEW_MULTIPLAYER_GAME, Widgets.GetOptionsWindow()))


def CancelConnect(kLobby, kEvent):
    kGame = App.Game_GetCurrentGame()
    if kGame:
        App.g_kEventManager.AddEvent(UIHelpers.CreateEvent(App.ET_KILL_GAME, kGame))
        return
    App.g_kVeldanModule.TerminateNetwork()
    ResetFlags()
    ShowPage()
