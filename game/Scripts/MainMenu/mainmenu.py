"""The menu: the game's name, a row of buttons, and a question before the program ends. It fills the options window."""
import App
import Autoexec
import MainMenu.Credits

# Of the default font, by the screen's width.
FONT_SIZES = {640: 9, 800: 11, 1024: 14, 1280: 18, 1600: 22}
g_iFontSize = 0 # the one in use

NEW_GAME, BACK, LEAVE_GAME, CONSOLE, CREDITS, ASK_TO_QUIT, ANSWER = (App.VeldanModule_GetNextEventType() for i in range(7))

# Text, what it sends, whether it is there without a game and with one.
MENU = (
    ("Back to Game", BACK, 0, 1),
    ("New Game", NEW_GAME, 1, 1),
    ("Exit Game", LEAVE_GAME, 0, 1),
    ("Console", CONSOLE, 1, 1),
    ("Credits", CREDITS, 1, 0),
    ("Exit Program", ASK_TO_QUIT, 1, 1),
)

HANDLERS = (
    (NEW_GAME, "NewGame"),
    (BACK, "Back"),
    (LEAVE_GAME, "LeaveGame"),
    (CONSOLE, "ToggleConsole"),
    (CREDITS, "ShowCredits"),
    (ASK_TO_QUIT, "AskToQuit"),
    (ANSWER, "Answer"),
)

g_iButtons = g_iQuestion = App.NULL_ID # objects that may have died meanwhile are known by their IDs


# -- Settings ---------------------------------------------------------------------------------------------------------------

def SetupMenuFont():
    """Also after a game was loaded at another resolution: its texts then change to the new size."""
    global g_iFontSize
    fWidth = App.g_kIconManager.GetScreenWidth()
    iSize = max([iSize for iWidth, iSize in FONT_SIZES.items() if iWidth <= fWidth] or [9])
    kFonts = App.g_kFontManager
    kFonts.SetDefaultFont("Wheelhouse", iSize)
    if App.g_kVeldanModule.IsLoading() and g_iFontSize != iSize:
        App.InterfaceModule_SwitchFonts(kFonts.GetFontGroup("Wheelhouse", g_iFontSize), kFonts.GetDefaultFont())
    g_iFontSize = iSize


SetupGameFont = SetupMenuFont


def LoadConfigPart1():
    SetupMenuFont()


def LoadConfigPart2():
    if not App.g_kVeldanModule.IsLoading(): # a saved game knows what it was playing
        StartMusic()


# All pieces have one beat, and phrases of so many seconds: they change on it.
MUSIC = ("Harbour", "Watch", "Alarm", "Dawn")
PHRASE = 5.0


def StartMusic():
    if not App.g_kSoundManager.GetSound(MUSIC[0]):
        for sPiece in MUSIC:
            App.g_kMusicManager.LoadMusic("data/Sounds/Music/%s.flac" % sPiece, sPiece, PHRASE)
        App.g_kMusicManager.StartMusic(MUSIC[0])


# -- The menu ---------------------------------------------------------------------------------------------------------------

def Texts():
    return App.g_kLocalizationManager.Load("data/RKL/Options.rkl")


def Options():
    return App.TopWindow_GetTopWindow().FindMainWindow(App.MWT_OPTIONS)


def BuildMainMenu():
    kOptions = Options()
    kOptions.SetPosition(0.0, 0.0, 0)
    kOptions.Resize(1.0, 1.0, 0)
    for eType, sHandler in HANDLERS:
        kOptions.AddPythonFuncHandlerForInstance(eType, __name__ + "." + sHandler)
        kOptions.AddPythonFuncHandlerForInstance(eType, __name__ + ".Click")    # the newest one is first
    kOptions.AddChild(App.RKIcon_Create("Title", 0), 0.045, 0.06)
    BuildButtons(0)


