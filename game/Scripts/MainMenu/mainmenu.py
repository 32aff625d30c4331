"""The main menu, which fills the options window: the game's name, a column of buttons, and one page beside it.

The program calls this module by name. Everything is built anew when the menu opens or the screen changes, so nothing of an
older size or a saved game is ever shown.
"""
import App
import MainMenu
import ScreenLayout
import SystemIcons
import TacticalControlHandlers
import TacticalInterfaceHandlers
import UIHelpers
from MainMenu import Backdrop, Credits, KeyboardConfig, Options, SavedGames, Widgets
from Missions import PlayerShip
from Multiplayer import MultiplayerMenus

NonSerializedObjects = ("PAGES", "g_iDriftTimer")

FONT, FONT_SIZES = "Wheelhouse", (9, 11, 14, 18, 22)    # by the resolution's index
g_fVerticalSpacing = 0.014      # between buttons; the file dialogs read it too

PAGES = {
    "Load Game": SavedGames.CreateLoadPage,
    "Save Game": SavedGames.CreateSavePage,
    "Options": Options.CreatePage,
    "Keys": KeyboardConfig.CreatePage,
}

# Text key, the function that the button calls, and whether it is there without a game and with one.
BUTTONS = (
    ("Back to Game", "Resume", 0, 1),
    ("New Game", "AskForNewGame", 1, 1),
    ("Load Game", "SwitchMiddlePane", 1, 1),
    ("Save Game", "SwitchMiddlePane", 0, 1),
    ("Multiplayer", "SwitchMiddlePane", 1, 0),
    ("Options", "SwitchMiddlePane", 1, 1),
    ("Keys", "SwitchMiddlePane", 1, 1),
    ("Console", "OpenConsole", 1, 1),
    ("Credits", "ShowCredits", 1, 0),
    ("Exit Game", "AskToExitGame", 0, 1),
    ("Exit Program", "Quit", 1, 1),
)
TEST_MODE = 2           # the test menu state from which on there is a console
COLUMN, PAGE = 0, 2     # children of the options window; the title lies between them
PLATE = 200             # an icon that can be stretched

g_iFontSize = None
g_sPage = None
g_iDriftTimer = App.NULL_ID


# -- Settings -----------------------------------------------------------------------------------------------------------------

def SetupGameFont(*tUnused):
    """Sets the default font for the screen. Texts in the previous one follow, also those of a game saved at another size."""
    global g_iFontSize
    iOld, g_iFontSize = g_iFontSize, FONT_SIZES[App.GraphicsModeInfo_GetCurrentMode().GetCurrentResolution()]
    App.g_kFontManager.SetDefaultFont(FONT, g_iFontSize)
    if iOld and iOld != g_iFontSize:
        App.InterfaceModule_SwitchFonts(App.g_kFontManager.GetFontGroup(FONT, iOld), App.g_kFontManager.GetDefaultFont())


def SetupMenuFont():
    """A handler of the graphics menu may be running, so the menu is rebuilt by an event."""
    SetupGameFont()
    if Widgets.GetOptionsWindow():
        App.g_kEventManager.AddEvent(Widgets.CreateCommand("mainmenu.Rebuild"))


def LoadConfigPart1():
    SetupGameFont()


def LoadConfigPart2():
    Options.ApplyStoredOptions()
    App.g_kSoundManager.SetSFXAdjustmentMinimum(VOLUME_UNDER_VOICES)
    if not App.g_kVeldanModule.IsLoading():     # a saved game knows what it was playing
        StartMusic()


# All pieces have one beat, and phrases of so many seconds: they change on it.
MUSIC = ("Harbour", "Watch", "Alarm", "Dawn")
PHRASE = 5.0
VOLUME_UNDER_VOICES = 0.25      # of music and effects while somebody speaks


def StartMusic():
    if not App.g_kSoundManager.GetSound(MUSIC[0]):
        for sPiece in MUSIC:
            App.g_kMusicManager.LoadMusic("data/Sounds/Music/%s.flac" % sPiece, sPiece, PHRASE)
        App.g_kMusicManager.StartMusic(MUSIC[0])


# -- Building the menu --------------------------------------------------------------------------------------------------------

def BuildMainMenu():
    """Runs once for each new options window. Its contents follow when it is shown."""
    kOptions = Widgets.GetOptionsWindow()
    kOptions.SetPosition(0.0, 0.0, 0)
    kOptions.Resize(1.0, 1.0, 0)
    kOptions.AddPythonFuncHandlerForInstance(Widgets.COMMAND, __name__ + ".RunCommand")
    kOptions.AddPythonFuncHandlerForInstance(App.ET_KEYBOARD, __name__ + ".HandleKeyboard")
    kOptions.AddPythonFuncHandlerForInstance(App.ET_HX_SAVE_DIALOG_SAVE, "MainMenu.SavedGames.HandleSaveRequest")
    App.g_kEventManager.AddBroadcastPythonFuncHandler(App.ET_UI_SWITCH_ICON_GROUPS, kOptions, __name__ + ".SetupGameFont")
    Options.WatchDisplayMode(kOptions)
    GetConsoleWindow().AddPythonFuncHandlerForInstance(App.ET_KEYBOARD, __name__ + ".HandleConsoleKey")


