"""The pages for loading and saving. The program builds both dialogs; this module points them at the saved games."""
import os
import time

import App
import UIHelpers
from MainMenu import Widgets

FOLDER, EXTENSION = "Saves", ".sav"
LONGEST_NAME = 18   # so many of the widest letters fit a row of the list
UNTITLED = "UntitledSave"

# The areas of a file dialog, and the children of its top area.
TOP_AREA, BUTTON_AREA, FILE_LIST, PREVIEW = range(4)
NAME_LABEL, NAME_FIELD, NAME_BACKGROUND = range(3)

NonSerializedObjects = ("g_fnTell", "g_iReturns")
g_fnTell = None     # tells the player why the game could not be saved, should the next save fail
g_iReturns = 0      # how many losses in a row have led back to the last game that was saved or loaded


def GetArea(kDialog, iArea):
    return App.RKPane_Cast(App.RKPane_Cast(kDialog.GetFirstChild()).GetNthChild(iArea))


def GetButtons(kDialog):
    kArea = GetArea(kDialog, BUTTON_AREA)
    return [App.HXRoundedButton_Cast(kArea.GetNthChild(i)) for i in range(kArea.GetNumChildren())]


def GetNameField(kDialog):
    return App.RKParagraph_Cast(GetArea(kDialog, TOP_AREA).GetNthChild(NAME_FIELD))


def ListSavedGames(kDialog, iFocusArea):
    """A new dialog lists the game's own files, which its Delete button must never reach. It also frames a preview, which
    saved games do not have."""
    GetArea(kDialog, PREVIEW).SetNotVisible(0)
    kMenu = kDialog.GetFileMenu()
    kMenu.SetDir(FOLDER)
    kMenu.SetFilter("*" + EXTENSION)
    kDialog.RefreshFileList()
    DescribeFiles(kDialog)
    for kButton in GetButtons(kDialog):
        UIHelpers.ColorButton(kButton)
    App.InterfaceModule_ForceFocusOnObject(GetArea(kDialog, iFocusArea))
    return kDialog


def DescribeFiles(kDialog):
    """An empty list says that there are none."""
    SortByTime(kDialog.GetFileMenu())
    if not kDialog.GetFileMenu().GetNumChildren():
        kNote = App.RKParagraph_CreateW(Widgets.Text("No Saved Games"), 1.0, App.globals.g_kRadarNeutralColor)
        kNote.SetNoFocus()
        GetArea(kDialog, FILE_LIST).AddChild(kNote, App.globals.DEFAULT_HX_INDENT_HORIZ, 0.0, 0)
    kDialog.Layout()


def SortByTime(kMenu):
    """Puts the newest game first, and beside each when it was saved, by the player's clock."""
    lItems = [App.HXButton_Cast(kMenu.GetNthChild(i)) for i in reversed(range(kMenu.GetNumChildren()))]
    dTimes = {kItem: GetWriteTime(kItem.GetName().GetCString()) for kItem in lItems}
    for kItem in sorted(lItems, key=dTimes.get):
        Widgets.AddNote(kItem, App.RKString(DescribeTime(dTimes[kItem])))
        kMenu.MoveToFront(kItem, 0)


def GetWriteTime(sName):
    try:
        return os.path.getmtime(GetPath(sName))
    except OSError:     # it has just been deleted by somebody else
        return 0.0


def DescribeTime(fTime):
    """The time of day is left out if it was in another year."""
    kThen = time.localtime(fTime)
    return time.strftime("%d %b, %H:%M" if kThen.tm_year == time.localtime().tm_year else "%d %b %Y", kThen)


def CreateLoadPage():
    kDialog = ListSavedGames(App.HXLoadDialog_Create(1.0, 1.0), FILE_LIST)
    kDialog.AddPythonFuncHandlerForInstance(App.ET_KEYBOARD, __name__ + ".StepToButton")
    kDialog.AddPythonFuncHandlerForInstance(App.ET_HX_LOAD_DIALOG_LOAD, __name__ + ".AskToLoad")
    kDialog.AddPythonFuncHandlerForInstance(App.ET_HX_FILE_DIALOG_DELETE, __name__ + ".AskToDelete")
    kDialog.AddPythonFuncHandlerForInstance(App.ET_HX_FILE_DIALOG_DELETE2, __name__ + ".FileDeleted")
    return kDialog