def BuildButtons(bGame):
    """The buttons for a moment without a game or with one."""
    global g_iButtons
    kOptions = Options()
    kOld = Find(g_iButtons)
    if kOld:
        kOptions.DeleteChild(kOld)
    kButtons = App.RKPane_Create(0.2, 0.6)
    g_iButtons = kButtons.GetObjID()
    kTexts = Texts()
    fTop = 0.0
    for sText, eType, bWithout, bWith in MENU:
        if (bWith if bGame else bWithout):
            kButton = App.RKTextButton_Create(kTexts.GetString(sText).GetCString(), "FrameButton")
            kButton.Resize(0.2, 0.05)
            kButton.SetActivationEvent(NewEvent(eType, kOptions))
            kButtons.AddChild(kButton, 0.0, fTop)
            App.g_kFocusManager.AddObjectToTabOrder(kButton)
            fTop = fTop + 0.064
    kOptions.AddChild(kButtons, 0.045, 0.27)


def BuildInterface():
    """A load has failed. The program has built the menu anew, but there is nothing behind it."""
    Autoexec.ShowSky()
    StartMusic()


def NewEvent(eType, kDestination):
    kEvent = App.RKEvent_Create()
    kEvent.SetEventType(eType)
    kEvent.SetDestination(kDestination)
    return kEvent


def Find(iObject):
    return App.RKPane_Cast(App.RKObject_GetRKObjectPtr(iObject))


# -- What the buttons do ------------------------------------------------------------------------------------------------------

def Click(kOptions, kEvent):
    App.g_kSoundManager.PlaySound("UIButtonClicked")
    kOptions.CallNextHandler(kEvent)


def NewGame(kOptions, kEvent):
    kNew = App.RKStringEvent_Create()
    kNew.SetEventType(App.ET_NEW_GAME)
    kNew.SetDestination(kOptions)
    kNew.SetString("Lamplight.Lamplight")
    App.g_kEventManager.AddEvent(kNew)


def Back(kOptions, kEvent):
    App.TopWindow_GetTopWindow().ToggleOptionsMenu()


def LeaveGame(kOptions, kEvent):
    App.Game_GetCurrentGame().Terminate(None)


def ToggleConsole(kOptions, kEvent):
    App.TopWindow_GetTopWindow().ToggleConsole()


def ShowCredits(kOptions, kEvent):
    MainMenu.Credits.Show(kOptions)


def AskToQuit(kOptions, kEvent):
    global g_iQuestion
    if Find(g_iQuestion):
        return
    kDialog = App.RKDialogWindow
    sQuestion, sWarning = Texts().GetString("Are you sure you want to quit").GetCString().split("\n")
    kQuestion = App.RKDialogWindow_CreateFromTheme(0.36, 0.26, sQuestion, kDialog.DFT_YESNO | kDialog.DFT_DRAGGABLE, kOptions)
    g_iQuestion = kQuestion.GetObjID()
    kQuestion.SetEventType(ANSWER)
    kQuestion.AddChild(App.RKParagraph_Create(sWarning), 0.02, 0.05)
    kOptions.PrependChild(kQuestion, 0.32, 0.35)
    kOptions.SetFocus(kQuestion)


def Answer(kOptions, kEvent):
    bQuit = kEvent.GetInt() == App.RKDialogWindow.DFT_YES
    kOptions.DeleteChild(Find(g_iQuestion))
    if bQuit:
        kQuit = App.RKIntEvent_Create()
        kQuit.SetEventType(App.ET_QUIT)
        kQuit.SetDestination(kOptions)
        kQuit.SetInt(1)
        App.g_kEventManager.AddEvent(kQuit)


# -- What the program tells -----------------------------------------------------------------------------------------------------

def GotFocus(kOptions, bUpdate):
    pass


def LostFocus(kOptions, bUpdate):
    pass


def SetVisible(kOptions, bUpdate):
    if g_iButtons != App.NULL_ID:
        BuildButtons(App.Game_GetCurrentGame() is not None)


def SetNotVisible(kOptions, bUpdate):
    pass


def GameStarted():
    pass


def GameEnded():
    if App.g_kVeldanModule.IsLoading(): # another game follows at once
        return
    Autoexec.ShowSky()
    BuildButtons(0) # the menu may be open already


def PlayOpeningMovies():
    pass


def StopBackgroundMovies():
    pass


def PreSave():
    pass


def PostSave():
    pass


def PostLoad():
    pass
