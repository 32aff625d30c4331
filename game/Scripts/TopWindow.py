"""Fills the window that holds all views."""
import App
import UIHelpers
from MainMenu import Widgets


def Initialize(kTopWindow):
    kTopWindow.AddChild(App.SubtitleWindow_Create(), 0.0, 0.0)
    kTopWindow.AddPythonFuncHandlerForInstance(App.ET_INPUT_SKIP_EVENTS, __name__ + ".SkipLines")
    kTopWindow.AddPythonFuncHandlerForInstance(App.ET_INPUT_SELF_DESTRUCT, __name__ + ".AskToSelfDestruct")


def SkipLines(kTopWindow, kEvent):
    """Cuts short what is being said. A scene then goes on with its next step, so it ends as if it had been heard out."""
    if App.Game_GetCurrentGame() and not App.g_kVeldanModule.IsGamePaused():
        App.RKActionManager_SkipEvents()
        kEvent.SetDestination(None)


def AskToSelfDestruct(kTopWindow, kEvent):
    """A captain whose ship is crippled in a match may want another one. His answer is the same event with a 1."""
    if App.RKIntEvent_Cast(kEvent) and App.RKIntEvent_Cast(kEvent).GetInt():
        kTopWindow.CallNextHandler(kEvent)
    elif App.g_kVeldanModule.IsMultiplayer() and App.Game_GetCurrentPlayer():
        Widgets.Ask("Self Destruct Prompt", "Self Destruct", UIHelpers.CreateEvent(App.ET_INPUT_SELF_DESTRUCT, kTopWindow, 1))


def PassOn(kView, kEvent):
    """The handler of a view that has nothing to do with an event itself."""
    kView.CallNextHandler(kEvent)
