"""The officers as the captain deals with them: who has which menu, the keys that call them, and their answers.

The menus also work in a game that has no bridge. Then nobody turns round or answers."""
import App
import PlayerOrders
import Tactical.Interface.TacticalControlWindow as ControlWindow
from Bridge import CaptainsEye, Speech

# By the event of the key: the officer's name in the bridge set, and the text key of the menu's name.
STATIONS = {
    App.ET_INPUT_TALK_TO_HELM: ("Helm", "Helm"),
    App.ET_INPUT_TALK_TO_TACTICAL: ("Tactical", "Tactical"),
    App.ET_INPUT_TALK_TO_XO: ("XO", "Commander"),
    App.ET_INPUT_TALK_TO_SCIENCE: ("Science", "Science"),
    App.ET_INPUT_TALK_TO_ENGINEERING: ("Engineer", "Engineering"),
}
REMARK_VOLUME = 0.75    # of what nobody has asked for, compared with reports and answers
HANDLERS = [(eType, "HandleTalkKey") for eType in STATIONS] + [(App.ET_INPUT_CLOSE_MENU, "HandleCloseKey")]

NonSerializedObjects = ("STATIONS", "HANDLERS")
g_dAnswers = {}     # by officer and priority: the ID and the text key of his last line


def Initialize():
    Speech.Initialize()
    g_dAnswers.clear()
    PlayerOrders.AddHandlers(__name__, HANDLERS)
    App.CharacterClass_SetVolumeForLineType(App.CSP_SPONTANEOUS, REMARK_VOLUME)


def TakeStations():
    """When both the menus and the crew are there."""
    for sOfficer, sMenu in STATIONS.values():
        if kOfficer := Get(sOfficer):
            kOfficer.SetMenu(FindMenu(sMenu))
            kOfficer.SetStatus(ControlWindow.Text(sMenu))   # this makes the tooltip's box


def Get(sOfficer):
    kBridge = App.g_kSetManager.GetSet("bridge")
    return kBridge and App.CharacterClass_GetObject(kBridge, sOfficer)


def Say(sOfficer, sLine, ePriority=App.CSP_NORMAL, kTexts=None):
    """A line of the crew's own texts, unless others are given. It takes the place of an answer that the officer has not given yet, and he
    does not repeat the one that he is giving."""
    kOfficer, (iLast, sLast) = Get(sOfficer), g_dAnswers.get((sOfficer, ePriority), (App.NULL_ID, None))
    bReplaces = ePriority != App.CSP_MISSION_CRITICAL and Speech.Withdraw(iLast)
    if not kOfficer or sLast == sLine and not bReplaces and Speech.FindAction(iLast):
        return
    eKind = App.CSP_MISSION_CRITICAL if ePriority == Speech.REPORT else ePriority   # which also stands in the mission log
    kSpeech = Speech.InTurn(App.CharacterAction_Create(kOfficer, App.CharacterAction.AT_SAY_LINE, sLine, None, 0, kTexts, eKind), ePriority)
    g_dAnswers[sOfficer, ePriority] = kSpeech.GetObjID(), sLine
    kSpeech.Play()


def TakeBack(sOfficer):
    """His last answer, if he has not given it yet."""
    Speech.Withdraw(g_dAnswers.get((sOfficer, App.CSP_NORMAL), (App.NULL_ID, None))[0])


def Warn(sOfficer, sLine):
    """What the captain must know at once. It also stands in the mission log."""
    Say(sOfficer, sLine, App.CSP_MISSION_CRITICAL)


def Report(sOfficer, sLine):
    """What the captain has asked to know. It is said however long others speak, and also stands in the mission log."""
    Say(sOfficer, sLine, Speech.REPORT)


# -- Menus --------------------------------------------------------------------------------------------------------------------

def FindMenu(sMenu):
    return ControlWindow.Get().FindMenu(ControlWindow.Text(sMenu))


def GetOpenMenu():
    kControl = ControlWindow.Get()
    return kControl and kControl.GetOpenMenu()


def Call(kOfficer):
    """The officer turns round, answers unless someone is speaking, and opens the menu."""
    CloseMenu()
    if kOfficer.MenuUp():
        Say(kOfficer.GetName(), kOfficer.GetYesSir(), App.CSP_SPONTANEOUS)


def CloseMenu():
    """The captain has his view back."""
    kMenu = GetOpenMenu()
    if not kMenu:
        return
    if kOfficer := App.CharacterClass_Cast(kMenu.GetOwner()):
        kOfficer.ClearAnimationsOfType(kOfficer.CAT_TURN)   # or he would turn round once for each hasty call
        kOfficer.MenuDown()
    elif kScreen := App.ViewScreenObject_Cast(kMenu.GetOwner()):
        kScreen.MenuDown()
    kMenu.SetNotVisible()
    CaptainsEye.Return()


def Dismiss():
    """Something is to be seen on the view screen, so the captain closes the menu and looks ahead."""
    CloseMenu()
    CaptainsEye.LookAhead()


# -- Handlers -----------------------------------------------------------------------------------------------------------------

def HandleTalkKey(kTop, kEvent):
    """A second press closes the menu."""
    if not (kTop.IsBridgeVisible() or kTop.IsTacticalVisible()) or kTop.IsCutsceneMode() or not PlayerOrders.Take(kEvent):
        return
    sOfficer, sMenu = STATIONS[kEvent.GetEventType()]
    kOfficer, kMenu = Get(sOfficer), FindMenu(sMenu)
    if not kMenu:
        return
    if kMenu.IsVisible():
        CloseMenu()
    elif kOfficer:
        Call(kOfficer)
    else:
        CloseMenu()
        kMenu.SetVisible()


def HandleCloseKey(kTop, kEvent):
    """An open submenu has had its chance to take the key."""
    if GetOpenMenu() and PlayerOrders.Take(kEvent):
        CloseMenu()
