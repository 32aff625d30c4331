"""What the lobby window shows during a match: the choice of a ship, the scores, and the end of a round."""
import math

import App
import PlayerOrders
import UIHelpers
from MainMenu import Widgets
from Multiplayer import Match, MultiplayerMenus
from Multiplayer.Lobby import Chat, Pieces

TEAM_TEXTS = {App.TEAM_TRIMMERS: "Port Watch", App.TEAM_SNUFFERS: "Starboard Watch"}
REASON_TEXTS = {App.RKNetwork.TIMED_OUT: "Timed Out", App.RKNetwork.SERVER_BOOTED_YOU: "Server Booted You"}

LEFT, TOP, WIDTH = 0.10, 0.16, 0.28     # of the page; the scores stand beside it
SCORES_LEFT, SCORES_WIDTH, SCORES_HEIGHT = 0.40, 0.50, 0.78
SCORE_COLUMNS = (("Captain", 0.0), ("Kills", 0.46), ("Deaths", 0.62))   # text key and left edge, as a share of the width
WIDEST_CELL = 0.44

g_lListedPlayers = []   # the net ID of each row of the score list as it is shown; None for a heading


def Initialize(kGame):
    for eType, sHandler in ((Match.ET_ROUND_STARTED, "RoundStarted"), (Match.ET_NEEDS_SHIP, "ShowShipChoice"),
                            (Match.ET_SCORES_CHANGED, "UpdateScores"), (Match.ET_ROUND_OVER, "ShowResult"),
                            (App.ET_SET_PLAYER, "PlayerChanged")):
        App.g_kEventManager.AddBroadcastPythonFuncHandler(eType, kGame, __name__ + "." + sHandler)
    PlayerOrders.AddHandlers(__name__, ((App.ET_INPUT_TOGGLE_SCORE_WINDOW, "ToggleScores"),
                                        (App.ET_INPUT_DEBUG_TOGGLE_EDIT_MODE, "ToggleEditor")))
    PlayerOrders.AddHandlers(Chat.__name__, Chat.KEYS)
    Chat.Initialize(kGame)


def Terminate():
    MultiplayerMenus.ClearPanes()
    App.TopWindow_GetTopWindow().MoveToBack(Pieces.GetLobby())


def ShowPage(sPane):
    """Brings the lobby to the front with the scores and this pane, which is returned empty."""
    if Widgets.GetOptionsWindow().IsVisible():  # closing it later would bring back the view from before, and hide the page
        Widgets.GetDialog().Cancel()
        App.TopWindow_GetTopWindow().ToggleOptionsMenu()
    if Pieces.GetLobby().IsChatWindowActive():  # it keeps the tactical panels in view, which the page would cover
        Pieces.GetLobby().ToggleChatWindow()
    kTop, kLog = App.TopWindow_GetTopWindow(), App.HXMissionLog_GetMissionLog()
    if kLog.IsVisible():    # it would cover the page, and the next fight too
        kLog.SetNotVisible()
    if kTop.IsEditModeEnabled():
        kTop.ToggleEditMode()
    MultiplayerMenus.ClearPanes()
    kTop.MoveToFront(Pieces.GetLobby())
    Pieces.GetLobby().SetVisible()
    ShowScores()
    return Pieces.ShowPane(sPane)


def AddLeaveButton(kPane, fTop):
    Pieces.AddButton(kPane, "Leave", Pieces.CreateCommand("Lobby.MatchScreens.Leave"), LEFT, fTop + Pieces.GAP, WIDTH)
    Pieces.GetLobby().Layout()


def Leave():
    App.g_kEventManager.AddEvent(UIHelpers.CreateEvent(App.ET_KILL_GAME, App.Game_GetCurrentGame()))


def RoundStarted(kGame, kEvent):
    if not App.g_kVeldanModule.IsClient():
        kPane = ShowPage("DedicatedServerMenu")
        AddLeaveButton(kPane, AddNotice(kPane, "Dedicated Server", Pieces.Text("Dedicated Notice")))


