"""What the camera keys do in each view. DefaultKeyboardBinding says which keys they are."""
import App
import Camera
import PlayerOrders
import Targeting
from Camera import CINEMATIC, SPACE, VIEWSCREEN

OUTSIDE = (SPACE, CINEMATIC)
CYCLES = {
    SPACE: ("Chase", "Target", "WideTarget", "FreeOrbit"),
    CINEMATIC: ("DropAndWatch", "Chase", "Target", "WideTarget", "FreeOrbit"),
}
# A mission that has a placement of this name offers it as a viewpoint in the cinematic view.
VIEWPOINT = "Viewpoint"

# Events that choose a mode, and the view in which they do so.
MODES = {
    App.ET_INPUT_CHASE_PLAYER: (SPACE, "Chase"),
    App.ET_INPUT_REVERSE_CHASE: (SPACE, "ReverseChase"),
    App.ET_INPUT_ZOOM_TARGET: (SPACE, "ZoomTarget"),
    App.ET_INPUT_FIRSTPERSON: (SPACE, "FirstPerson"),
    App.ET_INPUT_CINEMATIC_DROPANDWATCH: (CINEMATIC, "DropAndWatch"),
    App.ET_INPUT_CINEMATIC_CHASE: (CINEMATIC, "Chase"),
    App.ET_INPUT_CINEMATIC_TARGET: (CINEMATIC, "Target"),
    App.ET_INPUT_CINEMATIC_TORPCAM: (CINEMATIC, "TorpCam"),
    App.ET_INPUT_CINEMATIC_WIDETARGET: (CINEMATIC, "WideTarget"),
    App.ET_INPUT_CINEMATIC_FREEORBIT: (CINEMATIC, "FreeOrbit"),
    App.ET_INPUT_CINEMATIC_2: (CINEMATIC, "FirstPerson"),
    App.ET_INPUT_VIEWSCREEN_TARGET: (VIEWSCREEN, "ZoomTarget"),
    App.ET_INPUT_VIEWSCREEN_FORWARD: (VIEWSCREEN, "Forward"),
    App.ET_INPUT_VIEWSCREEN_LEFT: (VIEWSCREEN, "Left"),
    App.ET_INPUT_VIEWSCREEN_RIGHT: (VIEWSCREEN, "Right"),
    App.ET_INPUT_VIEWSCREEN_BACKWARD: (VIEWSCREEN, "Backward"),
    App.ET_INPUT_VIEWSCREEN_UP: (VIEWSCREEN, "Up"),
    App.ET_INPUT_VIEWSCREEN_DOWN: (VIEWSCREEN, "Down"),
}
HANDLERS = [(eType, "ChooseMode") for eType in MODES] + [
    (App.ET_INPUT_CYCLE_CAMERA, "Cycle"),
    (App.ET_INPUT_ZOOM, "Zoom"),
    (App.ET_INPUT_ALLOW_CAMERA_ROTATION, "AllowRotation"),
    (App.ET_INPUT_CHASE_NEXT, "ChaseNextShip"),
    (App.ET_INPUT_CINEMATIC_1, "WatchFromViewpoint"),
    (App.ET_INPUT_TOGGLE_CINEMATIC_MODE, "ToggleCinematic"),
]

NonSerializedObjects = ("CYCLES", "MODES", "HANDLERS", "g_bRotating")
g_bRotating = False # the rotation key is down


def Initialize():
    StopRotating()
    PlayerOrders.AddHandlers(__name__, HANDLERS)


def StopRotating():
    """For when the key's release may never arrive."""
    global g_bRotating
    g_bRotating = False


def HandleMouse(kWindow, kEvent):
    """For the views from outside: the mouse turns the camera while the rotation key is down."""
    if g_bRotating:
        App.TacticalWindow_SpaceCameraRotation()
    else:
        kWindow.CallNextHandler(kEvent)


def Take(kEvent, *tViews):
    """Consumes the event if one of these views is shown and the player may steer its camera."""
    if Camera.GetView() not in tViews:
        return False
    if Camera.GetView() == CINEMATIC:
        kWindow = App.CinematicWindow_Cast(App.TopWindow_GetTopWindow().FindMainWindow(App.MWT_CINEMATIC))
        if not kWindow or not kWindow.IsInteractive():
            return False
    return bool(PlayerOrders.Take(kEvent))


# -- Handlers -----------------------------------------------------------------------------------------------------------

def ChooseMode(kTop, kEvent):
    """In the tactical view, a second press goes back to the chase view."""
    sView, sMode = MODES[kEvent.GetEventType()]
    if not Take(kEvent, sView):
        return
    if sView == SPACE and sMode == Camera.GetMode():
        sMode = "Chase"
    if Camera.IsAvailable(sMode) or sMode == "TorpCam":     # which chases the ship until it fires
        Camera.SetMode(sMode)


def Cycle(kTop, kEvent):
    """Goes on to the next mode that has something to show."""
    if not Take(kEvent, *OUTSIDE):
        return
    tModes = CYCLES[Camera.GetView()]
    iNext = tModes.index(Camera.GetMode()) + 1 if Camera.GetMode() in tModes else 0
    for sMode in tModes[iNext:] + tModes[:iNext]:
        if Camera.IsAvailable(sMode) and Camera.SetMode(sMode):
            return


def ChaseNextShip(kTop, kEvent):
    """Chases the player's ship and those that he can choose as his target, in turn. Whoever hides stays hidden."""
    if not Take(kEvent, *OUTSIDE):
        return
    kCamera, kPlayer = Camera.GetCamera(), App.Game_GetCurrentPlayer()
    kChase = kCamera.GetNamedCameraMode("ChaseOther" if Camera.GetMode() == "ChaseOther" else "Chase")
    lShips = sorted([kPlayer, *filter(App.ShipClass_Cast, Targeting.Candidates(kPlayer))], key=App.ObjectClass.GetObjID)
    lLater = [kShip for kShip in lShips if kShip.GetObjID() > kChase.GetAttrID("Target")]
    if Camera.SetMode("ChaseOther"):
        Camera.Watch((lLater or lShips)[0])


def WatchFromViewpoint(kTop, kEvent):
    if Take(kEvent, CINEMATIC):
        Camera.WatchFrom(VIEWPOINT)


def Zoom(kTop, kEvent):
    if Take(kEvent, *OUTSIDE, VIEWSCREEN):
        Camera.Zoom(kEvent.GetFloat())


def AllowRotation(kTop, kEvent):
    global g_bRotating
    g_bRotating = bool(kEvent.GetBool()) and Take(kEvent, *OUTSIDE)


def ToggleCinematic(kTop, kEvent):
    if Take(kEvent, *OUTSIDE, VIEWSCREEN):
        App.TopWindow_GetTopWindow().ToggleCinematicWindow()
