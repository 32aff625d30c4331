"""What all pages of the lobby and the screens of a match are made of."""
import sys

import App
import ScreenLayout
import UIHelpers
from MainMenu import Widgets

SECTION, PASSWORD = "Multiplayer Options", "Password"
BUTTON_WIDTH, BUTTON_HEIGHT = ScreenLayout.MAIN_MENU_TOP_BUTTON_WIDTH, ScreenLayout.MAIN_MENU_TOP_BUTTON_HEIGHT
GAP = 0.014
EDITABLE = App.RKParagraph.RKPF_INSERT_MODE
WRAPPED = App.RKParagraph.RKPF_READ_ONLY | App.RKParagraph.RKPF_WORD_WRAP

g_dFieldOptions = {}    # the option that each text field edits, by the field's ID


def Text(sKey):
    return UIHelpers.GetText("Multiplayer", sKey)


def GetNumber(sOption):
    return App.g_kConfigMapping.GetIntValue(SECTION, sOption)


def GetString(sOption):
    return App.g_kConfigMapping.GetStringValue(SECTION, sOption) or ""


# -- The lobby window and its panes -------------------------------------------------------------------------------------------

def GetLobby():
    return App.MultiplayerWindow_Cast(App.TopWindow_GetTopWindow().FindMainWindow(App.MWT_MULTIPLAYER))


def GetPane(sPane):
    return App.RKPane_Cast(getattr(GetLobby(), "Get" + sPane)())


def ClearPane(sPane):
    kPane = GetPane(sPane)
    App.g_kFocusManager.RemoveAllObjectsUnder(kPane)
    kPane.KillChildren()
    kPane.SetNotVisible(0)
    return kPane


def ShowPane(sPane, bTakesFocus=1):
    """Returns the pane, emptied."""
    kPane = ClearPane(sPane)
    kPane.SetVisible(0)
    if bTakesFocus:
        GetLobby().SetFocus(kPane, 0)
    return kPane


def CreateCommand(sFunction, sArgument=""):
    """An event that calls a function below Multiplayer, "Module.Function", with a text."""
    return Widgets.CreateCommand(sFunction, sArgument, GetLobby())


def RunCommand(kLobby, kEvent):
    Widgets.RunCommandIn(sys.modules["Multiplayer"], kEvent)


# -- Widgets ------------------------------------------------------------------------------------------------------------------

def AddTitle(kPane):
    kPane.AddChild(UIHelpers.CreateTitle(), ScreenLayout.MAIN_MENU_COLUMN_X, ScreenLayout.MAIN_MENU_TITLE_Y, 0)


def AddButton(kPane, sText, kEvent, fLeft, fTop, fWidth=BUTTON_WIDTH):
    kButton = UIHelpers.CreateButton(Text(sText), kEvent, fWidth, BUTTON_HEIGHT)
    kPane.AddChild(kButton, fLeft, fTop, 0)
    App.g_kFocusManager.AddObjectToTabOrder(kButton)
    return kButton


def AddWindow(kPane, sTitle, fLeft, fTop, fWidth, fHeight, bIsFixed=1):
    """A window that is not fixed shrinks to its contents."""
    kWindow = App.HXStylizedWindow_CreateW("StylizedWindow", "SolidGlass", Text(sTitle))
    kPane.AddChild(kWindow, fLeft, fTop, 0)
    (kWindow.SetFixedSize if bIsFixed else kWindow.SetMaximumSize)(fWidth, fHeight)
    return kWindow


def AddList(kWindow):
    kList = App.HXSubPane_Create()
    kWindow.AddChild(kList)
    App.g_kFocusManager.AddObjectToTabOrder(kWindow)
    return kList


def CreateText(fWidth, kText=None):
    return App.RKParagraph_CreateW(kText or App.RKString(), fWidth, App.globals.g_kHXMenuTextColor, "", 0.0, WRAPPED)


def CreateCell(sText, fWidth, kColor=None):
    """One line of a table."""
    return App.RKParagraph_Create(Shorten(sText, fWidth), 1.0, kColor or App.globals.g_kHXMenuTextColor)


def Shorten(sText, fWidth):
    """To one line of that width. Names come from other machines and can be anything."""
    sText = sShown = " ".join(sText.split())
    kRuler = App.RKParagraph_Create(sShown, 100.0)
    while sText and kRuler.GetWidth() > fWidth:
        sText = sText[:min(len(sText) - 1, int(len(sText) * fWidth / kRuler.GetWidth()))]
        sShown = sText + "..."
        kRuler.SetString(sShown)
    App.delete_RKParagraph(kRuler)
    return sShown


# -- Text fields --------------------------------------------------------------------------------------------------------------

def AddField(kPane, sOption, fLeft, fTop, fWidth, iLongest):
    """A field that edits a text of the options. The option's name is also the text key of its label."""
    kField = App.RKPane_Create(fWidth, ScreenLayout.FILE_TOP_AREA_HEIGHT)
    kEntry = App.RKParagraph_Create(Display(sOption), 1.0, App.globals.g_kTextEntryColor, "", 0.0, EDITABLE)
    kEntry.SetMaxChars(iLongest)
    kEntry.SetIgnoreString("*\n\r\t\x1b")
    kEntry.MoveCursorToEnd()
    kLabel = App.RKParagraph_CreateW(Text(sOption), 1.0, App.globals.g_kTitleColor)
    kLabel.SetNoFocus()
    fIndent = 3 * App.globals.DEFAULT_HX_INDENT_HORIZ
    kField.AddChild(kEntry, fIndent, kField.GetHeight() / 2, 0)
    kField.AddChild(kLabel, fIndent, kField.GetHeight() / 2 - kLabel.GetHeight(), 0)
    kField.AddChild(UIHelpers.CreateFrame(UIHelpers.BUTTON_GLASS, fWidth, kField.GetHeight()), 0.0, 0.0, 0)
    kField.SetFocus(kEntry, 0)
    kField.AddPythonFuncHandlerForInstance(App.ET_MOUSE, __name__ + ".HandleFieldMouse")
    kField.AddPythonFuncHandlerForInstance(App.ET_KEYBOARD, __name__ + ".HandleFieldKey")
    kPane.AddChild(kField, fLeft, fTop, 0)
    App.g_kFocusManager.AddObjectToTabOrder(kField)
    g_dFieldOptions[kField.GetObjID()] = sOption
    return kField


def Display(sOption):
    return "*" * len(GetString(sOption)) if sOption == PASSWORD else GetString(sOption)


def HandleFieldMouse(kField, kEvent):
    kField.CallNextHandler(kEvent)
    if kEvent.IsButtonEvent() and kEvent.GetFlags() & kEvent.MEF_BUTTON_DOWN:
        App.InterfaceModule_ForceFocusOnObject(kField.GetFirstChild())
        kEvent.SetHandled()


def HandleFieldKey(kField, kEvent):
    """A password is edited at its end only: each star stands for a character that is already stored."""
    kField.CallNextHandler(kEvent)
    kEntry, sOption = App.RKParagraph_Cast(kField.GetFirstChild()), g_dFieldOptions[kField.GetObjID()]
    sText = kEntry.GetCString()
    if sOption == PASSWORD:
        sText = GetString(PASSWORD)[:sText.count("*")] + sText.replace("*", "")
    App.g_kConfigMapping.SetStringValue(SECTION, sOption, sText)
    if sOption == PASSWORD:
        kEntry.SetString(Display(PASSWORD))
        kEntry.MoveCursorToEnd()