def BuildInterface():
    """After a failed load there is nothing behind the menu, and no music."""
    if not App.Game_GetCurrentGame():
        Backdrop.Show()
    StartMusic()
    Build(None)


def Build(sPage):
    global g_sPage
    g_sPage = sPage
    kOptions = Widgets.GetOptionsWindow()
    App.g_kFocusManager.RemoveAllObjectsUnder(kOptions)
    kOptions.KillChildren()
    kOptions.AddChild(CreateColumn(), ScreenLayout.MAIN_MENU_COLUMN_X, ScreenLayout.MAIN_MENU_COLUMN_Y, 0)
    kOptions.AddChild(UIHelpers.CreateTitle(), ScreenLayout.MAIN_MENU_COLUMN_X, ScreenLayout.MAIN_MENU_TITLE_Y, 0)
    if sPage:
        kPage = PAGES[sPage]()
        kOptions.AddChild(kPage, 0.0, 0.0, 0)
        kOptions.SetFocus(kPage, 0)
    if App.Game_GetCurrentGame():   # the paused game recedes behind a veil
        kVeil = UIHelpers.CreateIcon(PLATE, UIHelpers.CreateColor(0.0, 0.0, 0.0, 0.65))
        kVeil.Resize(1.0, 1.0, 0)
        kOptions.AddChild(kVeil, 0.0, 0.0, 0)
    kOptions.Layout()
    Drift()


def Rebuild():
    """Builds the same page again, with the same row in focus and in view."""
    kOptions = Widgets.GetOptionsWindow()
    if not kOptions.IsVisible():
        return
    kList = GetPage() and Widgets.GetList(GetPage())
    tPosition = kList and (kList.FindPos(kList.GetFocus()), kList.GetParent().GetTop())
    Build(g_sPage)
    if tPosition:
        kList = Widgets.GetList(GetPage())
        kList.SetFocus(kList.GetNthChild(tPosition[0]))
        kWindow = kList.GetContainingWindow()
        kWindow.Scroll(tPosition[1])
        kWindow.EnsureFocusIsVisible()


def CreateColumn():
    fWidth, fHeight = ScreenLayout.MAIN_MENU_TOP_BUTTON_WIDTH, ScreenLayout.MAIN_MENU_TOP_BUTTON_HEIGHT
    fStep = App.RKUIModule_PixelAlignValue(fHeight + g_fVerticalSpacing, 0)
    lRows = [tRow for tRow in BUTTONS if tRow[3 if App.Game_GetCurrentGame() else 2]
             and (tRow[1] != "OpenConsole" or App.g_kVeldanModule.GetTestMenuState() >= TEST_MODE)]
    kColumn = App.RKPane_Create(fWidth, len(lRows) * fStep)
    for sText, sFunction, bWithout, bWith in lRows:
        kEvent = Widgets.CreateCommand("mainmenu." + sFunction, sText if sFunction == "SwitchMiddlePane" else "")
        kButton = UIHelpers.CreateButton(Widgets.Text(sText), kEvent, fWidth, fHeight)
        kColumn.AddChild(kButton, 0.0, kColumn.GetNumChildren() * fStep, 0)
        if sText == "Save Game" and App.g_kVeldanModule.IsMultiplayer():
            kButton.SetDisabled()
        if sText == g_sPage:
            UIHelpers.MarkAsCurrent(kButton)
            kColumn.SetFocus(kButton, 0)
    App.g_kFocusManager.AddObjectToTabOrder(kColumn)
    return kColumn


def GetColumn():
    return App.RKPane_Cast(Widgets.GetOptionsWindow().GetNthChild(COLUMN))


def GetPage():
    return App.RKPane_Cast(Widgets.GetOptionsWindow().GetNthChild(PAGE))


def Drift():
    """Moves the backdrop's camera, and asks to be called again in the next frame."""
    global g_iDriftTimer
    App.g_kRealtimeTimerManager.DeleteTimer(g_iDriftTimer)
    g_iDriftTimer = Widgets.RunInNextFrame("mainmenu.Drift") if Backdrop.Drift() else App.NULL_ID


# -- Input --------------------------------------------------------------------------------------------------------------------

def RunCommand(kOptions, kEvent):
    Widgets.RunCommandIn(MainMenu, kEvent)


def HandleKeyboard(kOptions, kEvent):
    """The arrow keys move through the column, and between the column and the page. Escape closes the page."""
    kColumn, kPage = GetColumn(), GetPage()
    if kColumn and kColumn.HasFocus():
        if Widgets.IsTyped(kEvent, App.WC_UP) or Widgets.IsTyped(kEvent, App.WC_DOWN):
            StepFocus(kColumn, 1 if kEvent.GetUnicode() == App.WC_DOWN else -1)
        elif kPage and IsReleased(kEvent, App.WC_RIGHT):    # a toggle on the page would take the release
            kOptions.SetFocus(kPage)
            return kEvent.SetHandled()
    kOptions.CallNextHandler(kEvent)
    if not kPage or not kOptions.IsVisible():
        return
    bIsTyping = App.RKParagraph_Cast(App.g_kRootWindow.GetTrueFocus())
    if Widgets.IsTyped(kEvent, App.WC_ESCAPE) and not App.Game_GetCurrentGame():
        App.g_kEventManager.AddEvent(Widgets.CreateCommand("mainmenu.SwitchMiddlePane"))
    elif kEvent.GetUnicode() == App.WC_LEFT and kEvent.GetKeyState() == kEvent.KS_KEYDOWN and not kEvent.EventHandled() and not bIsTyping:
        kOptions.SetFocus(kColumn)


