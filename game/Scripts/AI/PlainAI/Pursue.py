"""Flies to the target, by in-system warp where no hull is near, and stays with it. Stops once the target has gone.

The ship steers a little past a target that lies still, so that she does not ram it if somebody takes the helm on the way. She goes
below it, where she does not hide it from a camera astern, but never so far off that it leaves the bridge's view screen. Once she
has stopped, she turns her bow to it.

It goes round what lies in the way by itself, because AvoidObstacles would keep clear of the target too."""
import math

import App
from AI.PlainAI import BaseAI
from AI.PlainAI.Intercept import Intercept

GAP, GAP_UNDER_WAY = 10.0, 25.0     # between the hulls; the latter if the target moves, which torpedoes would miss from near by
UNDER_WAY = 4.0                     # the target's speed from which on that is so
AT_REST = 0.1                       # a target is, below that speed
TURNING_LAG = 2.0                   # seconds by which the bow is behind a target that moves across it
BRAKING_LAG = 1.0                   # seconds that the engines take to follow an order
FALLING_BACK = 0.3                  # how much slower than the target the ship flies, for each unit that it is too near
ON_COURSE = math.cos(math.radians(10.0))
LOOKOUT = 20.0                      # the ship can stop within that distance
MEETING = 250.0                     # where a warp to another player ends if he may come by warp, too, and so be nearer than he seems
FACING = math.cos(math.radians(45.0))   # which he may when his bow is so near to this ship
TOWING_SPEED = 2.5                  # a ship that flies faster leaves behind what hangs on her beam
TOWING_ARC = math.cos(math.radians(60.0))   # around the middle of the beam's arc; what hangs farther off has to come after first
BERTH = 3.0                         # how wide it goes round things, in radii of the ship
PASSING = 1.5                       # the same for the target
SIDES = 0, 45, -45, 90, -90, 135, -135, 180     # on which it can pass something, in degrees round it, the nearest one first
IN_VIEW = 0.12                      # the tangent of the angle by which the bow points past the target at most


class Pursue(Intercept):
    def Fly(self, kShip):
        eStatus = super().Fly(kShip)
        if eStatus == BaseAI.US_DONE:
            Stop(kShip)
        elif HasTow(kShip) and not kShip.IsReverse():
            fSpeed = min(kShip.GetImpulse() * BaseAI.GetTopSpeed(kShip), TOWING_SPEED)
            kShip.SetSpeed(fSpeed, App.RKPoint3_GetModelForward(), App.PhysicsObjectClass.DIRECTION_MODEL_SPACE)
            if IsTowLagging(kShip):
                kShip.SetTargetAngularVelocityDirect(App.NiPoint3(0.0, 0.0, 0.0))
        return eStatus

    def FlyAt(self, kShip, kTarget):
        kDirection, fDistance = BaseAI.GetBearing(kShip, kTarget)
        bOnCourse = kShip.GetWorldForwardRK().Dot(kDirection) > ON_COURSE   # off course it would fly ahead while it turns
        bCanWarp = (bOnCourse or kShip.IsDoingInSystemWarp()) and not IsTowing(kShip, kTarget)     # a warp would end that
        if bCanWarp and kShip.InSystemWarp(kTarget, GetWarpDistance(kTarget, kDirection)):
            return BaseAI.US_ACTIVE

        kMoving = App.PhysicsObjectClass_Cast(kTarget)
        kVelocity = kMoving.GetVelocityRK() if kMoving else App.RKPoint3()
        fGap = GAP + (GAP_UNDER_WAY - GAP) * min(kVelocity.Length() / UNDER_WAY, 1.0)
        fClosingSpeed = kShip.GetVelocityRK().Dot(kDirection) - kVelocity.Dot(kDirection)
        self.SetInterceptDistance(kShip.GetRadius() + fGap + kTarget.GetRadius() + BRAKING_LAG * max(fClosingSpeed, 0.0))
        fWay = fDistance - self.fInterceptDistance     # what drifts beside the target is not in it
        if kObstacle := FindObstacle(kShip, kTarget, kDirection, fWay):
            BaseAI.Approach(kShip, FindDetour(kShip, kTarget, kObstacle), BaseAI.GetTopSpeed(kShip))
        elif kVelocity.Length() < AT_REST and fWay <= 0.0 and kShip.GetVelocityRK().Length() < AT_REST:
            BaseAI.Steer(kShip, kDirection, 0.0)
        elif kVelocity.Length() < AT_REST:
            fSpeed = 1.0 + BaseAI.GetApproachSpeed(kShip, fWay) if fWay > 0.0 else 0.0
            fPassing = min(kTarget.GetRadius() + PASSING * kShip.GetRadius(), IN_VIEW * fDistance)
            kBelow = kShip.GetWorldUpRK()
            kBelow.Scale(-1.0)
            BaseAI.Approach(kShip, GetDetour(kShip, kTarget, fPassing, kBelow), fSpeed)
        elif super().FlyAt(kShip, kTarget) == BaseAI.US_DONE:
            BaseAI.Approach(kShip, kDirection, max(kVelocity.Dot(kDirection) + FALLING_BACK * fWay, 0.0))
        if FindObstacle(kShip, kTarget, kShip.GetWorldForwardRK(), min(fWay, LOOKOUT)):
            Stop(kShip)     # until the bow has turned away from it
        return BaseAI.US_ACTIVE

    def GetLead(self, kShip, kTarget, fDistance):
        """Just enough to keep the bow on the target, which stays in view so."""
        kLead = kTarget.GetVelocityRK()
        kLead.Subtract(kShip.GetVelocityRK())
        kLead = kLead.GetPerpendicularComponent(BaseAI.GetBearing(kShip, kTarget)[0])
        kLead.Scale(TURNING_LAG)
        return kLead


