"""Who made what, over the movie of the lamp in the fog. Any key leads back to the menu."""
import App
from MainMenu import Widgets

LINES = ("Credits Ship", "Credits Scripts", "Credits Letters", "Credits Voices", "Credits Music", "Credits End")

g_iPane = g_iMovie = g_iRoll = App.NULL_ID   # objects that may have died meanwhile are known by their IDs


def Show(kOptions):
    """Hides the menu until the roll is over."""
    global g_iPane, g_iMovie, g_iRoll
    if App.RKObject_GetRKObjectPtr(g_iPane):
        return
    kOptions.SetNotVisible()
    App.g_kRootWindow.SetCursorVisible(0)
    kMovie = App.RKMovieAction_Create("data/Movies/Loading.bik", 1, 0, 1)
    g_iMovie = kMovie.GetObjID()
    kMovie.Play()
    kPane = App.RKPane_Create(1.0, 1.0)
    g_iPane = kPane.GetObjID()
    App.g_kRootWindow.PrependChild(kPane, 0.0, 0.0)
    App.g_kRootWindow.AddPythonFuncHandlerForInstance(App.ET_KEYBOARD, __name__ + ".KeyPressed")

    kRoll = App.RKSequence_Create()
    g_iRoll = kRoll.GetObjID()
    kRoll.SetUseRealTime(1)
    for sKey in LINES:
        kRoll.AppendAction(App.RKCreditAction_Create(Widgets.Text(sKey), kPane, 0.5, 0.8, 2.5, 0.5, 0.5, 15))
    kRoll.AppendAction(App.RKScriptAction_Create(__name__, "RollEnded"))
    kRoll.Play()


def KeyPressed(kRoot, kEvent):
    Hide()


def RollEnded(kAction):
    Hide()
    return 0


def Hide():
    global g_iPane
    kPane = App.RKPane_Cast(App.RKObject_GetRKObjectPtr(g_iPane))
    if not kPane:
        return
    g_iPane = App.NULL_ID
    App.g_kRootWindow.RemoveHandlerForInstance(App.ET_KEYBOARD, __name__ + ".KeyPressed")
    for iAction in (g_iRoll, g_iMovie):
        kAction = App.RKAction_Cast(App.RKObject_GetRKObjectPtr(iAction))
        if kAction:
            kAction.Skip()
    App.g_kRootWindow.DeleteChild(kPane)
    App.g_kRootWindow.SetCursorVisible(1)
    App.TopWindow_GetTopWindow().FindMainWindow(App.MWT_OPTIONS).SetVisible()