def IsReleased(kEvent, iKey):
    return kEvent.GetUnicode() == iKey and kEvent.GetKeyState() == kEvent.KS_KEYUP


def StepFocus(kColumn, iStep):
    kColumn.MoveFocus(iStep, 1)
    while not kColumn.GetFocus().IsEnabled():
        kColumn.MoveFocus(iStep, 1)


# -- What the buttons do ------------------------------------------------------------------------------------------------------

def SwitchMiddlePane(sPage=None):
    """Shows the page of that name, or none. The lobby is a window of its own."""
    if sPage == "Multiplayer":
        return MultiplayerMenus.Open()
    if sPage == g_sPage == "Save Game" and SavedGames.SaveTypedName(GetPage()):     # both buttons read "Save Game"
        return
    iButton = GetColumn().FindPos(GetColumn().GetFocus())
    Build(sPage if sPage in PAGES else None)
    if not g_sPage:
        GetColumn().SetFocus(GetColumn().GetNthChild(iButton))


def Resume():
    App.TopWindow_GetTopWindow().ToggleOptionsMenu()


def AskBeforeEndingGame(sAnswer, kEvent):
    if App.Game_GetCurrentGame() and Options.AsksBeforeQuitting():
        Widgets.AskToLeaveGame(sAnswer, kEvent)
    else:
        App.g_kEventManager.AddEvent(kEvent)


def AskForNewGame():
    AskBeforeEndingGame("New Game", Widgets.CreateCommand("mainmenu.NewGame"))


def NewGame():
    App.g_kEventManager.AddEvent(UIHelpers.CreateEvent(App.ET_NEW_GAME, Widgets.GetOptionsWindow(), "Lamplight.Lamplight"))


def AskToExitGame():
    AskBeforeEndingGame("Exit Game", UIHelpers.CreateEvent(App.ET_QUIT, App.Game_GetCurrentGame(), True))


def Quit():
    """The options window asks first."""
    App.g_kEventManager.AddEvent(UIHelpers.CreateEvent(App.ET_QUIT, Widgets.GetOptionsWindow(), 0))


def ShowCredits():
    Credits.Show(Widgets.GetOptionsWindow())


def GetConsoleWindow():
    return App.TopWindow_GetTopWindow().FindMainWindow(App.MWT_CONSOLE)


def OpenConsole():
    App.RKConsole_Cast(GetConsoleWindow().GetFirstChild()).AddConsoleString(Widgets.Text("Console Help").GetCString())
    App.TopWindow_GetTopWindow().ToggleConsole()


def HandleConsoleKey(kConsole, kEvent):
    if Widgets.IsTyped(kEvent, App.WC_ESCAPE):
        kEvent.SetHandled()
        App.TopWindow_GetTopWindow().ToggleConsole()
    else:
        kConsole.CallNextHandler(kEvent)


# -- What the program tells ---------------------------------------------------------------------------------------------------

def GotFocus(kOptions, bUpdate):
    """The menu is built when it becomes visible; the focus changes nothing."""


def LostFocus(kOptions, bUpdate):
    """The menu stays as it is behind a dialog or the console."""


def SetVisible(kOptions, bUpdate):
    SystemIcons.SetVantoraCursor()
    Build(None)


def SetNotVisible(kOptions, bUpdate):
    """The widgets stay until SetVisible replaces them."""
    TacticalControlHandlers.RestoreCursor()


def GameStarted():
    Backdrop.Remove()


def GameEnded():
    if App.g_kVeldanModule.IsLoading():     # another game follows at once
        return
    kReturn = Widgets.CreateCommand("Widgets.RunInNextFrame", "mainmenu.ReturnFromGame")
    App.Game_GetCurrentGame().Terminate(kReturn)    # it is ending already, and sends this when it has gone


def ReturnFromGame():
    if not App.Game_GetCurrentGame():
        MultiplayerMenus.ResetFlags()
        BuildInterface()


def PlayOpeningMovies():
    """The game has none: it opens with the menu."""


def StopBackgroundMovies():
    """The menu's background is a set, which a load deletes with all others."""


def PreSave():
    """The menu is saved as it stands, and built anew when it next opens."""


def PostSave():
    if SavedGames.SaveEnded():
        App.g_kEventManager.AddEvent(Widgets.CreateCommand("mainmenu.Rebuild"))


def PostLoad():
    """The program has closed the menu, and LoadConfigPart2 has applied the player's options."""
    TacticalInterfaceHandlers.ReleaseKeys()     # those that were down when a mission saved its start
    PlayerShip.UpdatePowerPlant()
