"""What all pages of the menu use: its texts, its questions and the window that holds a list."""
import sys

import App
import ScreenLayout
import UIHelpers

COMMAND = App.VeldanModule_GetNextEventType()


def Text(sKey):
    return UIHelpers.GetText("Options", sKey)


def GetOptionsWindow():
    kTop = App.TopWindow_GetTopWindow()
    return kTop and kTop.FindMainWindow(App.MWT_OPTIONS)


def GetDialog():
    return App.ModalDialogWindow_Cast(App.TopWindow_GetTopWindow().FindMainWindow(App.MWT_MODAL_DIALOG))


def Ask(sQuestion, sAnswer, kEvent, kTitle=None):
    """Sends the event if the player agrees. Something would be lost then, so Enter alone means no."""
    GetDialog().Run(kTitle, Text(sQuestion), Text(sAnswer), kEvent, Text("Cancel"), None)
    GetDialog().FocusCancelButton()


def AskToLeaveGame(sAnswer, kEvent, kTitle=None):
    Ask("Are you sure you want to " + ("leave" if App.g_kVeldanModule.IsMultiplayer() else "quit"), sAnswer, kEvent, kTitle)


def Tell(sMessage):
    TellText(Text(sMessage))


def TellText(kText):
    GetDialog().Run(None, kText, Text("OK"), None, None, None)


def Fill(sKey, sWords):
    """The text with these words in the place of its "%s"."""
    return App.RKString(Text(sKey).GetCString().replace("%s", sWords))


def IsTyped(kEvent, iKey):
    """True when the key goes down, and again as it repeats."""
    return kEvent.GetUnicode() == iKey and kEvent.GetKeyState() == App.RKKeyboardEvent.KS_NORMAL


def AddListWindow(kPage, sTitle):
    """Puts a scrolling window on the page and returns the list in it. Call ResizeToContents when the list is filled."""
    kWindow = App.HXStylizedWindow_CreateW("StylizedWindow", "NoMinimize", Text(sTitle))
    kWindow.SetMaximumSize(ScreenLayout.MAIN_MENU_LIST_WIDTH, ScreenLayout.MAIN_MENU_MIDDLE_CONTENT_HEIGHT)
    kPage.AddChild(kWindow, ScreenLayout.MAIN_MENU_MIDDLE_CONTENT_X, ScreenLayout.MAIN_MENU_MIDDLE_CONTENT_Y, 0)
    App.g_kFocusManager.AddObjectToTabOrder(kWindow)
    kList = App.HXSubPane_Create()
    kWindow.AddChild(kList)
    return kList


def GetList(kPage):
    """The list that AddListWindow has made, or None."""
    kWindow = App.HXStylizedWindow_Cast(kPage.GetFirstChild())
    return kWindow and App.HXSubPane_Cast(kWindow.GetFirstChild())


def AddHeading(kList, kCaption):
    """A caption above a group of rows, with some space before it."""
    kText = App.RKParagraph_CreateW(kCaption, 1.0, App.globals.g_kTitleColor)
    kHeading = App.RKPane_Create(kList.GetWidth(), 1.4 * kText.GetHeight())
    kHeading.SetNoFocus()
    kHeading.AddChild(kText, App.globals.MARKER_INDENT_HORIZ, 0.4 * kText.GetHeight(), 0)
    kList.AddChild(kHeading, 0.0, 0.0, 0)


def AddNote(kButton, kText):
    """A text at the right end of a row that has its width already."""
    kNote = App.RKParagraph_CreateW(kText, 1.0, App.globals.g_kTitleColor)
    kPane = kButton.GetText().GetParent()
    kPane.AddChild(kNote, kPane.GetWidth() - kNote.GetWidth() - 2 * App.globals.DEFAULT_HX_INDENT_HORIZ, kButton.GetText().GetTop(), 0)


def CreateCommand(sFunction, sArgument="", kWindow=None):
    """An event that calls a function of MainMenu, "Module.Function", with a text. See mainmenu.RunCommand. It belongs to the menu
    and not to the game, so it is not saved, and outlasts the game."""
    kEvent = UIHelpers.CreateEvent(COMMAND, kWindow or GetOptionsWindow(), sFunction + " " + sArgument)
    kEvent.SetNotSaved(1)
    return kEvent


def RunCommandIn(kPackage, kEvent):
    """The event's text names a function of the package, and may go on with an argument."""
    sFunction, sArgument = kEvent.GetCString().split(" ", 1)
    sModule, sName = (kPackage.__name__ + "." + sFunction).rsplit(".", 1)
    getattr(sys.modules[sModule], sName)(*([sArgument] if sArgument else []))


def RunInNextFrame(sFunction):
    """Also in a pause. Returns the ID of the timer."""
    kEvent = CreateCommand(sFunction)
    kTimer = App.RKTimer_Create()
    kTimer.SetEvent(kEvent)
    kTimer.SetTimerStart(App.g_kVeldanModule.GetRealTime() + 0.001)
    App.g_kRealtimeTimerManager.AddTimer(kTimer)
    return kTimer.GetObjID()