def AddNotice(kPane, sTitle, kText):
    """Returns its lower edge."""
    kWindow = Pieces.AddWindow(kPane, sTitle, LEFT, TOP, WIDTH, 0.16)
    kWindow.AddChild(Pieces.CreateText(kWindow.GetMaximumInteriorWidth(), kText))
    return kWindow.GetBottom()


# -- Choosing a ship ----------------------------------------------------------------------------------------------------------

def ShowShipChoice(kGame, kEvent):
    """Who is typing gets it when he has finished, or the Enter that ends his sentence would choose a ship."""
    if Pieces.GetLobby().IsChatWindowActive():
        Match.g_bShipOffered = False    # he is offered one again in a second
        return
    kPane = ShowPage("MissionPane")
    kWindow = Pieces.AddWindow(kPane, "Choose Ship", LEFT, TOP, WIDTH, SCORES_HEIGHT, bIsFixed=0)
    kList = Pieces.AddList(kWindow)
    for eTeam in Match.TEAMS if Match.HasTeams() else (App.TEAM_NONE,):
        if eTeam in TEAM_TEXTS:
            Widgets.AddHeading(kList, Pieces.Text(TEAM_TEXTS[eTeam]))
        for sClass in Match.SHIPS:
            kChoice = Pieces.CreateCommand("Lobby.MatchScreens.ChooseShip", "%d %s" % (eTeam, sClass))
            kList.AddChild(App.HXButton_Create(sClass, kChoice), 0.0, 0.0, 0)
    kList.ResizeToContents()
    kPane.SetFocus(kWindow, 0)
    AddLeaveButton(kPane, kWindow.GetBottom())


def ChooseShip(sChoice):
    sTeam, sClass = sChoice.split(" ", 1)
    Match.ChooseShip(sClass, int(sTeam))


def PlayerChanged(kGame, kEvent):
    if App.Game_GetCurrentPlayer():
        MultiplayerMenus.ClearPanes()
        App.TopWindow_GetTopWindow().MoveToBack(Pieces.GetLobby())
        App.TopWindow_GetTopWindow().ForceTacticalVisible()


# -- The scores ---------------------------------------------------------------------------------------------------------------

def ToggleScores(kTop, kEvent):
    """In flight the lobby stays behind the view, which keeps the keys."""
    if not Match.GetGame() or Pieces.GetLobby().IsWindowActive():
        return
    kEvent.SetDestination(None)
    if Pieces.GetPane("PlayerListWindow").IsVisible():
        Pieces.ClearPane("PlayerListWindow")
    else:
        Pieces.GetLobby().SetVisible()
        ShowScores()


def ListScores():
    """Each row's player (None for a heading) and its texts."""
    lRows = [(None, [Pieces.Text(sKey).GetCString() for sKey, fLeft in SCORE_COLUMNS])]
    for eTeam in (App.TEAM_NONE,) + (tuple(Match.TEAMS) if Match.HasTeams() else ()):
        if eTeam != App.TEAM_NONE:
            lRows.append((None, [DescribeTeam(eTeam)]))
        lRows += [(kScore.iNetID, [kScore.sName, str(kScore.iKills), str(kScore.iDeaths)]) for kScore in Match.GetScores()
                  if kScore.eTeam == eTeam or not Match.HasTeams()]
    if Match.GetTimeLeft() is not None and not Match.IsRoundOver():
        sMinutes = str(math.ceil(Match.GetTimeLeft() / 60))
        lRows.append((None, [Pieces.Text("Time Left").GetCString().replace("%s", sMinutes)]))
    return lRows


def ShowScores():
    kPane = Pieces.ShowPane("PlayerListWindow", bTakesFocus=0)
    kWindow = Pieces.AddWindow(kPane, "Scores", SCORES_LEFT, TOP, SCORES_WIDTH, SCORES_HEIGHT, bIsFixed=0)
    kList = App.HXSubPane_Create()
    kWindow.AddChild(kList)
    g_lListedPlayers.clear()
    for iNetID, lTexts in ListScores():
        g_lListedPlayers.append(iNetID)
        AddScoreRow(kList, iNetID, lTexts)
    kList.ResizeToContents()
    kPane.Layout()


