"""Calls from outside. While somebody speaks, the view screen of the bridge shows him in a room of his own."""
from typing import NamedTuple

import App
import Later
import LoadBridge
from Bridge import CallMenu
from Bridge.Characters import Crew
from CameraModes import BACKWARD, UP, Point

NonSerializedObjects = ("CALLERS",)


class Caller(NamedTuple):
    sRoom: str      # its model, and the name of its set
    sShip: str      # from which he calls
    eGender: int
    tLight: tuple   # red, green and blue


CALLERS = {     # by their keys in Names.rkl
    "Adda Thurlwick": Caller("HarbourOffice", "Helmsreach", Crew.FEMALE, (0.7, 0.64, 0.56)),
    "Corl Desmayne": Caller("RaiderCabin", "Cold Wick", Crew.MALE, (0.62, 0.48, 0.44)),
}
EYE = (-3.0, 54.0, 63.0)    # of the camera, before the caller's face
VIEW = (0.42, 0.24)         # half the width and height of its picture at distance 1
FAINT, BAD = 0.25, 0.5      # how much of the picture is lost in static
HURT = 0.5                  # below this share of her hull, a ship sends badly
CHECK_TIME = 0.1            # seconds between two looks whether he is still on the screen

g_sCaller = None            # who is on the screen


def PrepareRoom(sCaller):
    """Builds the caller's room, unless it stands already, and him in it. Returns whether there is one. Without this in a mission's
    PreLoadAssets, the first call would stall the game."""
    kCaller = CALLERS.get(sCaller)
    if not kCaller or not LoadBridge.GetSet():
        return False
    kSet = App.g_kSetManager.GetSet(kCaller.sRoom) or BuildRoom(kCaller)
    if not App.CharacterClass_GetObject(kSet, sCaller):
        Crew.Create(kSet, sCaller, sCaller, kCaller.eGender, "Caller", 1.0)
    return True


def BuildRoom(kCaller):
    kSet = App.SetClass_Create()
    App.g_kSetManager.AddSet(kSet, kCaller.sRoom)
    kSet.SetBackgroundModel("data/Models/Rooms/%s.NIF" % kCaller.sRoom)
    kSet.CreateAmbientLight(*kCaller.tLight, 1.0, "Light")
    kCamera = App.CameraObjectClass_Create(*EYE, 0.0, 0.0, 0.0, 1.0, "Camera")
    kCamera.AlignToVectors(Point(BACKWARD), Point(UP))
    kCamera.SetFrustum(-VIEW[0], VIEW[0], VIEW[1], -VIEW[1], 1.0, 400.0)
    kSet.AddCameraToSet(kCamera, "Camera")
    return kSet


def Show(kAction, sCaller, iLine):
    """The step of a scene before the one that says a line, whose ID it gets. From a dying ship comes no picture, so that the captain
    sees her end. The program turns the screen to space whenever its menu closes, as it does when the captain comes in, so this looks
    again until the line has been said."""
    global g_sCaller
    kShip = App.ShipClass_GetObject(None, CALLERS[sCaller].sShip)
    if App.RKObject_GetRKObjectPtr(iLine) and not (kShip and kShip.IsDying()):
        kCamera, kScreen = App.g_kSetManager.GetSet(CALLERS[sCaller].sRoom).GetCamera("Camera"), LoadBridge.GetViewScreen()
        kShown = kScreen.GetRemoteCam()
        if g_sCaller != sCaller or not kShown or kShown.GetObjID() != kCamera.GetObjID():
            g_sCaller = sCaller
            ShowAlone(sCaller)
            kScreen.SetRemoteCam(kCamera)
            kScreen.SetIsOn(1)
            ShowStatic(kScreen)
        Later.Call(CHECK_TIME, Show, sCaller, iLine)


def ShowAlone(sCaller):
    """Hides the others who call from that room, since all of them stand in one place."""
    for sOther in CALLERS:
        if kOther := App.CharacterClass_GetObject(App.g_kSetManager.GetSet(CALLERS[sCaller].sRoom), sOther):
            kOther.SetHidden(sOther != sCaller)


def Hide(kAction=None):
    """The screen shows space again."""
    global g_sCaller
    kScreen = LoadBridge.GetViewScreen()
    if g_sCaller and kScreen:
        kScreen.SetStaticIsOn(0)
        kScreen.LookTowardsSpace()
        CallMenu.Close()
    g_sCaller = None


def ShowStatic(kScreen):
    """Saved games do not keep it."""
    fStatic = GetStatic(CALLERS[g_sCaller].sShip) if g_sCaller else 0.0
    kScreen.SetStaticVariation(0.3 * fStatic, fStatic)
    kScreen.SetStaticIsOn(fStatic > 0.0)


def GetStatic(sShip):
    """A ship that is far away or hidden sends badly, and so does one that is hurt."""
    kPlayer = App.Game_GetCurrentPlayer()
    kShip = App.ShipClass_GetObject(kPlayer.GetContainingSet(), sShip) if kPlayer else None
    if not kShip or kShip.GetHull().GetConditionPercentage() < HURT:
        return BAD
    kSensors = kPlayer.GetSensorSubsystem()
    return 0.0 if kSensors and kSensors.IsObjectNear(kShip, 1) else FAINT
