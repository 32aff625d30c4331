"""The view screen's menu: it takes a call, and ends one."""
import App
import Later
import LoadBridge
from Bridge import Officers, Speech, StationMenu
from Tactical.Interface.TacticalControlWindow import Text
from UIHelpers import CreateEvent

NAME = "View Screen"
PATIENCE = 12.0     # seconds after which the first officer takes the call
CHECK_TIME = 0.5    # seconds between two looks whether the captain has come to the bridge

g_iRinging = App.NULL_ID    # the step of a scene that waits for the captain


def Create():
    kMenu = StationMenu.Create(NAME)
    for sText, bTake in (("Take Call", True), ("End Call", False)):
        StationMenu.AddButton(kMenu, App.HXButton_CreateW(Text(sText), CreateEvent(App.ET_HAIL, kMenu, bTake)))
    kMenu.AddPythonFuncHandlerForInstance(App.ET_HAIL, __name__ + ".HandleCall")


def Ring(kAction):
    """A step of a scene: it ends when the call is taken."""
    global g_iRinging
    kScreen = LoadBridge.GetViewScreen()
    if not kScreen or App.TopWindow_GetTopWindow().IsCutsceneMode():
        return 0
    g_iRinging = kAction.GetObjID()
    Speech.GiveWay(kAction)
    App.RKSoundAction_Create("UIBeep").Play()
    GetTakeButton().SetEnabled()
    kScreen.SetMenu(Officers.FindMenu(NAME))
    kScreen.MenuUp()
    Later.Call(PATIENCE, Take, g_iRinging)
    if not App.TopWindow_GetTopWindow().IsBridgeVisible():
        Later.Call(CHECK_TIME, TakeOnBridge, g_iRinging)
    return 1


def TakeOnBridge(kAction, iRinging):
    """Whoever comes in to see who calls has taken the call by that."""
    if iRinging == g_iRinging and IsRinging():
        if App.TopWindow_GetTopWindow().IsBridgeVisible():
            Take(kAction, iRinging)
        else:
            Later.Call(CHECK_TIME, TakeOnBridge, iRinging)


def IsRinging():
    return bool(App.RKObject_GetRKObjectPtr(g_iRinging))


def GetTakeButton():
    return App.HXButton_Cast(Officers.FindMenu(NAME).GetNthChild(0))


def Take(kAction, iRinging):
    """Only that call: another may have come since."""
    global g_iRinging
    if iRinging != g_iRinging:
        return
    g_iRinging = App.NULL_ID
    if kRinging := App.RKAction_Cast(App.RKObject_GetRKObjectPtr(iRinging)):
        GetTakeButton().SetDisabled()
        kRinging.Completed()


def HandleCall(kMenu, kEvent):
    Take(None, g_iRinging)
    if not kEvent.GetBool():
        Later.Call(0.1, End)    # the caller has begun to speak then


def End(kAction):
    """The rest of the call is skipped."""
    App.RKActionManager_SkipEvents()
    Close()


def Close():
    """The screen shows space again."""
    kScreen = LoadBridge.GetViewScreen()
    if kScreen and kScreen.IsMenuUp():
        Officers.Dismiss()
