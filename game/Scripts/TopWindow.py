"""Fills the window that holds all views."""
import App


def Initialize(kTopWindow):
    kTopWindow.AddChild(App.SubtitleWindow_Create(), 0.0, 0.0)
    kTopWindow.AddPythonFuncHandlerForInstance(App.ET_INPUT_SKIP_EVENTS, __name__ + ".SkipLines")


def SkipLines(kTopWindow, kEvent):
    """Cuts short what is being said. A scene then goes on with its next step, so it ends as if it had been heard out."""
    if App.Game_GetCurrentGame() and not App.g_kVeldanModule.IsGamePaused():
        App.RKActionManager_SkipEvents()
        kEvent.SetDestination(None)


def PassOn(kView, kEvent):
    """The handler of a view that has nothing to do with an event itself."""
    kView.CallNextHandler(kEvent)
