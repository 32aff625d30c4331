"""The player's camera: which mode each view uses, and which objects the modes look at.

This module keeps one mode on the camera's stack and exchanges it when the view or the player's choice changes. Only
the map lies on top of that, because the map window pops one mode when it closes.
"""
import App
from CameraModes import Point

NAME = "PlayerCamera"
SPACE, CINEMATIC, VIEWSCREEN = "space", "cinematic", "viewscreen"
DEFAULT_MODES = {SPACE: "Chase", CINEMATIC: "DropAndWatch", VIEWSCREEN: "Forward"}

# Modes that look from the player's ship at its target, and modes that are fixed to its hull.
TARGET_MODES = ("Target", "WideTarget", "ZoomTarget")
HULL_MODES = ("FirstPerson", "Forward", "Backward", "Left", "Right", "Up", "Down")
# What follows the player's ship while a mode lacks an object.
FALLBACKS = {
    "Target": "Chase",
    "WideTarget": "WideChase",
    "ZoomTarget": "Chase",
    "ChaseOther": "Chase",
    "DropAndWatch": "Chase",
    "Wreck": "Chase",
    "PlacementWatch": "Chase",
    "TorpCam": "Chase",
}
# From where modes that keep the camera's side of the ship first show her, in her own axes. From astern, the map's upright
# ring would cover her.
SIDES = {"FreeOrbit": (0.0, -9.0, 1.5), "Map": (2.0, -5.0, 7.0)}
WRECK_RADII = 7.0   # from which a dying ship is watched, in her radii

g_sView = SPACE
g_dModes = dict(DEFAULT_MODES) # by view
g_sPushed = None               # the name of our mode on the stack
g_dStandIns = {}               # by view: the mode that stands in for its default one
g_bFighting = False            # older saved games say so that "Target" does in the space view


# -- Called by the program ----------------------------------------------------------------------------------------------

def MakePlayerCamera():
    ClearGlobals()
    kCamera = App.SpaceCamera_Create(NAME)
    for sMode, sFallback in FALLBACKS.items():
        kCamera.AddModeHierarchy(sMode, sFallback)
    for eType, sHandler in ((App.ET_SET_PLAYER, "PlayerChanged"), (App.ET_ENTERED_SET, "ObjectEnteredSet"),
                            (App.ET_TARGET_WAS_CHANGED, "TargetChanged"), (App.ET_CLOAK_COMPLETED, "ShipCloaked")):
        App.g_kEventManager.AddBroadcastPythonFuncHandler(eType, kCamera, __name__ + "." + sHandler)
    Exchange(kCamera, g_dModes[g_sView])
    return kCamera.GetObjID()


def ClearGlobals():
    global g_sView, g_dModes, g_sPushed, g_dStandIns, g_bFighting
    g_sView, g_dModes, g_sPushed, g_dStandIns, g_bFighting = SPACE, dict(DEFAULT_MODES), None, {}, False


def PlayerCameraAsSpace():
    ShowView(SPACE)


def PlayerCameraAsCinematic():
    ShowView(CINEMATIC)


def PlayerCameraAsViewscreen():
    ShowView(VIEWSCREEN)


def PlayerCameraAsMap():
    kCamera = FollowPlayer()
    if not kCamera or IsMapShown(kCamera):
        return
    ChooseSide(kCamera, "Map")
    kCamera.PushCameraMode(Aim(kCamera, "Map"))
    Snap(kCamera)


def DropAndWatch(sShip):
    """Watches a ship of the camera's set. One that is dying, and later her wreck, would drift away from a camera that stands still."""
    kShip = App.ObjectClass_GetObject(GetCamera().GetContainingSet(), sShip)
    kDying = App.DamageableObject_Cast(kShip)
    if kDying and kDying.IsDying():
        WatchWreck(kDying)
    elif SetMode("DropAndWatch"):
        Watch(kShip)


def WatchWreck(kShip):
    """From the side on which the camera is, unless it would be inside of something there, such as the rock that she has struck."""
    kCamera, kSide = GetCamera(), GetCamera().GetWorldLocation()
    kSide.Subtract(kShip.GetWorldLocation())
    kSide.Unitize()
    kSide.Scale(WRECK_RADII * kShip.GetRadius())
    kPlace = kShip.GetWorldLocation()
    kPlace.Add(kSide)
    if not kCamera.GetContainingSet().IsLocationEmptyRK(kPlace, kShip.GetRadius(), 1):
        kPlace = kShip.GetWorldLocation()
        kPlace.Subtract(kSide)
    kCamera.SetTranslate(kPlace)
    kCamera.UpdateNodeOnly()
    if SetMode("Wreck", kShip):
        kCamera.GetNamedCameraMode("Wreck").SetAttrFloat("Distance", WRECK_RADII * kShip.GetRadius())