def IsOfPlayer(kTarget):
    """Whether it is another player's ship."""
    kShip = App.ShipClass_Cast(kTarget)
    return bool(kShip and kShip.IsPlayerShip())


def GetWarpDistance(kTarget, kDirection):
    """How near to the target's hull an in-system warp may take the ship. The program adds a limit of its own."""
    bFacing = kTarget.GetWorldForwardRK().Dot(kDirection) < -FACING
    return MEETING if bFacing and IsOfPlayer(kTarget) else 0.0


def HasTow(kShip):
    """Whether something comes along on her beam."""
    kTractor = kShip.GetTractorBeamSystem()
    return kTractor and kTractor.IsFiring() and kTractor.GetMode() == kTractor.TBS_TOW


def IsTowing(kShip, kObject):
    """Whether her beam holds that object, in whatever mode."""
    kTractor = kShip.GetTractorBeamSystem()
    return kTractor and kTractor.IsFiring() and kTractor.IsInTargetList(kObject)


def IsTowLagging(kShip):
    """Whether it would slip off the beam if she turned on."""
    for kBeam in kShip.GetTractorBeamSystem().GetChildSubsystems():
        kTowed = App.ObjectClass_GetObjectByID(kShip.GetContainingSet(), kBeam.GetTargetID())
        if kTowed and kBeam.CalculateRoughDirection().Dot(BaseAI.GetBearing(kShip, kTowed)[0]) < TOWING_ARC:
            return True
    return False


def Stop(kShip):
    kShip.SetSpeed(0.0, App.RKPoint3_GetModelForward(), App.PhysicsObjectClass.DIRECTION_MODEL_SPACE)


def FindObstacle(kShip, kTarget, kDirection, fRange):
    """Returns the nearest thing but the target on that course, or None."""
    kSet, kNearest = kShip.GetContainingSet(), None
    for kObject in kSet.GetClassObjectList(App.CT_DAMAGEABLE_OBJECT) + kSet.GetClassObjectList(App.CT_PLANET):
        if kObject.GetObjID() in (kShip.GetObjID(), kTarget.GetObjID()):
            continue
        kBearing, fDistance = BaseAI.GetBearing(kShip, kObject)
        fAhead = fDistance * kBearing.Dot(kDirection)
        if 0.0 < fAhead < fRange and fDistance ** 2 - fAhead ** 2 < GetBerth(kShip, kObject) ** 2:
            kNearest, fRange = kObject, fAhead
    return kNearest


def GetBerth(kShip, kObject):
    """Less when the ship is very near already, so that there is a way out."""
    return min(kObject.GetRadius() + BERTH * kShip.GetRadius(), 0.7 * BaseAI.GetBearing(kShip, kObject)[1])


def FindDetour(kShip, kTarget, kObstacle):
    """Returns the unit direction that leads past the obstacle into nothing else, if there is one: on the side that is nearest to the
    ship's heading, on another one, or past what lies beside it, too."""
    lObstacles, kFirst = [kObstacle], None
    for kObstacle in lObstacles:
        for kDetour in ListDetours(kShip, kObstacle):
            kFirst = kFirst or kDetour
            kNext = FindObstacle(kShip, kTarget, kDetour, LOOKOUT)
            if not kNext:
                return kDetour
            if kNext not in lObstacles:
                lObstacles.append(kNext)
    return kFirst


def ListDetours(kShip, kObstacle):
    """One by one, the unit directions that lead past the obstacle on each of its sides."""
    kBearing, kTurn = BaseAI.GetBearing(kShip, kObstacle)[0], App.RKMatrix3()
    for iDegrees in SIDES:
        kSide = BaseAI.GetTangent(kShip, kBearing)
        kTurn.MakeRotation(math.radians(iDegrees), kBearing)
        kSide.MultMatrixLeft(kTurn)
        yield GetDetour(kShip, kObstacle, 1.5 * GetBerth(kShip, kObstacle), kSide)


def GetDetour(kShip, kObject, fWidth, kSide):
    """Returns the unit direction that leads past it at that distance, on that side of it."""
    kBearing, fDistance = BaseAI.GetBearing(kShip, kObject)
    kDetour = kSide.GetPerpendicularComponent(kBearing)
    kDetour.Unitize()
    kDetour.Scale(fWidth)
    kBearing.Scale(fDistance)
    kDetour.Add(kBearing)
    kDetour.Unitize()
    return kDetour
