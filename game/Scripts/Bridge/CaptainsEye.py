"""The captain's head, which turns to an officer while they talk. Then he has the view back that he had chosen with the mouse."""
import math

import App
import LoadBridge
from CameraModes import Point

RADIANS_PER_COUNT = 0.003
STEEPEST_LOOK = 0.9     # radians, up and down
RETURN_TIME = 0.6       # seconds, as long as the zoom takes
AHEAD = (-math.pi / 2, 0.0)

g_tLook = AHEAD         # the yaw and pitch that he has chosen
g_fReturned = 0.0       # the game time at which he has them back


def Turn(iRight, iDown):
    """By so many counts of the mouse. A hand that has just closed a menu or the log still moves a little, and shall not stop the head
    half-way back."""
    global g_tLook
    if (iRight or iDown) and not 0.0 < g_fReturned - App.g_kVeldanModule.GetGameTime() <= RETURN_TIME:
        kForward = LoadBridge.GetCamera().GetWorldForward()
        fYaw = math.atan2(kForward.y, kForward.x) - iRight * RADIANS_PER_COUNT
        fPitch = math.atan2(kForward.z, math.hypot(kForward.x, kForward.y)) - iDown * RADIANS_PER_COUNT
        g_tLook = fYaw, max(-STEEPEST_LOOK, min(fPitch, STEEPEST_LOOK))
        Look(0.0)


def Return():
    global g_fReturned
    if LoadBridge.GetCamera():
        g_fReturned = App.g_kVeldanModule.GetGameTime() + RETURN_TIME
        Look(RETURN_TIME)


def LookAhead():
    Reset()
    Return()


def Reset():
    global g_tLook
    g_tLook = AHEAD


def Look(fTime):
    fYaw, fPitch = g_tLook
    LoadBridge.GetCamera().LookToward(Direction(fYaw, fPitch), Direction(fYaw, fPitch + math.pi / 2), fTime)


def Direction(fYaw, fPitch):
    return Point((math.cos(fYaw) * math.cos(fPitch), math.sin(fYaw) * math.cos(fPitch), math.sin(fPitch)))
