"""The chat of a match. A key opens a line to type in, and what is said appears among the subtitles and in the log.

Clients reach only the host, so he passes their lines on. He also puts in who said it: a client cannot speak for another.
"""
import App
import UIHelpers
from MainMenu import Widgets
from Multiplayer.Lobby import Pieces

CHAT_MESSAGE = App.MAX_MESSAGE_TYPES    # then the speaker's net ID and the text
LONGEST_LINE = 80
SHOWN_FOR = 6.0     # seconds
MOST_LINES, PERIOD = 5, 10.0    # what a player may say in so many seconds
KEYS = ((App.ET_INPUT_TOGGLE_CHAT_WINDOW, "Toggle"), (App.ET_INPUT_TOGGLE_OPTIONS, "Close"))

g_dTimes = {}   # when each player's last lines came, by his net ID


def Initialize(kGame):
    g_dTimes.clear()
    App.g_kEventManager.AddBroadcastPythonFuncHandler(App.ET_NETWORK_MESSAGE_EVENT, kGame, __name__ + ".Receive")


# -- The entry line -----------------------------------------------------------------------------------------------------------

def Toggle(kTop, kEvent):
    kLobby = Pieces.GetLobby()
    if not App.g_kVeldanModule.IsMultiplayer():
        return
    kEvent.SetDestination(None)
    if not kLobby.IsChatWindowActive():
        Build(Pieces.ClearPane("ChatWindow"))
    kLobby.ToggleChatWindow()


def Close(kTop, kEvent):
    """The key that opens the main menu closes the entry line first, unless the menu is open in front of it."""
    if Pieces.GetLobby().IsChatWindowActive() and not Widgets.GetOptionsWindow().IsVisible():
        Toggle(kTop, kEvent)
    else:
        kTop.CallNextHandler(kEvent)


def Build(kWindow):
    """The program places the line and its entry."""
    kEntry = App.RKParagraph_Create("", 1.0, App.globals.g_kTextEntryColor, "", 0.0, Pieces.EDITABLE)
    kEntry.SetMaxChars(LONGEST_LINE)
    kEntry.SetIgnoreString("\n\r\t\x1b")
    kLabel = App.RKParagraph_CreateW(Pieces.Text("Say"), 1.0, App.globals.g_kTitleColor)
    kLine = App.RKPane_Create(1.0, 2 * kLabel.GetHeight())
    kLine.AddChild(kEntry, 0.0, kLabel.GetHeight() / 2, 0)
    kLine.AddChild(kLabel, 0.006, kLabel.GetHeight() / 2, 0)
    kLine.AddChild(UIHelpers.CreateFrame(UIHelpers.BUTTON_GLASS, 0.71, kLine.GetHeight()), 0.0, 0.0, 0)
    kLine.AddPythonFuncHandlerForInstance(App.ET_KEYBOARD, __name__ + ".HandleKeyboard")
    kWindow.AddChild(kLine, 0.0, 0.0, 0)


def HandleKeyboard(kLine, kEvent):
    """Typing must not steer the ship. A key that is released still may, or a turn begun before would never end."""
    if Widgets.IsTyped(kEvent, App.WC_RETURN):
        Say(App.RKParagraph_Cast(kLine.GetFirstChild()).GetCString())
        Pieces.GetLobby().ToggleChatWindow()
    else:
        kLine.CallNextHandler(kEvent)
    if kEvent.GetKeyState() != kEvent.KS_KEYUP:
        kEvent.SetHandled()


# -- Sending and receiving ----------------------------------------------------------------------------------------------------

def Say(sText):
    kNetwork = App.g_kVeldanModule.GetNetwork()
    if kNetwork and sText.strip():
        kNetwork.SendRKMessage(kNetwork.GetHostID(), CreateMessage(kNetwork.GetLocalID(), sText))


def CreateMessage(iSpeaker, sText):
    kMessage = App.RKMessage_Create()
    sData = chr(CHAT_MESSAGE) + chr(iSpeaker) + sText
    kMessage.SetData(sData, len(sData))
    kMessage.SetGuaranteed(1)
    return kMessage


def Receive(kGame, kEvent):
    kNetwork, kMessage = App.g_kVeldanModule.GetNetwork(), kEvent.GetMessage()
    if not kNetwork or not kMessage or kEvent.GetSource() != kNetwork or kMessage.GetDataLength() < 3:
        return
    kStream = kMessage.GetBufferStream()
    if ord(kStream.ReadChar()) != CHAT_MESSAGE:
        return
    sData = "".join(kStream.ReadChar() for i in range(min(kMessage.GetDataLength() - 1, 1 + LONGEST_LINE)))
    iSpeaker, sText = ord(sData[0]), " ".join(sData[1:].split())
    if App.g_kVeldanModule.IsHost():
        iSpeaker = kMessage.GetFromID()
        if not App.MultiplayerGame_Cast(kGame).IsPlayerInGame(iSpeaker) or not MaySpeak(iSpeaker):
            return
        kNetwork.SendRKMessageToGroup("NoMe", CreateMessage(iSpeaker, sText))
    elif kMessage.GetFromID() != kNetwork.GetHostID() or not MaySpeak(iSpeaker, 2 * MOST_LINES):    # late lines come in heaps
        return
    if kSpeaker := kNetwork.GetPlayerList().GetPlayer(iSpeaker):
        Show("%s: %s" % (kSpeaker.GetName().GetCString(), sText))


def MaySpeak(iSpeaker, iMost=MOST_LINES):
    """Nobody fills the others' screens."""
    fNow = App.g_kVeldanModule.GetRealTime()
    lTimes = [fTime for fTime in g_dTimes.get(iSpeaker, ()) if fNow - fTime < PERIOD]
    if len(lTimes) >= iMost:
        return False
    g_dTimes[iSpeaker] = lTimes + [fNow]
    return True


def Show(sLine):
    if kLog := App.HXMissionLog_GetMissionLog():
        kLog.AddLine(App.RKString(sLine))
    kSubtitle = App.SubtitleAction_CreateC(sLine)
    kSubtitle.SetDuration(SHOWN_FOR)
    kSubtitle.Play()
