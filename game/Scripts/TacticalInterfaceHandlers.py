"""The view of the ship from outside."""
import Camera
import CameraKeys
import Firing
import PlayerOrders
import Steering
import Tactical.Interface.TacticalControlWindow
import Targeting
from Bridge import CaptainsEye
from TopWindow import PassOn


def Initialize(kWindow):
    PlayerOrders.Initialize()
    CameraKeys.Initialize()
    Firing.Initialize()
    Steering.Initialize()
    Targeting.Initialize()
    Tactical.Interface.TacticalControlWindow.Create()


def GotFocus(kWindow, bUpdate):
    Camera.PlayerCameraAsSpace()
    CaptainsEye.Reset()     # when he comes back to the bridge he looks ahead


def LostFocus(kWindow, bUpdate):
    """The view that gets the focus sets up the camera for itself."""


HandleMouse = CameraKeys.HandleMouse
HandleKeyboard = PassOn


def ReleaseKeys():
    """Ends what lasts as long as a key is down. For when the keys will not be seen coming up."""
    CameraKeys.StopRotating()
    Firing.CeaseFire()
    Steering.StopTurning()


def StopShip():
    """A cutscene begins: the ship shall not run away meanwhile, and the panels go. The program shows them again. A key that is held until
    the end turns her on then, but none fires on: the fight may be over."""
    if not Steering.g_bFliesOn:
        CameraKeys.StopRotating()
        Firing.CeaseFire()
        Steering.StopShip()
    if kControl := Tactical.Interface.TacticalControlWindow.Get():
        kControl.SetNotVisible()
