"""What the leaves of AI trees share.

A leaf orders heading and speed in every update: another branch of the tree may have steered the ship since the last one.
Leaves refer to objects by name, because objects die and leave the set."""
import math

import App

US_ACTIVE = App.ArtificialIntelligence.US_ACTIVE
US_DONE = App.ArtificialIntelligence.US_DONE

COMING_SPEED = 1.5      # an object comes toward the ship if it approaches faster than that by itself
CROSSING_SPEED = 1.0    # a target that is slower than that across the course moves to neither side
AIM_OFF = 0.2           # the tangent of the angle by which the bow points past a target
CLEAR_OF_TARGET = 0.8   # the cosine of the angle from which on a ship can run past one
VEERING_SPEED = 4.0     # until then


class BaseAI:
    fUpdateInterval = 0.5  # seconds of game time

    def __init__(self, pCodeAI):
        self.pCodeAI = pCodeAI

    def GetNextUpdateTime(self):
        return self.fUpdateInterval

    def Update(self):
        kShip = self.pCodeAI.GetShip()
        return self.Fly(kShip) if kShip else US_DONE

    def Fly(self, kShip):
        """Gives the ship its orders and returns the status of the leaf."""
        raise NotImplementedError


class TargetedAI(BaseAI):
    """A leaf that flies relative to another object. It is done when that object is not in the ship's set.

    The target can also be set through the external function "SetTarget"."""

    def __init__(self, pCodeAI):
        super().__init__(pCodeAI)
        self.sTarget = None
        pCodeAI.RegisterExternalFunction("SetTarget", {"Name": "SetTarget"})

    def SetTarget(self, sName):
        self.sTarget = sName

    def GetStatusInfo(self):
        return "%s %s" % (type(self).__name__, self.sTarget)

    def Fly(self, kShip):
        kSet = kShip.GetContainingSet()
        kTarget = App.ObjectClass_GetObject(kSet, self.sTarget) if kSet else None
        return self.FlyAt(kShip, kTarget) if kTarget else US_DONE

    def FlyAt(self, kShip, kTarget):
        raise NotImplementedError


def GetBearing(kFrom, kTo):
    """Returns the unit direction and the distance from one object to another."""
    kDirection = kTo.GetWorldLocation()
    kDirection.Subtract(kFrom.GetWorldLocation())
    fDistance = kDirection.Unitize()
    return kDirection, fDistance


def GetTangent(kShip, kDirection):
    """Returns the unit direction at right angles to the given one that is nearest to the ship's heading."""
    kTangent = kShip.GetWorldForwardRK().GetPerpendicularComponent(kDirection)
    return kTangent if kTangent.Unitize() >= 0.1 else kShip.GetWorldRightRK()


def GetComingSpeed(kObject, kCourse):
    """Returns how fast the object flies toward a ship whose course leads to it. That is negative if it flies away."""
    kMoving = App.PhysicsObjectClass_Cast(kObject)
    return -kMoving.GetVelocityRK().Dot(kCourse) if kMoving else 0.0


def IsComing(kObject, kCourse):
    return GetComingSpeed(kObject, kCourse) > COMING_SPEED


def GetPassingCourse(kShip, kTarget, kCourse):
    """Returns the unit direction that leads closely past the target, on the side to which it moves, so that the bow leads it. On
    a collision course AvoidObstacles would take the helm.

    Two ships that fly at each other must not both choose that side, so then it is the one that is nearest to the bow."""
    kMoving, kSide = App.PhysicsObjectClass_Cast(kTarget), None
    if kMoving and not IsComing(kTarget, kCourse):
        kSide = kMoving.GetVelocityRK().GetPerpendicularComponent(kCourse)
    if not kSide or kSide.Unitize() < CROSSING_SPEED:
        kSide = GetTangent(kShip, kCourse)
    kSide.Scale(AIM_OFF)
    kSide.Add(kCourse)
    kSide.Unitize()
    return kSide


def GetTopSpeed(kShip):
    kEngines = kShip.GetImpulseEngineSubsystem()
    return kEngines.GetCurMaxSpeed() if kEngines else 0.0


def GetAcceleration(kShip):
    """Returns what the impulse engines can do at the moment."""
    kEngines = kShip.GetImpulseEngineSubsystem()
    return kEngines.GetCurMaxAccel() if kEngines else 0.0


def GetApproachSpeed(kShip, fDistance):
    """Returns the speed from which the ship can stop within that distance, at half its braking power."""
    return math.sqrt(GetAcceleration(kShip) * max(fDistance, 0.0))


def SetCloak(kShip, bOn):
    """Without effect on a ship that has no cloak, or is gone."""
    if kCloak := kShip and kShip.GetCloakingSubsystem():
        kCloak.StartCloaking() if bOn else kCloak.StopCloaking()


def Steer(kShip, kDirection, fSpeed=math.inf):
    """Turns the ship toward a unit direction and flies ahead, at full impulse unless a lower speed is given."""
    kShip.TurnTowardDirection(kDirection)
    if math.isinf(fSpeed):
        kShip.SetImpulse(1.0, App.RKPoint3_GetModelForward(), App.PhysicsObjectClass.DIRECTION_MODEL_SPACE)
    else:
        kShip.SetSpeed(fSpeed, App.RKPoint3_GetModelForward(), App.PhysicsObjectClass.DIRECTION_MODEL_SPACE)


def Veer(kShip, kDirection, kCourse):
    """Turns the ship away from a course that leads to another one. She flies at full impulse once she cannot ram it any more."""
    bClear = kShip.GetWorldForwardRK().Dot(kCourse) < CLEAR_OF_TARGET
    Steer(kShip, kDirection, math.inf if bClear else VEERING_SPEED)


def Approach(kShip, kDirection, fSpeed):
    """Like Steer, but slows down while the bow points elsewhere, so that the ship does not orbit its destination."""
    Steer(kShip, kDirection, fSpeed * max(kShip.GetWorldForwardRK().Dot(kDirection), 0.1) ** 2)
