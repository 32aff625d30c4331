"""The start screen: the game's name, a menu, a question before the program ends, and the console."""
import __main__

import App

# Of the default font, by the screen's width.
FONT_SIZES = {640: 9, 800: 11, 1024: 14, 1280: 18, 1600: 22}

CONSOLE, FRAME_RATE, QUIT, ANSWER = range(App.ET_FIRST_APP_SCRIPT_EVENT + 1, App.ET_FIRST_APP_SCRIPT_EVENT + 5)

FIRST = (App.ET_INPUT_TOGGLE_CONSOLE, App.ET_INPUT_TOGGLE_OPTIONS, App.ET_INPUT_TAB_FOCUS_CHANGE)

MENU = (("Console", CONSOLE), ("Frame Rate", FRAME_RATE), ("Quit", QUIT))

HANDLERS = (
    (App.ET_KEYBOARD, "HandleKeyboard"),
    (App.ET_INPUT_TOGGLE_CONSOLE, "ToggleConsole"),
    (App.ET_INPUT_TOGGLE_OPTIONS, "AskToQuit"),
    (App.ET_INPUT_TAB_FOCUS_CHANGE, "NextButton"),
    (CONSOLE, "ToggleConsole"),
    (FRAME_RATE, "ToggleFrameRate"),
    (QUIT, "AskToQuit"),
    (ANSWER, "Answer"),
)

g_iScreen = g_iConsole = g_iQuestion = App.NULL_ID # objects that may have died meanwhile are known by their IDs
g_bFrameRate = 0


def SetupMenuFont():
    fWidth = App.g_kIconManager.GetScreenWidth()
    iSize = max([iSize for iWidth, iSize in FONT_SIZES.items() if iWidth <= fWidth] or [9])
    App.g_kFontManager.SetDefaultFont("Wheelhouse", iSize)


def BuildMainMenu():
    global g_iScreen
    SetupMenuFont()
    kScreen = App.RKPane_Create(1.0, 1.0)
    g_iScreen = kScreen.GetObjID()
    for eType, sHandler in HANDLERS:
        kScreen.AddPythonFuncHandlerForInstance(eType, __name__ + "." + sHandler)
    App.g_kRootWindow.AddChild(kScreen)
    App.g_kRootWindow.SetCursorVisible(1)

    kScreen.AddChild(App.RKIcon_Create("Title", 0), 0.045, 0.06)
    for i, (sText, eType) in enumerate(MENU):
        kButton = App.RKTextButton_Create(sText, "FrameButton")
        kButton.Resize(0.2, 0.05)
        kButton.SetActivationEvent(NewEvent(eType, kScreen))
        kScreen.AddChild(kButton, 0.045, 0.27 + i * 0.064)
        App.g_kFocusManager.AddObjectToTabOrder(kButton)

    sKeys = "Console %s    Quit %s" % (KeysOf(App.ET_INPUT_TOGGLE_CONSOLE), KeysOf(App.ET_INPUT_TOGGLE_OPTIONS))
    kScreen.AddChild(App.RKParagraph_Create(sKeys), 0.045, 0.94)


def NewEvent(eType, kDestination):
    kEvent = App.RKEvent_Create()
    kEvent.SetEventType(eType)
    kEvent.SetDestination(kDestination)
    return kEvent


def KeysOf(eType):
    kText = App.RKString("")
    App.g_kKeyboardBinding.FindKeyString(kText, eType, App.KeyboardBinding.GET_EVENT, 0)
    return kText.GetCString()


def Find(iObject):
    return App.RKPane_Cast(App.RKObject_GetRKObjectPtr(iObject))


# -- Keys -------------------------------------------------------------------------------------------------------------------

def HandleKeyboard(kScreen, kEvent):
    """Keys that no part of the screen wants fire their events. Some come first, or the console would keep them."""
    iKey = kEvent.GetUnicode()
    bFirst = iKey in [App.g_kKeyboardBinding.FindKey(eType, App.KeyboardBinding.GET_EVENT, 0) for eType in FIRST]
    if not bFirst:
        kScreen.CallNextHandler(kEvent)
    if bFirst or not kEvent.EventHandled():
        App.g_kKeyboardBinding.LaunchEvent(iKey, kEvent.GetKeyState(), kScreen, kScreen)
        kEvent.SetHandled()


def NextButton(kScreen, kEvent):
    App.g_kFocusManager.Tab()


# -- What the menu does -----------------------------------------------------------------------------------------------------

def ToggleFrameRate(kScreen, kEvent):
    global g_bFrameRate
    g_bFrameRate = not g_bFrameRate
    if g_bFrameRate:
        App.g_kRootWindow.ShowFPS()
    else:
        App.g_kRootWindow.HideFPS()


def ToggleConsole(kScreen, kEvent):
    global g_iConsole
    kWindow = Find(g_iConsole)
    if kWindow:
        kScreen.DeleteChild(kWindow)
        return
    kWindow = App.RKFrameWindow_CreateFromTheme(0.67, 0.6, None)
    g_iConsole = kWindow.GetObjID()
    kScreen.PrependChild(kWindow, 0.285, 0.27)
    __main__.App = App # at hand for what is typed
    kConsole = App.RKConsole()
    kConsole.SetConsoleFont("Tahoma", 14)
    kWindow.AddChild(kConsole)
    kScreen.SetFocus(kWindow)


def AskToQuit(kScreen, kEvent):
    global g_iQuestion
    kQuestion = Find(g_iQuestion)
    if kQuestion:
        kScreen.DeleteChild(kQuestion)
        return
    iButtons = App.RKDialogWindow.DFT_YESNO | App.RKDialogWindow.DFT_DRAGGABLE
    kQuestion = App.RKDialogWindow_CreateFromTheme(0.36, 0.26, "Leave the wheelhouse?", iButtons, kScreen)
    g_iQuestion = kQuestion.GetObjID()
    kQuestion.SetEventType(ANSWER)
    kScreen.PrependChild(kQuestion, 0.32, 0.35)
    kScreen.SetFocus(kQuestion)


def Answer(kScreen, kEvent):
    bQuit = kEvent.GetInt() == App.RKDialogWindow.DFT_YES
    kScreen.DeleteChild(Find(g_iQuestion))
    if bQuit:
        App.g_kEventManager.AddEvent(NewEvent(App.ET_EXIT_PROGRAM, App.g_kRootWindow))
