"""Ships that run onto something, and the tractor beam that keeps them off it."""
import math

import App
import Visuals
from CameraModes import Point
from Distances import GetDistance
from Missions.Marks import ShowClock
from Missions.Places import PlaceShip
from Missions.PlayerShip import IsPlayerNear
from Missions.Scenes import LIGHT_TIME, FollowShip

ASIDE = math.cos(math.radians(45.0))    # a course that leads so far past the danger is safe
STOPPED = 0.3       # the speed below which a ship runs onto nothing
LADEN = 2.0         # how much heavier she is than others of her class, so that the beam has to hold her for a while
AT_HAND = 60.0      # the distance from which the player does
LAST_WARNING, LONGEST_TIME = 30.0, 599.0    # seconds before she strikes

g_dDangers = {}     # what each of them runs onto. Both are names
g_lWarned = []      # whose time is known to be short


def SendOnto(kSet, sClass, sName, tPlace, sDanger, fSpeed):
    """Builds a ship that flies straight at an object, and returns her."""
    kDanger = App.DamageableObject_GetObject(kSet, sDanger)
    kCourse = kDanger.GetWorldLocation()
    kCourse.Subtract(Point(tPlace))
    kCourse.Unitize()
    kShip = PlaceShip(kSet, sClass, sName, tPlace, (kCourse.x, kCourse.y, kCourse.z))
    kShip.EnableCollisionsWith(kDanger, 0)      # she ends there, and does not rebound
    kShip.SetMass(LADEN * kShip.GetMass())
    kShip.SetVelocity(App.NiPoint3(fSpeed * kCourse.x, fSpeed * kCourse.y, fSpeed * kCourse.z))
    kShip.SetSpeed(fSpeed, App.RKPoint3_GetModelForward(), App.PhysicsObjectClass.DIRECTION_MODEL_SPACE)
    kShip.AddPythonFuncHandlerForInstance(App.ET_TRACTOR_BEAM_STARTED_HITTING, __name__ + ".ShoveOff")
    kShip.AddPythonFuncHandlerForInstance(App.ET_OBJECT_EXPLODING, __name__ + ".RunAground")
    g_dDangers[sName] = sDanger
    if sName in g_lWarned:      # of her namesake in an earlier game
        g_lWarned.remove(sName)
    return kShip


def StopEngines(kShip):
    """She drifts on as she flies."""
    if kEngines := kShip.GetImpulseEngineSubsystem():
        kEngines.TurnOff()
    kShip.SetDisabledEngineDeceleration(0.0)


def HeaveTo(kShip):
    """She stops, with engines that run again."""
    if kEngines := kShip.GetImpulseEngineSubsystem():
        kEngines.TurnOn()
    kShip.SetSpeed(0.0, App.RKPoint3_GetModelForward(), App.PhysicsObjectClass.DIRECTION_MODEL_SPACE)


def WatchDanger(kAction, sShip):
    """A step of a scene: follows her, and shows what she runs onto."""
    FollowShip(kAction, sShip)
    Visuals.LightUp(GetDanger(App.ShipClass_GetObject(None, sShip)), LIGHT_TIME)


def ShoveOff(kShip, kEvent):
    """The beam pushes her back if the player lies between her and the danger, and otherwise pulls her away from it."""
    kPlayer, kDanger = App.Game_GetCurrentPlayer(), GetDanger(kShip)
    kTractor = kPlayer.GetTractorBeamSystem()
    bBetween = kDanger and GetDistance(kPlayer, kDanger) < GetDistance(kShip, kDanger)
    kTractor.SetMode(kTractor.TBS_PUSH if bBetween else kTractor.TBS_PULL)
    kShip.CallNextHandler(kEvent)


def RunAground(kShip, kEvent):
    """She lies still where she strikes. Otherwise she would sink into it with all her fire, and with the camera that goes along."""
    if GetDanger(kShip) and GetWayLeft(kShip) < 0.0:
        kShip.SetVelocity(App.NiPoint3(0.0, 0.0, 0.0))
        kShip.SetSpeed(0.0, App.RKPoint3_GetModelForward(), App.PhysicsObjectClass.DIRECTION_MODEL_SPACE)
    kShip.CallNextHandler(kEvent)


def GetDanger(kShip):
    return App.ObjectClass_GetObject(kShip.GetContainingSet(), g_dDangers[kShip.GetName()])


def IsSafe(sShip):
    """Whether she has stopped, or is seen to pass it by. The beam needs a while for either."""
    kShip = App.ShipClass_GetObject(None, sShip)
    kCourse = kShip.GetVelocityRK()
    return kCourse.Unitize() < STOPPED or kCourse.Dot(GetBearing(kShip)) < ASIDE


def HasStruck(sShip):
    return GetWayLeft(App.ShipClass_GetObject(None, sShip)) < 0.0


def IsTimeShort(sShip):
    """Whether she is about to strike, and nobody is there to help her. Returns true only once for each ship, so that the captain can be
    warned."""
    if sShip in g_lWarned or GetTimeLeft(sShip) > LAST_WARNING or IsPlayerNear(sShip, AT_HAND) or WillPass(sShip):
        return False
    g_lWarned.append(sShip)
    return True


def WillPass(sShip):
    """Whether her course leads past the danger."""
    kShip = App.ShipClass_GetObject(None, sShip)
    kWay, kCourse = GetDanger(kShip).GetWorldLocation(), kShip.GetVelocityRK()
    kWay.Subtract(kShip.GetWorldLocation())
    kCourse.Unitize()
    return kWay.GetPerpendicularComponent(kCourse).Length() > kShip.GetRadius() + GetDanger(kShip).GetRadius()


def ShowTimeLeft(sShip):
    """The player sees behind her name how the beam gains time."""
    ShowClock(sShip, GetTimeLeft(sShip))


def GetTimeLeft(sShip):
    """Seconds, at most LONGEST_TIME, until she strikes if nobody helps her."""
    kShip = App.ShipClass_GetObject(None, sShip)
    fSpeed = kShip.GetVelocityRK().Dot(GetBearing(kShip))
    return min(GetWayLeft(kShip) / fSpeed, LONGEST_TIME) if fSpeed > 0.0 else LONGEST_TIME


def GetBearing(kShip):
    """The unit direction from her to the danger."""
    kBearing = GetDanger(kShip).GetWorldLocation()
    kBearing.Subtract(kShip.GetWorldLocation())
    kBearing.Unitize()
    return kBearing


def GetWayLeft(kShip):
    return GetDistance(kShip, GetDanger(kShip)) - kShip.GetRadius() - GetDanger(kShip).GetRadius()
