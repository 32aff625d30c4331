"""The captain's head, which turns to an officer while they talk. Then he has the view back that he had chosen with the mouse."""
import math

import App
from CameraModes import Point

PLACE = (0.0, 95.0, 66.0)
VIEW_WIDTH = 1.5    # of the frustum at distance 1: wide enough for the officers on both sides of the screen
RADIANS_PER_COUNT = 0.003
STEEPEST_LOOK = 0.9     # radians, up and down
RETURN_TIME = 0.6       # seconds, as long as the zoom takes
AHEAD = (-math.pi / 2, 0.0)
SAME_LOOK = 0.999999    # the cosine of the angle between two looks that are the same; one count of the mouse is more

g_tLook = AHEAD         # the yaw and pitch that he has chosen
g_fReturned = 0.0       # the game time at which he has them back
g_fTurned = 0.0         # the game time at which he has last turned his head himself


def Create(kSet):
    """Looks ahead, in a new bridge."""
    kCamera = App.ZoomCameraObjectClass_Create(*PLACE, -math.pi / 2, 0.0, -1.0, 0.0, "maincamera")
    kCamera.SetMaxZoom(VIEW_WIDTH)
    kCamera.SetZoomTime(RETURN_TIME)
    kSet.AddCameraToSet(kCamera, "maincamera")
    Reset()


def GetCamera():
    kSet = App.g_kSetManager.GetSet("bridge")
    return kSet and App.ZoomCameraObjectClass_GetObject(kSet, "maincamera")


def Turn(iRight, iDown):
    """By so many counts of the mouse. A hand that has just closed a menu or the log still moves a little, and shall not stop the head
    half-way back."""
    global g_tLook, g_fTurned
    if (iRight or iDown) and not 0.0 < g_fReturned - App.g_kVeldanModule.GetGameTime() <= RETURN_TIME:
        kForward = GetCamera().GetWorldForward()
        fYaw = math.atan2(kForward.y, kForward.x) - iRight * RADIANS_PER_COUNT
        fPitch = math.atan2(kForward.z, math.hypot(kForward.x, kForward.y)) - iDown * RADIANS_PER_COUNT
        g_tLook = fYaw, max(-STEEPEST_LOOK, min(fPitch, STEEPEST_LOOK))
        g_fTurned = App.g_kVeldanModule.GetGameTime()
        Look(0.0)


def GetTimeStill():
    """Seconds since then."""
    return App.g_kVeldanModule.GetGameTime() - g_fTurned


def Return():
    global g_fReturned
    if GetCamera():
        g_fReturned = App.g_kVeldanModule.GetGameTime() + RETURN_TIME
        Look(RETURN_TIME)


def LookAhead():
    Reset()
    Return()


def Reset():
    global g_tLook
    g_tLook = AHEAD


def Look(fTime):
    """Where he looks already, nothing moves, not even by a rounding error."""
    fYaw, fPitch = g_tLook
    kForward = Direction(fYaw, fPitch)
    if fTime or GetCamera().GetWorldForward().Dot(kForward) < SAME_LOOK:
        GetCamera().LookToward(kForward, Direction(fYaw, fPitch + math.pi / 2), fTime)


def Direction(fYaw, fPitch):
    return Point((math.cos(fYaw) * math.cos(fPitch), math.sin(fYaw) * math.cos(fPitch), math.sin(fPitch)))
