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


def Initialize():
    Speech.Initialize()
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
    """A line of the crew's own texts, unless others are given."""
    if kOfficer := Get(sOfficer):
        kLine = App.CharacterAction_Create(kOfficer, App.CharacterAction.AT_SAY_LINE, sLine, None, 0, kTexts, ePriority)
        Speech.InTurn(kLine, ePriority).Play()


def Report(sOfficer, sLine):
    """What the captain has asked to know. It is said however long others speak, and also stands in the mission log."""
    Say(sOfficer, sLine, App.CSP_MISSION_CRITICAL)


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
