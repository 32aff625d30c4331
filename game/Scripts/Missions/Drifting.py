"""Ships that run onto something, and the tractor beam that keeps them off it."""
import math

import App
import Camera
import Visuals
from CameraModes import Point
from Distances import GetDistance
from Missions.Places import PlaceShip
from Missions.Scenes import LIGHT_TIME, ShowCinematicView

ASIDE = math.cos(math.radians(45.0))    # a course that leads so far past the danger is safe
STOPPED = 0.3       # the speed below which a ship runs onto nothing
LAST_WARNING = 30.0     # seconds before she strikes

g_dDangers = {}     # what each of them runs onto. Both are names
g_lWarned = []      # whose time is known to be short


def SendOnto(kSet, sClass, sName, tPlace, sDanger, fSpeed):
    """Builds a ship that flies straight at an object, and returns her."""
    kCourse = App.ObjectClass_GetObject(kSet, sDanger).GetWorldLocation()
    kCourse.Subtract(Point(tPlace))
    kCourse.Unitize()
    kShip = PlaceShip(kSet, sClass, sName, tPlace, (kCourse.x, kCourse.y, kCourse.z))
    kShip.SetVelocity(App.NiPoint3(fSpeed * kCourse.x, fSpeed * kCourse.y, fSpeed * kCourse.z))
    kShip.SetSpeed(fSpeed, App.RKPoint3_GetModelForward(), App.PhysicsObjectClass.DIRECTION_MODEL_SPACE)
    kShip.AddPythonFuncHandlerForInstance(App.ET_TRACTOR_BEAM_STARTED_HITTING, __name__ + ".ShoveOff")
    g_dDangers[sName] = sDanger
    if sName in g_lWarned:      # of her namesake in an earlier game
        g_lWarned.remove(sName)
    return kShip


def StopEngines(kShip):
    """She drifts on as she flies."""
    kShip.GetImpulseEngineSubsystem().TurnOff()
    kShip.SetDisabledEngineDeceleration(0.0)


def HeaveTo(kShip):
    """She stops, with engines that run again."""
    kShip.GetImpulseEngineSubsystem().TurnOn()
    kShip.SetSpeed(0.0, App.RKPoint3_GetModelForward(), App.PhysicsObjectClass.DIRECTION_MODEL_SPACE)


def WatchDanger(kAction, sShip):
    """A step of a scene: shows her from astern, and ahead of her what she runs onto."""
    kShip = App.ShipClass_GetObject(None, sShip)
    ShowCinematicView()
    if Camera.SetMode("ChaseOther"):
        Camera.Watch(kShip)
        Camera.Snap(Camera.GetCamera())
    for kLit in (kShip, GetDanger(kShip)):
        Visuals.LightUp(kLit, LIGHT_TIME)


def ShoveOff(kShip, kEvent):
    """The beam pushes her back if the player lies between her and the danger, and otherwise pulls her away from it."""
    kPlayer, kDanger = App.Game_GetCurrentPlayer(), GetDanger(kShip)
    kTractor = kPlayer.GetTractorBeamSystem()
    bBetween = kDanger and GetDistance(kPlayer, kDanger) < GetDistance(kShip, kDanger)
    kTractor.SetMode(kTractor.TBS_PUSH if bBetween else kTractor.TBS_PULL)
    kShip.CallNextHandler(kEvent)


def GetDanger(kShip):
    return App.ObjectClass_GetObject(kShip.GetContainingSet(), g_dDangers[kShip.GetName()])


def IsSafe(sShip):
    """Whether she has stopped, or is seen to pass it by. The beam needs a while for either."""
    kShip = App.ShipClass_GetObject(None, sShip)
    kCourse, kBearing = kShip.GetVelocityRK(), GetDanger(kShip).GetWorldLocation()
    kBearing.Subtract(kShip.GetWorldLocation())
    kBearing.Unitize()
    return kCourse.Unitize() < STOPPED or kCourse.Dot(kBearing) < ASIDE


def HasStruck(sShip):
    return GetWayLeft(App.ShipClass_GetObject(None, sShip)) < 0.0


def IsTimeShort(sShip):
    """Whether she is about to strike. Returns true only once for each ship, so that her captain can be warned."""
    kShip = App.ShipClass_GetObject(None, sShip)
    if sShip in g_lWarned or GetWayLeft(kShip) > LAST_WARNING * kShip.GetVelocityRK().Length():
        return False
    g_lWarned.append(sShip)
    return True


def GetWayLeft(kShip):
    return GetDistance(kShip, GetDanger(kShip)) - kShip.GetRadius() - GetDanger(kShip).GetRadius()