def StepToButton(kDialog, kEvent):
    """From the list, where Enter loads, the right arrow leads to one button after the other, and the left one back."""
    iStep = {App.WC_LEFT: -1, App.WC_RIGHT: 1}.get(kEvent.GetUnicode())
    if not iStep:
        return kDialog.CallNextHandler(kEvent)
    lButtons = GetButtons(kDialog)
    iButton = next((i for i, kButton in enumerate(lButtons) if kButton.IsHighlighted()), -1)
    if kEvent.GetKeyState() != kEvent.KS_KEYDOWN or not -1 <= iButton + iStep < len(lButtons):
        return
    for i, kButton in enumerate(lButtons):
        if i == iButton + iStep:
            GetArea(kDialog, BUTTON_AREA).SetFocus(kButton)
            kButton.SetHighlighted()
        else:
            kButton.SetNotHighlighted()
    kEvent.SetHandled()


def AskToLoad(kDialog, kEvent):
    """The program's own question does not name the game, and Enter would agree to it."""
    kChosen = App.HXButton_Cast(kDialog.GetFileMenu().GetFocus())
    if kChosen and (App.Game_GetCurrentPlayer() or App.g_kVeldanModule.IsMultiplayer()):
        kName = kChosen.GetName()
        Widgets.AskToLeaveGame("Load Game", Widgets.CreateCommand("SavedGames.Load", kName.GetCString()), kName)
    else:
        KeepButtons(kDialog, kEvent)


def Load(sName):
    App.g_kVeldanModule.SetLoadFromFileName(GetPath(sName))


def AskToDelete(kDialog, kEvent, eAnswer=App.ET_HX_FILE_DIALOG_DELETE2):
    """The program's own question does not name the game."""
    kChosen = App.HXButton_Cast(kDialog.GetFileMenu().GetFocus())
    if kChosen:
        Widgets.Ask("Delete Prompt", "OK", UIHelpers.CreateEvent(eAnswer, kDialog, 1), kChosen.GetName())


def KeepButtons(kDialog, kEvent):
    """The program disables the buttons for the chosen game, which may still be neither loaded nor replaced."""
    kDialog.CallNextHandler(kEvent)
    kChosen = App.HXButton_Cast(kDialog.GetFileMenu().GetFocus())
    if kChosen and kChosen.IsChosen():
        for kButton in GetButtons(kDialog):
            kButton.SetEnabled()


def FileDeleted(kDialog, kEvent):
    """The dialog lists the files anew. The game that takes the deleted one's place is chosen, or else the last."""
    kMenu = kDialog.GetFileMenu()
    iDeleted = kMenu.GetFocus().GetParent().FindPos(kMenu.GetFocus())
    kDialog.CallNextHandler(kEvent)
    DescribeFiles(kDialog)
    kMenu.SetFocus(kMenu.GetNthChild(iDeleted) or kMenu.GetLastChild())
    kMenu.GetContainingWindow().EnsureFocusIsVisible()


def CreateSavePage():
    kDialog = ListSavedGames(App.HXSaveDialog_Create(1.0, 1.0), TOP_AREA)
    kDialog.AddPythonFuncHandlerForInstance(App.ET_KEYBOARD, __name__ + ".HandleKeyboard")
    kDialog.AddPythonFuncHandlerForInstance(Widgets.COMMAND, __name__ + ".ClearName")
    kDialog.AddPythonFuncHandlerForInstance(App.ET_HX_SAVE_DIALOG_SAVE, __name__ + ".KeepButtons")
    kDialog.AddPythonFuncHandlerForInstance(App.ET_HX_FILE_DIALOG_DELETE, __name__ + ".HandleDelete")
    ClearNameLater(kDialog)
    GetButtons(kDialog)[0].SetHighlighted()     # Enter saves
    FrameNameField(GetArea(kDialog, TOP_AREA))
    App.g_kFocusManager.AddObjectToTabOrder(GetButtons(kDialog)[0])
    return kDialog


def FrameNameField(kArea):
    """Gives the field the glass of the buttons beside it."""
    kLabel, kField = (App.RKParagraph_Cast(kArea.GetNthChild(i)) for i in (NAME_LABEL, NAME_FIELD))
    kArea.GetNthChild(NAME_BACKGROUND).SetNotVisible(0)
    kArea.AddChild(UIHelpers.CreateFrame(UIHelpers.BUTTON_GLASS, kArea.GetWidth(), kArea.GetHeight()), 0.0, 0.0, 0)
    kLabel.SetColor(App.globals.g_kTitleColor)
    kField.SetColor(App.globals.g_kTextEntryColor)
    kField.SetMaxChars(LONGEST_NAME)
    for kText, fTop in ((kLabel, kArea.GetHeight() / 2 - kLabel.GetHeight()), (kField, kArea.GetHeight() / 2)):
        kText.SetPosition(3 * App.globals.DEFAULT_HX_INDENT_HORIZ, fTop, 0)
    App.g_kFocusManager.AddObjectToTabOrder(kArea)


