"""The view from the captain's place. The mouse turns the head, and a click calls the officer at whom it points."""
import App
import Camera
import Tactical.Interface.TacticalControlWindow as ControlWindow
from Bridge import CaptainsEye, Officers
from TopWindow import PassOn

READING = 5             # the status key of a tooltip's lower line; the upper one names the station
TOOLTIP_TIME = 4.0      # seconds for which a tooltip shows after the captain has turned his head


def Initialize(kWindow):
    Officers.Initialize()


def GotFocus(kWindow, bUpdate):
    kEye = CaptainsEye.GetCamera()
    if not kEye:    # then this view shows the ship from outside
        Camera.PlayerCameraAsSpace()
    elif not Officers.GetOpenMenu():
        if kEye.IsZoomed():     # the menu was closed in another view
            kEye.ToggleZoom(App.g_kVeldanModule.GetGameTime())
        CaptainsEye.Look(0.0)
    if kControl := ControlWindow.Get():
        if not App.BridgeWindow_Cast(kControl.GetParent()):
            kWindow.AddChild(kControl, 0.0, 0.0, 0)
        kWindow.SetFocus(kControl, bUpdate)
        ControlWindow.Refresh()
    kWindow.Layout()    # for a tooltip that came up while this view was hidden


def LostFocus(kWindow, bUpdate):
    DropCharacterToolTips()


# -- Input --------------------------------------------------------------------------------------------------------------------

HandleKeyboard = PassOn


def HandleMouse(kWindow, kEvent):
    """While there is a cursor the mouse moves that. The right button closes a menu."""
    eButton = kEvent.GetFlags() & kEvent.MEF_BUTTON_NUM_MASK if kEvent.GetFlags() & kEvent.MEF_BUTTON_UP else None
    if Officers.GetOpenMenu() and eButton == kEvent.MEF_BUTTON_RIGHT:
        Officers.CloseMenu()
    elif App.globals.g_kRootWindow.GetMouseCursor().IsVisible() or not CaptainsEye.GetCamera():
        kWindow.CallNextHandler(kEvent)
    elif not kEvent.IsButtonEvent():
        CaptainsEye.Turn(App.g_kInputManager.GetMouseDeltaX(), App.g_kInputManager.GetMouseDeltaY())
    elif eButton == kEvent.MEF_BUTTON_LEFT and (kOfficer := App.CharacterClass_GetCurrentToolTipOwner()):
        Officers.Call(kOfficer)


# -- Called by the program, often, and also when there is nothing to drop -----------------------------------------------------

def DropMenusTurnBack():
    """Closes the menus of the crew, who turn back to their work."""
    Officers.CloseMenu()


def DropCharacterToolTips():
    if kOwner := App.CharacterClass_GetCurrentToolTipOwner():
        App.CharacterClass_SetCurrentToolTipOwner(None)
        if kBox := kOwner.GetStatusBox():
            kBox.SetNotVisible()


def DropOutOfManualFireMode():
    if (kControl := ControlWindow.Get()) and kControl.GetMousePickFire():
        kControl.SetMousePickFire(0)


# -- Tooltips. The program calls <name>UpdateToolTip in every frame in which that officer's is shown --------------------------

def ShowReading(kOfficer, sLabel, sValue):
    sText = ControlWindow.Text(sLabel).GetCString() + " " + sValue
    kShown = kOfficer.GetStatus(READING)
    if not kShown or kShown.GetCString() != sText or not kShown.GetTop():   # a new screen size has moved it to the top
        kOfficer.SetStatus(App.RKString(sText), READING)
    HideWhileStill(kOfficer.GetStatusBox())


def HideWhileStill(kBox):
    """Moves it out of the picture. If it were made invisible, the program would show it again at once."""
    fTop = 0.0 if CaptainsEye.GetTimeStill() < TOOLTIP_TIME else -kBox.GetHeight()
    if kBox.GetTop() != fTop:
        kBox.SetPosition(kBox.GetLeft(), fTop)


def Percent(fFraction):
    return "%.0f%%" % (100.0 * fFraction)


def XOUpdateToolTip(kOfficer):
    ShowReading(kOfficer, "Hull", Percent(App.Game_GetCurrentPlayer().GetHull().GetConditionPercentage()))


def HelmUpdateToolTip(kOfficer):
    ShowReading(kOfficer, "Speed", Percent(App.Game_GetCurrentPlayer().GetImpulse()))


def TacticalUpdateToolTip(kOfficer):
    kShields = App.Game_GetCurrentPlayer().GetShields()
    ShowReading(kOfficer, "Shields", Percent(kShields.GetShieldPercentage() if kShields and kShields.IsOn() else 0.0))


def ScienceUpdateToolTip(kOfficer):
    ShowPower(kOfficer, "Power", App.Game_GetCurrentPlayer().GetSensorSubsystem())


def EngineerUpdateToolTip(kOfficer):
    ShowPower(kOfficer, "Engines", App.Game_GetCurrentPlayer().GetImpulseEngineSubsystem())


def ShowPower(kOfficer, sLabel, kSystem):
    ShowReading(kOfficer, sLabel, Percent(kSystem.GetPowerPercentageWanted() if kSystem and kSystem.IsOn() else 0.0))