# -- For missions and keys ----------------------------------------------------------------------------------------------

def GetCamera():
    """The player's camera, or None outside a game."""
    kGame = App.Game_GetCurrentGame()
    return kGame and kGame.GetPlayerCamera()


def GetView():
    return g_sView


def GetMode():
    """The name of the mode that was chosen for the current view."""
    return g_dModes[g_sView]


def SetMode(sMode, kTarget=None):
    """Chooses the mode of the current view. If the mode cannot be made, the view stays and this returns false. It looks at the
    player's ship unless it is given a target."""
    kCamera = GetCamera()
    if not kCamera or not Exchange(kCamera, sMode, kTarget):
        return False
    g_dModes[g_sView] = sMode
    return True


def Zoom(fAmount):
    """The camera looks above a ship that it chases. That point comes nearer to her with the camera, or she would sink behind the
    tactical panels."""
    kCamera = GetCamera()
    kMode = kCamera.GetCurrentCameraMode()
    if not App.ChaseCameraMode_Cast(kMode):
        return kCamera.Zoom(fAmount)
    fBefore, kOffset = kMode.GetAttrFloat("Distance"), kMode.GetAttrPoint("ViewTargetOffset")
    kCamera.Zoom(fAmount)
    kOffset.Scale(kMode.GetAttrFloat("Distance") / fBefore)
    kMode.SetAttrPoint("ViewTargetOffset", kOffset)


def StandIn(sView, sMode):
    """Shows a mode in place of the view's default one or of another stand-in, until EndStandIn. A mode that the player has chosen
    stays."""
    if g_dModes[sView] in (DEFAULT_MODES[sView], g_dStandIns.get(sView)):
        g_dStandIns[sView] = sMode
        SetModeOf(sView, sMode)


def EndStandIn(sView, sMode=None):
    """Whichever stands in there, or only that one."""
    global g_bFighting
    if g_bFighting:
        g_dStandIns[SPACE], g_bFighting = "Target", False
    if sMode in (None, g_dStandIns.get(sView)) and g_dModes[sView] == g_dStandIns.pop(sView, None):
        SetModeOf(sView, DEFAULT_MODES[sView])


def SetModeOf(sView, sMode):
    """A view that is not shown has it when the player comes back to it."""
    if g_sView == sView:
        SetMode(sMode)
    else:
        g_dModes[sView] = sMode


def IsAvailable(sMode):
    """Whether the mode has everything that it needs to look at."""
    kMode = Aim(GetCamera(), sMode)
    return bool(kMode and kMode.IsValid())


def Watch(kObject):
    """Points the current mode at another object, until the mode is chosen again."""
    SetObject(GetCamera().GetNamedCameraMode(g_sPushed), "Target", kObject)


def WatchFrom(sPlacement):
    """Watches the player's ship from a placement of its set. From a waypoint, the camera rides along the path."""
    kCamera = FollowPlayer()
    kPlacement = kCamera and App.PlacementObject_GetObject(kCamera.GetContainingSet(), sPlacement)
    if kPlacement and SetMode("PlacementWatch"):
        kCamera.GetNamedCameraMode("PlacementWatch").SetAttrIDObject("Source", kPlacement)


def FollowPlayer():
    """Moves the camera into the player's set, since modes find no objects elsewhere. Returns the camera."""
    kCamera, kPlayer = GetCamera(), App.Game_GetCurrentPlayer()
    kSet = kPlayer and kPlayer.GetContainingSet()
    if not kCamera or not kSet:
        return kCamera
    kOld = kCamera.GetContainingSet()
    if not kOld or kOld.GetObjID() != kSet.GetObjID():
        kSet.AddCameraToSet(kCamera, NAME)
        kSet.SetActiveCamera(NAME)
        Cut()
    return kCamera


def Cut():
    """Puts the camera where it belongs at once. Call this after moving the player's ship by hand."""
    kCamera = GetCamera()
    for sMode in ("Chase", FALLBACKS.get(g_sPushed), g_sPushed):
        if kMode := kCamera.GetNamedCameraMode(sMode):
            # Dropping the objects drops their recorded motion, which the lag would replay.
            kMode.SetAttrIDObject("Target", None)
            if sMode in TARGET_MODES:
                kMode.SetAttrIDObject("Source", None)
            Aim(kCamera, sMode)
    if IsMapShown(kCamera):
        Aim(kCamera, "Map")
    Snap(kCamera)