def HandleDelete(kDialog, kEvent):
    """This dialog deletes at once, so the player is asked first. His answer is the same event with a 1."""
    if App.RKIntEvent_Cast(kEvent) and App.RKIntEvent_Cast(kEvent).GetInt():
        FileDeleted(kDialog, kEvent)
        ClearNameLater(kDialog)
    else:
        AskToDelete(kDialog, kEvent, App.ET_HX_FILE_DIALOG_DELETE)


def ClearNameLater(kDialog):
    """A refreshed list offers its first name by an event, which this one follows."""
    App.g_kEventManager.AddEvent(UIHelpers.CreateEvent(Widgets.COMMAND, kDialog))


def ClearName(kDialog, kEvent):
    """Leaves no file chosen, so that neither Enter nor Delete touches one by accident."""
    GetNameField(kDialog).SetString("")
    GetButtons(kDialog)[1].SetDisabled()
    kChosen = App.HXButton_Cast(kDialog.GetFileMenu().GetFocus())
    if kChosen:
        kChosen.SetChosen(0)


def HandleKeyboard(kDialog, kEvent):
    """Wherever the focus is, Enter saves and the up and down keys pick an existing name."""
    if Widgets.IsTyped(kEvent, App.WC_RETURN) and not GetArea(kDialog, BUTTON_AREA).HasFocus():
        GetButtons(kDialog)[0].SendActivationEvent()
        kEvent.SetHandled()
    elif kEvent.GetUnicode() in (App.WC_UP, App.WC_DOWN):
        App.g_kKeyboardBinding.LaunchEvent(kEvent.GetUnicode(), kEvent.GetKeyState(), kDialog.GetFileMenu())
        kEvent.SetHandled()
    else:
        kDialog.CallNextHandler(kEvent)


# -- Saving -------------------------------------------------------------------------------------------------------------------

def SaveTypedName(kDialog):
    """What the page's own button does. Returns whether there is a name."""
    if bTyped := bool(GetNameField(kDialog).GetCString()):
        GetButtons(kDialog)[0].SendActivationEvent()
    return bTyped


def GetPath(sName):
    return FOLDER + "/" + sName + EXTENSION


def MakeName(sText):
    """A name that a file can have, and that the player sees in the list."""
    sVisible = "".join(sLetter if sLetter.isprintable() and sLetter not in '*?\\/.<>"|:' else " " for sLetter in sText)
    return " ".join(sVisible.split()) or UNTITLED


def FindSavedGame(sName):
    """The name as the existing file spells it, or None. The program ignores the case of file names."""
    kFiles = App.HXFileMenu_Create("", FOLDER, sName + EXTENSION)
    kItem = App.HXButton_Cast(kFiles.GetFirstChild())
    sFound = kItem and kItem.GetName().GetCString()
    App.delete_HXFileMenu(kFiles)
    return sFound


def HandleSaveRequest(kOptions, kEvent):
    """The save dialog sends the folder and the name."""
    sName = MakeName(kEvent.GetCString().split("\\")[-1])
    sExisting = FindSavedGame(sName)
    if sExisting:
        Widgets.Ask("Replace Prompt", "Replace", Widgets.CreateCommand("SavedGames.Save", sExisting), App.RKString(sExisting))
    else:
        Save(sName)


def Save(sName, fnTell=Widgets.Tell):
    """The file is written later in this frame."""
    global g_fnTell
    g_fnTell = fnTell
    App.g_kVeldanModule.SaveToFile(GetPath(sName))


def SaveEnded():
    """Returns whether this page has saved, and lists another game now. After a failure it keeps the name that was typed."""
    global g_fnTell, g_iReturns
    fnTell, g_fnTell, g_iReturns = g_fnTell, None, 0
    sError = App.g_kVeldanModule.GetSaveError()
    if fnTell and sError:
        fnTell(sError)
    return fnTell is Widgets.Tell and not sError
