"""What scripts may keep, and find again after a load."""
import App

input = "nothing"   # a name that the language has too
g_kStack = g_kBell = g_kPanel = None
g_lKeys = []


class Stack(list):
    pass


class Bell:
    pass


class Style:
    """A window's style that has hardly any methods."""

    def __init__(self):
        self.lAsked = []
        self.GetBorderWidth = GetNoBorder

    def __getattr__(self, sMethod):
        if sMethod.startswith("_"):
            raise AttributeError(sMethod)
        return lambda *tArguments: self.lAsked.append(sMethod)


def GetNoBorder(*tArguments):
    return App.NiPoint2(0.0, 0.0)


def Ring():
    return "it rings"


def KeyCame(kTop, kEvent):
    g_lKeys.append(kEvent.GetUnicode())
    kTop.CallNextHandler(kEvent)


def Fill():
    global input, g_kStack, g_kBell, g_kPanel
    input = "ahead"
    g_kStack = Stack([{"oats": 3}])
    g_kBell = Bell()
    g_kBell.Ring = Ring
    kTop = App.TopWindow_GetTopWindow()
    g_kPanel = App.HXStylizedWindow_Create(__name__, "Style")
    kTop.AddChild(g_kPanel)
    kTop.AddPythonFuncHandlerForInstance(App.ET_KEYBOARD, __name__ + ".KeyCame")
    kKey = App.RKKeyboardEvent_Create(App.WC_SPACE, 0, App.RKKeyboardEvent.KS_KEYUP)
    kKey.SetDestination(kTop)
    kTimer = App.RKTimer_Create()
    kTimer.SetEvent(kKey)
    kTimer.SetTimerStart(App.g_kVeldanModule.GetRealTime() + 1.0)
    App.g_kRealtimeTimerManager.AddTimer(kTimer)
