"""The named camera modes. A camera calls the function of a mode's name when that mode is first asked for.

These functions only set a mode up. The module Camera tells it which objects to look at.
"""
import App

FORWARD, BACKWARD = (0.0, 1.0, 0.0), (0.0, -1.0, 0.0)
LEFT, RIGHT = (-1.0, 0.0, 0.0), (1.0, 0.0, 0.0)
UP, DOWN = (0.0, 0.0, 1.0), (0.0, 0.0, -1.0)
WIDE_DISTANCE = 18.0    # radii of the ship


def Point(tPoint):
    kPoint = App.RKPoint3()
    kPoint.SetXYZ(*tPoint)
    return kPoint


def Make(sType, kCamera, **dAttributes):
    """Creates a mode. A tuple sets a point attribute, a number a float attribute."""
    kMode = App.CameraMode_Create(sType, kCamera)
    for sName, kValue in dAttributes.items():
        if isinstance(kValue, tuple):
            kMode.SetAttrPoint(sName, Point(kValue))
        else:
            kMode.SetAttrFloat(sName, kValue)
    return kMode


# -- Following a ship ---------------------------------------------------------------------------------------------------
# The lag is limited, or a ship at in-system warp would leave the camera far behind.

def Chase(kCamera):
    """Far enough back for the whole ship to show above the tactical panels, and low enough for what lies ahead to be well inside
    the picture. The flight there takes its time, since it often begins when the target has just exploded."""
    return Make("Chase", kCamera, Distance=9.0, DefaultPosition=(0.0, -1.0, 0.165), ViewTargetOffset=(0.0, 0.0, 0.4),
                MaxLagDist=2.5, SweepTime=2.0)


def WideChase(kCamera):
    """Keeps the distance of "WideTarget" when the target has gone."""
    kMode = Chase(kCamera)
    kMode.SetAttrFloat("Distance", WIDE_DISTANCE)
    return kMode


def ChaseOther(kCamera):
    """For a ship that is not the player's. As a mode of its own, it can fall back to "Chase" when that ship leaves."""
    return Chase(kCamera)


def Tow(kCamera):
    """From a quarter and far enough above the ship for what hangs on her beam, below the bow, to show above the tactical panels."""
    return Make("Chase", kCamera, Distance=14.0, DefaultPosition=(0.4, -1.0, 0.6), ViewTargetOffset=(0.0, 0.0, -2.2),
                MaxLagDist=2.5, SweepTime=2.0)


def ReverseChase(kCamera):
    return Make("Chase", kCamera, Distance=7.0, DefaultPosition=(0.3, 1.0, 0.22), ViewTargetOffset=(0.0, 0.0, 0.3),
                LagPos=0.0)


def FreeOrbit(kCamera):
    """Keeps its direction in space while the ship turns."""
    return Make("Map", kCamera, MinimumDistance=4.0, Distance=12.0, MaximumDistance=80.0)


def Map(kCamera):
    return Make("Map", kCamera, MinimumDistance=20.0, Distance=1400.0, MaximumDistance=8000.0)


# -- Looking at its target ----------------------------------------------------------------------------------------------

def Target(kCamera):
    """Looks at the ship, with the target above her: at a point between the two she would sink behind the tactical panels whenever the
    target is far away."""
    return Make("Target", kCamera, Distance=7.0, UpWatchPos=1.0, SeeOver=1.0, LookBetween=0.0, MaxLagDist=1.0,
                MaxUpAngleChange=2.0)


def WideTarget(kCamera):
    return Make("Target", kCamera, Distance=WIDE_DISTANCE, UpWatchPos=1.2, SeeOver=1.0, LookBetween=0.0, MaxLagDist=2.5,
                MaxUpAngleChange=2.0)


def ZoomTarget(kCamera):
    return Make("ZoomTarget", kCamera, Distance=5.5, MaximumDistance=16.0, SweepTime=0.0, LagPos=0.0)


# -- Cutscenes ----------------------------------------------------------------------------------------------------------

def DropAndWatch(kCamera):
    return Make("DropAndWatch", kCamera, SideOffset=6.0)


def Wreck(kCamera):
    """Goes along with a dying ship, on the side from which the camera sees her already. She turns, not the camera."""
    return Make("Map", kCamera, SweepTime=0.0)


def PlacementWatch(kCamera):
    return Make("PlacementWatch", kCamera)


def TorpCam(kCamera):
    return Make("TorpCam", kCamera)


# -- Fixed to the hull --------------------------------------------------------------------------------------------------

def OnHull(kCamera, tForward, tUp):
    """Clear of the ship, also while a warp stretches her, and above her weapons: a beam shall be seen to come from her."""
    tPosition = tuple(fForward + 0.3 * fUp for fForward, fUp in zip(tForward, tUp))
    return Make("Locked", kCamera, Forward=tForward, Up=tUp, PositionInRadii=tPosition)


def Forward(kCamera):
    return OnHull(kCamera, FORWARD, UP)


def Backward(kCamera):
    return OnHull(kCamera, BACKWARD, UP)


def Left(kCamera):
    return OnHull(kCamera, LEFT, UP)


def Right(kCamera):
    return OnHull(kCamera, RIGHT, UP)


def Up(kCamera):
    return OnHull(kCamera, UP, BACKWARD)


def Down(kCamera):
    return OnHull(kCamera, DOWN, FORWARD)


FirstPerson = Forward