# -- The stack ----------------------------------------------------------------------------------------------------------

def ShowView(sView):
    global g_sView
    kCamera = FollowPlayer()
    if not kCamera or sView == g_sView:
        return
    g_sView = sView
    ChooseSide(kCamera, g_dModes[sView])
    Exchange(kCamera, g_dModes[sView])
    Snap(kCamera) # a change of view is a cut, not a flight


def ChooseSide(kCamera, sMode):
    """Moves the camera to where the mode shall begin, if that depends on the camera."""
    kPlayer = App.Game_GetCurrentPlayer()
    if kPlayer and sMode in SIDES:
        kPosition = Point(SIDES[sMode])
        kPosition.MultMatrixLeft(kPlayer.GetWorldRotation())
        kPosition.Add(kPlayer.GetWorldLocation())
        kCamera.SetTranslate(kPosition)
        kCamera.UpdateNodeOnly()


def Exchange(kCamera, sMode, kTarget=None):
    """Replaces our mode on the stack. The new one is pushed first, so that the camera flies on from the old one."""
    global g_sPushed
    kMode = Aim(kCamera, sMode)
    if kMode and kTarget:
        SetObject(kMode, "Target", kTarget)
    if not kMode or sMode == g_sPushed:
        return bool(kMode)
    bMapShown = IsMapShown(kCamera)
    if bMapShown:
        kCamera.PopCameraMode()
    kCamera.PushCameraMode(kMode)
    if g_sPushed:
        kCamera.PopCameraMode(g_sPushed)
    g_sPushed = sMode
    if bMapShown:
        kCamera.PushCameraMode(kCamera.GetNamedCameraMode("Map"))
    return True


def Snap(kCamera):
    if kMode := kCamera.GetCurrentCameraMode():
        kMode.SnapToIdealPosition()
        if kMode.GetName() in HULL_MODES:   # these have no ideal, only their place
            kMode.Update()


def IsMapShown(kCamera):
    kTop = kCamera.GetCurrentCameraMode(0)
    return bool(kTop) and kTop.GetName() == "Map"


# -- What the modes look at ---------------------------------------------------------------------------------------------

def Aim(kCamera, sMode):
    """Gives a mode the player's ship and its target. Returns the mode, or None if there is no such mode."""
    kMode, kPlayer = kCamera.GetNamedCameraMode(sMode), App.Game_GetCurrentPlayer()
    if not kMode or not kPlayer:
        return kMode
    if sMode in TARGET_MODES:
        SetObject(kMode, "Source", kPlayer)
        SetObject(kMode, "Target", kPlayer.GetTarget())
    else:
        SetObject(kMode, "Target", kPlayer)
    if sMode in FALLBACKS:
        Aim(kCamera, FALLBACKS[sMode])
    return kMode


def SetObject(kMode, sAttribute, kObject):
    """Only when it changes, because setting an object starts a flight in some modes."""
    iObject = kObject.GetObjID() if kObject else App.NULL_ID
    if kMode.GetAttrID(sAttribute) != iObject:
        kMode.SetAttrID(sAttribute, iObject)


def IsPlayer(kObject):
    kPlayer = App.Game_GetCurrentPlayer()
    return bool(kPlayer and kObject) and kPlayer.GetObjID() == kObject.GetObjID()


def PlayerChanged(kCamera, kEvent):
    if App.Game_GetCurrentPlayer():
        FollowPlayer()
        Cut()


def ObjectEnteredSet(kCamera, kEvent):
    if IsPlayer(kEvent.GetDestination()):
        PlayerChanged(kCamera, kEvent)


def TargetChanged(kCamera, kEvent):
    if g_sPushed in TARGET_MODES and IsPlayer(kEvent.GetDestination()):
        Aim(GetCamera(), g_sPushed)


def ShipCloaked(kCamera, kEvent):
    """Nobody on board could follow her any farther. A cutscene can."""
    kShip = kEvent.GetDestination()
    if g_sPushed != "ChaseOther" or not kShip or IsPlayer(kShip) or App.TopWindow_GetTopWindow().IsCutsceneMode():
        return
    if GetCamera().GetNamedCameraMode(g_sPushed).GetAttrID("Target") == kShip.GetObjID():
        SetMode(DEFAULT_MODES[g_sView])