def UpdateScores(kGame, kEvent):
    """Time and points change every second. The widgets stay if they can, or a button would vanish in the middle of a click."""
    kPane = Pieces.GetPane("PlayerListWindow")
    if not kPane.IsVisible():
        return
    lRows = ListScores()
    if [iNetID for iNetID, lTexts in lRows] != g_lListedPlayers:
        return ShowScores()
    kList = App.RKPane_Cast(App.RKPane_Cast(kPane.GetFirstChild()).GetFirstChild())
    for i, (iNetID, lTexts) in enumerate(lRows):
        kRow = App.RKPane_Cast(kList.GetNthChild(i))
        for k, sText in enumerate(lTexts):
            App.RKParagraph_Cast(kRow.GetNthChild(k)).SetString(Pieces.Shorten(sText, WIDEST_CELL * kRow.GetWidth()))


def DescribeTeam(eTeam):
    return "%s: %d" % (Pieces.Text(TEAM_TEXTS[eTeam]).GetCString(), Match.GetTeamScores().get(eTeam, 0))


def AddScoreRow(kList, iNetID, lTexts):
    fWidth = kList.GetContainingWindow().GetMaximumInteriorWidth()
    kColor = App.globals.g_kTitleColor if iNetID is None else None
    kRow = App.RKPane_Create(fWidth, UIHelpers.GetIconSize(UIHelpers.END_CAP)[1])
    for sText, (sKey, fLeft) in zip(lTexts, SCORE_COLUMNS):
        kRow.AddChild(Pieces.CreateCell(sText, WIDEST_CELL * fWidth, kColor), fLeft * fWidth, App.globals.DEFAULT_HX_INDENT_VERT, 0)
    if iNetID is not None:
        AddBootButton(kRow, iNetID)
    kList.AddChild(kRow, 0.0, 0.0, 0)


def AddBootButton(kRow, iNetID):
    kNetwork = App.g_kVeldanModule.GetNetwork()
    if kNetwork and App.g_kVeldanModule.IsHost() and iNetID != kNetwork.GetLocalID():
        kEvent = UIHelpers.CreateEvent(App.ET_PLAYER_BOOT_EVENT, Pieces.GetLobby(), iNetID)
        kButton = App.HXButton_CreateW(Pieces.Text("Boot"), kEvent, App.HXBSF_SIZE_TO_TEXT)
        kRow.AddChild(kButton, kRow.GetWidth() - kButton.GetWidth(), 0.0, 0)


# -- The end ------------------------------------------------------------------------------------------------------------------

def ShowResult(kGame, kEvent):
    kPane = ShowPage("EndWindow")
    fTop = AddNotice(kPane, "Round Over", App.RKString(DescribeResult()))
    if App.g_kVeldanModule.IsHost():
        fTop = Pieces.AddButton(kPane, "Next Round", Pieces.CreateCommand("Match.StartNextRound"), LEFT, fTop + Pieces.GAP,
                                WIDTH).GetBottom()
    AddLeaveButton(kPane, fTop)


def ToggleEditor(kTop, kEvent):
    """But not over the result, since no key would bring that back."""
    if not Match.IsRoundOver():
        kTop.CallNextHandler(kEvent)


def DescribeResult():
    if Match.HasTeams():
        lResults = [(Match.GetTeamScores().get(eTeam, 0), Pieces.Text(TEAM_TEXTS[eTeam]).GetCString()) for eTeam in Match.TEAMS]
    else:
        lResults = [(kScore.iKills, kScore.sName) for kScore in Match.GetScores()]
    lWinners = [sName for iPoints, sName in lResults if iPoints == max(lResults)[0]]
    return Pieces.Text("Winner" if len(lWinners) == 1 else "Draw").GetCString().replace("%s", "".join(lWinners[:1]))


def DoEndGameDialog():
    kNetwork = App.g_kVeldanModule.GetNetwork()
    sReason = REASON_TEXTS.get(kNetwork and kNetwork.GetBootReason(), "Disconnected")
    Widgets.GetDialog().Run(None, Pieces.Text(sReason), Widgets.Text("OK"), Pieces.CreateCommand("Lobby.MatchScreens.Leave"), None, None)
    return 1
